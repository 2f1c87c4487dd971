#pragma once

#include <QQuickItem>

// The pointer over the edges of a window: an arrow in both directions in which it can be drawn.
class WindowBoxCursors : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    // "anchor0" from the upper left to the lower right, "anchor1" up and down, "anchor2" from the upper right
    // to the lower left, "anchor3" across; "anchor4" to "anchor7" are the same once more.
    Q_PROPERTY(QString cursorName MEMBER m_cursorName NOTIFY changed)
    Q_PROPERTY(double rotationAngle MEMBER m_rotationAngle NOTIFY changed) // in degrees, clockwise
public:
    explicit WindowBoxCursors(QQuickItem* parent = nullptr);

signals:
    void changed();

protected:
    void itemChange(ItemChange change, const ItemChangeData& value) override;

private:
    void draw();

    QString m_cursorName;
    double m_rotationAngle = 0;
};
