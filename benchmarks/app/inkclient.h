#pragma once

#include <QStringList>
#include <functional>

// The whole client, in its own process. It enters the class by itself; then a line "x y" on its input puts
// the finger there, and each step of a point's way through it goes to its output with its time.
int runInkClient(const QString& link, const QString& name, const QString& web, const QString& mediaPort);

// The same program measures, and starts itself once more for each client.
int runAsBoth(int argc, char** argv, const std::function<int()>& measure);
