#include "shell/guardedapplication.h"

#include <cstdio>

GuardedApplication::GuardedApplication(int& argc, char** argv) : QGuiApplication(argc, argv)
{
    // Otherwise Qt keeps a moving finger back until the next frame, and drops where it has been while the
    // program was busy: a quick stroke loses points.
    qputenv("QML_NO_TOUCH_COMPRESSION", "1");
    setAttribute(Qt::AA_CompressHighFrequencyEvents, false);
}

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
