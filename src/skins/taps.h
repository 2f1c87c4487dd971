#pragma once

#include <QObject>
#include <QPointF>
#include <QPointer>
#include <QSet>
#include <QtQml/qqmlregistration.h>

class QPointerEvent;
class QQuickItem;
class QQuickWindow;
class QTouchEvent;

// Looks at every tap before the controls do, and keeps from them what was not meant for them: the second half
// of a double tap, which would undo the first or press what has just appeared beneath the finger, and the
// palm beside a hand that draws. A button on which each tap is a step, however quickly they follow, has a
// property `isStep`.
class Taps : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool byFinger READ isByFinger NOTIFY byFingerChanged)
    // A mouse that has moved since its last press.
    Q_PROPERTY(bool isHovering READ isHovering NOTIFY isHoveringChanged)
    // Until the controls know of the release.
    Q_PROPERTY(bool isDown READ isDown NOTIFY isDownChanged)
public:
    explicit Taps(QObject* parent = nullptr);

    bool isByFinger() const { return m_isByFinger; }
    bool isHovering() const { return m_isHovering; }
    bool isDown() const { return m_isDown; }
    Q_INVOKABLE bool isPalmDown() const { return !m_palms.isEmpty(); }
    Q_INVOKABLE int count() const { return m_count; } // of all presses and keys until now

signals:
    void byFingerChanged();
    void isHoveringChanged();
    void isDownChanged();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void setDown(bool isDown);
    void setHovering(bool isHovering);
    bool takesPointer(QQuickWindow* window, QPointerEvent& event);
    bool isMeant(QQuickWindow* window, QPointF point, quint64 now);
    bool takesPalm(QQuickWindow* window, QTouchEvent& event);

    int m_count = 0;
    bool m_isByFinger = false;
    bool m_isHovering = false;
    bool m_isDown = false;
    bool m_isDropping = false; // all until the release

    // The last tap, and what lay there.
    QPointer<QQuickWindow> m_window;
    QPointer<QQuickItem> m_item;
    QPointF m_point;
    quint64 m_time = 0;

    QSet<int> m_palms; // that are down
};
