/*
 * Answers web requests whose path is known beforehand with small documents, a portrait or a line
 * of text. `get` compares the path with one after the other and calls the function that writes the
 * document. The classroom configuration is put together anew for each request out of the
 * addresses, the habits and the settings, so a call of `configure` shows in the next reply. The
 * camera settings are one constant text. A path that nothing matches ends in a 404.
 */
#include "practice/server/documents.h"

#include "practice/server/pictures.h"
#include "practice/server/polls.h"

#include <QXmlStreamWriter>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

// Rows from the lowest to the highest bandwidth: a publisher takes the last one that it can afford.
const QByteArray cameraSettings = R"(<?xml version="1.0"?>
<settings hdw="160" hdh="120" q="70" h264fps="10" hdfps="10" hdbd="60" h264bd="60" h264w="160" h264h="120"
          hddtbd="20" hdadbd="40" h264dtbd="20" h264adbd="40">
  <norhd>
    <popin>
      <popInHD width="160" height="120" quality="70" fps="10" bandwidth="80"/>
      <popInHD width="320" height="240" quality="75" fps="12" bandwidth="200"/>
      <popInHD width="320" height="240" quality="80" fps="15" bandwidth="350"/>
    </popin>
    <max>
      <maxHD width="320" height="240" quality="75" fps="12" bandwidth="200"/>
      <maxHD width="640" height="480" quality="75" fps="15" bandwidth="500"/>
      <maxHD width="640" height="480" quality="85" fps="20" bandwidth="900"/>
    </max>
  </norhd>
  <h264>
    <popin>
      <popInH264 width="160" height="120" quality="70" fps="10" bandwidth="60"/>
      <popInH264 width="320" height="240" quality="80" fps="15" bandwidth="200"/>
    </popin>
    <max>
      <maxH264 width="320" height="240" quality="80" fps="15" bandwidth="200"/>
      <maxH264 width="640" height="480" quality="85" fps="20" bandwidth="600"/>
    </max>
  </h264>
</settings>
)";

// Writes the question and its options as `r`, `getpoll`, `poll`, with one `O` element for each
// option. A question without options yields just its `Q`.
QByteArray poll(int id)
{
    const PollQuestion& question = PollQuestion::of(id);
    QByteArray bytes;
    QXmlStreamWriter xml(&bytes);
    xml.writeStartDocument();
    xml.writeStartElement(u"r"_s);
    xml.writeAttribute(u"stat"_s, u"ok"_s);
    xml.writeStartElement(u"getpoll"_s);
    xml.writeStartElement(u"poll"_s);
    xml.writeTextElement(u"Q"_s, question.text);
    for (int i = 0; i < question.options.size(); ++i) {
        xml.writeStartElement(u"O"_s);
        // Options are numbered from 1 here, though they lie from 0 in the list: the first one gets
        // n="1".
        xml.writeAttribute(u"n"_s, QString::number(i + 1));
        xml.writeCharacters(question.options[i]);
        xml.writeEndElement();
    }
    // Closes `poll`, `getpoll` and `r` too, which are still open at this point.
    xml.writeEndDocument();
    return bytes;
}

} // namespace

QString filmServer(const Addresses& addresses, const Habits& habits)
{
    return addresses.mediaServer(habits[Habit::filmServerOfItsOwn] ? u"films/st/"_s : u"cfx/st/"_s);
}

// Both arguments are kept as references and read again at each request, so they must outlive this
// object.
Documents::Documents(const Addresses& addresses, const Habits& habits)
    : m_addresses(addresses), m_habits(habits)
{
    // On one machine nobody is sent elsewhere: route53 and strmSC are off, and all fallbacks lead here.
    m_settings = {{u"route53"_s, u"0"_s}, {u"strmSC"_s, u"0"_s}, {u"txtLg"_s, u"0"_s},
                  {u"sfmsf"_s, u"60"_s},  {u"sxtnNn"_s, u"0"_s}, {u"ssServer"_s, u"2"_s}};
}

// Replaces a default of the constructor or adds a name that was not there yet. Names are not
// checked: whatever is set here is written as an element of `api`.
void Documents::configure(const QString& setting, const QString& value) { m_settings[setting] = value; }

QByteArray Documents::classroomConfiguration() const
{
    const QString library = m_addresses.web + "/library/"_L1;
    const QString films = "rtmp://"_L1 + filmServer(m_addresses, m_habits);
    QMap<QString, QString> api{{u"poll"_s, m_addresses.web + "/pollmanager.ashx"_L1},
                               {u"prm"_s, m_addresses.web + "/RestService.ashx"_L1},
                               {u"orgBucket"_s, films},
                               {u"tavloBucket"_s, films},
                               {u"d2Server"_s, m_addresses.media},
                               {u"s2Server"_s, m_addresses.media}};
    // The settings come last because `insert` replaces values of the same name: what was
    // configured wins over the addresses above.
    api.insert(m_settings);
    // This has to follow the merge. `ssServer` comes from the settings, and a configured
    // `s2Server` would otherwise return.
    if (m_habits[Habit::streamsWithoutServer]) {
        api.remove(u"s2Server"_s);
        api.remove(u"ssServer"_s);
    }
    const QMap<QString, QString> content{
        {u"prtcl"_s, m_addresses.web.startsWith("https"_L1) ? u"1"_s : u"0"_s},
        {u"omw"_s, library},
        {u"mw"_s, library},
        {u"onsw"_s, library},
        {u"nsw"_s, library},
        {u"oscw"_s, library},
        {u"osw"_s, library},
        {u"sw"_s, library},
        {u"scw"_s, library},
        {u"cntapi"_s, m_addresses.web + "/content"_L1},
        {u"cvrsnapi"_s, m_addresses.web + "/conversion"_L1}};
    QByteArray bytes;
    QXmlStreamWriter xml(&bytes);
    xml.writeStartDocument();
    xml.writeStartElement(u"config"_s);
    for (const auto& [name, values] : {std::pair(u"api"_s, api), std::pair(u"cntnt"_s, content)}) {
        xml.writeStartElement(name);
        // A QMap is walked in the order of its keys, so the elements are sorted by name and not in
        // the order of the lists above.
        for (auto value = values.cbegin(); value != values.cend(); ++value)
            xml.writeTextElement(value.key(), value.value());
        if (name == "api"_L1) {
            // The two attributes belong to this empty element and must be written before anything
            // else is, or they would have no element to go to.
            xml.writeEmptyElement(u"cpLmt"_s);
            xml.writeAttribute(u"cnt"_s, u"2"_s);
            xml.writeAttribute(u"lmt"_s, u"100"_s);
        }
        xml.writeEndElement();
    }
    xml.writeEndDocument();
    return bytes;
}

WebReply Documents::get(const WebRequest& request) const
{
    const QString& path = request.path;
    if (path == "/kestoext/DevVCconfigssl.xml"_L1)
        return {.body = classroomConfiguration()};
    if (path == "/kestoext/CamSettings.xml"_L1)
        return {.body = cameraSettings};
    if (path == "/update.xml"_L1)
        return {.body = "<update><upd v=\"1.6.6\">f</upd><impupd>f</impupd></update>"};
    // A `pid` that is absent or no number becomes 0, and the question is looked up with that.
    if (path == "/pollmanager.ashx"_L1)
        return {.body = poll(request.query.value(u"pid"_s).toInt())};
    if (path == "/publicip"_L1)
        return {.type = "text/plain", .body = "127.0.0.1"};
    // The ending alone counts, so the policy is found in any folder.
    if (path.endsWith("/crossdomain.xml"_L1))
        return {.body = "<cross-domain-policy/>"};
    if (path.startsWith("/presenters/"_L1) && path.endsWith(".png"_L1))
        return {.type = "image/png", .body = portrait(path)};
    return {404, "text/plain", "Not found"};
}

} // namespace practice
