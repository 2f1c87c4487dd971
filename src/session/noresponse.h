#pragma once

#include <QStringList>

// An attendee doesn't answer what he was offered, or his stream doesn't come. His client tells it the
// presenters in a slot of "vcStatus".
struct NoResponse
{
    static NoResponse read(const QString& record);
    QStringList fields() const; // of the record

    QString userID;
    QString controlType;
    bool isAsking = false; // the offer still waits for his answer
};
