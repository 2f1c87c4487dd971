#pragma once

#include <QGuiApplication>

// An error that nobody caught costs the event in which it happened, never the class: it is written to
// standard error and the program goes on.
class GuardedApplication : public QGuiApplication
{
public:
    GuardedApplication(int& argc, char** argv);
    bool notify(QObject* receiver, QEvent* event) override;
};
