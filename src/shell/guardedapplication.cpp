#include "shell/guardedapplication.h"

#include <cstdio>

bool GuardedApplication::notify(QObject* receiver, QEvent* event)
{
    try {
        return QGuiApplication::notify(receiver, event);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "uncaught error: %s\n", error.what());
    } catch (...) {
        std::fprintf(stderr, "uncaught error of unknown kind\n");
    }
    return false;
}
