#pragma once

#include "base/value.h"
#include "device/settings.h"
#include "net/xml.h"

class GetPublicIP;

// The session record: all that a class needs to know about who enters it. Every way into a class builds it
// from the same element of the web service's reply, with small differences that the callers add.
namespace sessionrecord {

// Texts of the element's children by the record's field names, with the address replacement of moved servers.
Record read(const XmlNode& rc, const Settings& settings);

// Asks for the streaming server of the class that is being entered, for this user.
void lookUpServer(GetPublicIP& addresses, const XmlNode& rc, const QString& userId);

// Classes of an older kind of classroom, which this client cannot show.
bool isOldClassroom(const Record& session);

} // namespace sessionrecord
