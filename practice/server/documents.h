#pragma once

#include "practice/habits/habits.h"
#include "practice/server/web.h"

#include <QMap>

namespace practice {

QString filmServer(const Addresses& addresses, const Habits& habits); // without "rtmp://"

// The documents that lie beside the web service and are the same for every class.
class Documents
{
public:
    Documents(const Addresses& addresses, const Habits& habits);
    WebReply get(const WebRequest& request) const;                // status 404 when there is none
    void configure(const QString& setting, const QString& value); // a switch of the classroom configuration

private:
    QByteArray classroomConfiguration() const;

    const Addresses& m_addresses;
    const Habits& m_habits;
    QMap<QString, QString> m_settings;
};

} // namespace practice
