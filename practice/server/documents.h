#pragma once

#include "practice/server/web.h"

namespace practice {

// The documents that lie beside the web service and are the same for every class.
class Documents
{
public:
    explicit Documents(const Addresses& addresses) : m_addresses(addresses) {}
    WebReply get(const QString& path) const; // status 404 when there is none

private:
    QByteArray classroomConfiguration() const;

    const Addresses& m_addresses;
};

} // namespace practice
