/*
 * Declares an item for QML whose properties are plain members with one common change signal, so
 * setting any of them leads to the same repaint.
 */
#pragma once

#include <QColor>
#include <QQuickPaintedItem>
#include <QtQml/qqmlregistration.h>

// The arrow of a call-out, outlined along the two sides that lie free.
class CallOutArrow : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Qt::Edge pointsTo MEMBER m_pointsTo NOTIFY changed)
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed)
    Q_PROPERTY(QColor arrowBorderColor MEMBER m_borderColor NOTIFY changed)
    Q_PROPERTY(double arrowBorderThickness MEMBER m_borderThickness NOTIFY changed)
public:
    explicit CallOutArrow(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    // The edge that the tip touches; the base lies along the opposite one.
    Qt::Edge m_pointsTo = Qt::TopEdge;
    QColor m_color, m_borderColor;
    double m_borderThickness = 0;
};
