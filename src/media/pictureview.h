#pragma once

#include "media/picture.h"

#include <QPointer>
#include <QQuickItem>

namespace media {

// Shows a moving picture. It paints nothing while there is none.
class PictureView : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(media::Picture* picture READ picture WRITE setPicture NOTIFY pictureChanged)
    Q_PROPERTY(bool mirrored MEMBER m_isMirrored NOTIFY looksChanged)
    Q_PROPERTY(FillMode fillMode MEMBER m_fillMode NOTIFY looksChanged)
    // Where the picture lies in the item, for what is drawn over it. With Crop it reaches beyond.
    Q_PROPERTY(QRectF contentRect READ contentRect NOTIFY contentRectChanged)
public:
    enum FillMode {
        Fit, // all of it, with free edges
        Crop // no free edges, but perhaps not all of it
    };
    Q_ENUM(FillMode)

    explicit PictureView(QQuickItem* parent = nullptr);
    ~PictureView() override;

    Picture* picture() const { return m_picture; }
    void setPicture(Picture* picture);
    QRectF contentRect() const { return m_content; }

signals:
    void pictureChanged();
    void looksChanged();
    void contentRectChanged();

protected:
    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;
    QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData* data) override;

private:
    void takePicture();
    void lay();
    QSize pixels() const;

    QPointer<Picture> m_picture;
    bool m_isMirrored = false;
    FillMode m_fillMode = Fit;
    QRectF m_content;
    bool m_isNew = false;
};

} // namespace media
