#pragma once

#include "practice/server/web.h"

#include <QMap>

namespace practice {

// The documents that lie beside the web service and are the same for every class.
class Documents
{
public:
    explicit Documents(const Addresses& addresses);
    WebReply get(const WebRequest& request) const;                // status 404 when there is none
    void configure(const QString& setting, const QString& value); // a switch of the classroom configuration

private:
    QByteArray classroomConfiguration() const;

    const Addresses& m_addresses;
    QMap<QString, QString> m_settings;
};

} // namespace practice
