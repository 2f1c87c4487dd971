#pragma once

#include <QObject>
#include <QPointF>
#include <QRectF>
#include <QtQml/qqmlregistration.h>
#include <functional>

// The small picture of oneself in a corner of the video. It can be dragged into another corner, or folded
// away behind its switch. Places are those of the video.
class OwnInset : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("part of the video window")
    Q_PROPERTY(QRectF rectangle READ rectangle NOTIFY changed)
    Q_PROPERTY(QPointF togglePlace READ togglePlace NOTIFY changed)
    Q_PROPERTY(QString corner READ corner NOTIFY changed)
    Q_PROPERTY(bool isFolded READ isFolded NOTIFY changed)
public:
    static constexpr int toggleSize = 25;

    void setSixteenNine(bool wide);
    Q_INVOKABLE void resize(qreal width, qreal height); // of the video
    void setMyContainerToDefault();

    Q_INVOKABLE void showHide();
    Q_INVOKABLE void drag(qreal x, qreal y); // the corner of the picture
    Q_INVOKABLE void drop();

    QRectF rectangle() const;
    QPointF togglePlace() const;
    QString corner() const; // "bottomRight" …
    bool isFolded() const { return m_isFolded; }

    std::function<void(const QString& corner)> onPlaced;

signals:
    void changed();

private:
    QSizeF m_area, m_size{82, 47};
    bool m_isRight = true, m_isBottom = true;
    bool m_isFolded = false;
    bool m_isDragged = false;
    QPointF m_dragged;
};
