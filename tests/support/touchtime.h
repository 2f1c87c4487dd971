#pragma once

#include <QObject>
#include <QPointerEvent>

// Says when a hand does something, whatever time the machine takes for the test. An event filter of the
// window, or of the application.
struct TouchTime : QObject
{
    quint64 now = 1000; // ms

protected:
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->isPointerEvent())
            static_cast<QPointerEvent*>(event)->setTimestamp(now);
        return false;
    }
};
