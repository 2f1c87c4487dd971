#pragma once

#include <QColor>
#include <QQuickPaintedItem>
#include <QtQml/qqmlregistration.h>

// Paints the face of a skin. Qt's own Rectangle has one radius for all corners and no gradient in its
// outline.
class LayeredFace : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString skin MEMBER m_skin NOTIFY changed)
    Q_PROPERTY(int skinState MEMBER m_state NOTIFY changed) // one of SkinTable
    Q_PROPERTY(QColor chromeColor MEMBER m_chrome NOTIFY changed)
    Q_PROPERTY(double cornerRadius MEMBER m_radius NOTIFY changed)
    Q_PROPERTY(bool mirrored MEMBER m_isMirrored NOTIFY changed)
public:
    explicit LayeredFace(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    QString m_skin;
    int m_state = 0;
    QColor m_chrome;
    double m_radius = 2;
    bool m_isMirrored = false;
};
