#pragma once

#include "classroom/windows.h"

#include <QtQml/qqmlregistration.h>

// What stands in a frame while nobody brings the window that belongs there. It says that there is nothing yet
// and promises nothing.
class EmptyPanel : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes it")
    Q_PROPERTY(QString icon MEMBER icon CONSTANT)
    Q_PROPERTY(QString text MEMBER text CONSTANT)
public:
    QString icon, text;
};

ClassroomWindows withEmptyWindows(ClassroomWindows windows);
