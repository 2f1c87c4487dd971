/*
 * Turns the web service's reply about an entry into a class into a Record, and prepares the query
 * for the streaming server from the same element. read() copies texts by a table and then corrects
 * three fields; lookUpServer() hands over its values before it asks.
 */
#include "entry/sessionrecord.h"

#include "shell/getpublicip.h"

using namespace Qt::StringLiterals;

namespace sessionrecord {

Record read(const XmlNode& rc, const Settings& settings)
{
    static constexpr std::pair<const char16_t*, const char*> fields[] = {
        {u"sessionId", "sc"},
        {u"sessionTitle", "tl"},
        {u"userType", "ut"},
        {u"ip", "ip"},
        {u"p2p", "p2p"},
        {u"pool", "pn"},
        {u"accountNo", "a"},
        {u"userCode", "uc"},
        {u"staticId", "sd"},
        {u"colorIndex", "ci"},
        {u"languageIndex", "ln"},
        {u"sound", "s"},
        {u"isUpdated", "u"},
        {u"attendeeUserCode", "ac"},
        {u"name", "nm"},
        {u"ia", "ia"},
        {u"t", "t"},
        {u"ssl", "ssl"},
        {u"ot", "ot"},
        {u"tel", "tel"},
        {u"parma", "prm"},
    };
    Record record;
    for (const auto& [field, element] : fields)
        record.set(QStringView(field), rc.child(element).text().trimmed());

    // An empty setting replaces nothing; without that test a record without an ip would match it
    // and get the new server.
    const QString moved = settings.text(u"movedMediaServer"_s);
    if (!moved.isEmpty() && record.text(u"ip") == moved)
        record.set(u"ip", settings.text(u"newMediaServer"_s));
    // Tests the element, not its text: a p2p that is present but empty stays empty, while a blank
    // parma below becomes "0".
    if (!rc.child("p2p"))
        record.set(u"p2p", 0);
    if (record.text(u"parma").isEmpty())
        record.set(u"parma", u"0"_s);
    return record;
}

void lookUpServer(GetPublicIP& addresses, const XmlNode& rc, const QString& userId)
{
    // Both "p" and "P" give the user type "1"; no text gives "0".
    const bool presents = rc.child("ut").text().compare(u"p", Qt::CaseInsensitive) == 0;
    addresses.SetUserId(userId);
    addresses.SetSessionCode(rc.child("sc").text());
    addresses.SetUserType(presents ? u"1"_s : u"0"_s);
    addresses.SetAccount(rc.child("a").text());
    addresses.SetUserCode(rc.child("uc").text());
    addresses.getStreamingIP();
}

bool isOldClassroom(const Record& session)
{
    return session.text(u"pool").startsWith(u'a', Qt::CaseInsensitive);
}

} // namespace sessionrecord
