#pragma once

#include <QHash>
#include <QImage>
#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace media {

// A picture that changes: what a camera sees, a film, somebody's screen. A PictureView shows it.
class Picture : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a player or a camera brings it")
    Q_PROPERTY(QSize size READ size NOTIFY sizeChanged)
public:
    const QImage& image() const { return m_image; } // null while there is nothing to see
    QSize size() const { return m_size; }           // as it was sent; the image may be scaled already
    void show(const QImage& image) { show(image, image.size()); }
    void show(const QImage& image, QSize size);
    void clear() { show({}); }

    // How large it is shown, so that whoever makes the pictures scales them only once. The largest view
    // counts; empty: as it was sent.
    QSize wantedSize() const;
    void want(QSize size, const QObject* view = nullptr);
    void forget(const QObject* view) { m_wanted.remove(view); }

signals:
    void changed();
    void sizeChanged();

private:
    QImage m_image;
    QSize m_size;
    QHash<const QObject*, QSize> m_wanted;
};

} // namespace media
