#pragma once

#include <QGuiApplication>

// An error that nobody caught costs the event in which it happened, never the class: it is written to
// standard error and the program goes on.
class GuardedApplication : public QGuiApplication
{
public:
    using QGuiApplication::QGuiApplication;
    bool notify(QObject* receiver, QEvent* event) override;
};
