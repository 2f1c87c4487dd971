#include "practice/server/documents.h"

#include "practice/server/pictures.h"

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

} // namespace

QByteArray Documents::classroomConfiguration() const
{
    // On one machine nobody is sent elsewhere: route53 and strmSC are off, and all fallbacks lead here.
    return uR"(<?xml version="1.0"?>
<config>
  <api>
    <poll>%1/pollmanager.ashx</poll>
    <prm>%1/RestService.ashx</prm>
    <orgBucket>rtmp://%2/orgBucket</orgBucket>
    <tavloBucket>rtmp://%2/tavloBucket</tavloBucket>
    <d2Server>%2</d2Server>
    <s2Server>%2</s2Server>
    <route53>0</route53>
    <strmSC>0</strmSC>
    <txtLg>0</txtLg>
    <sfmsf>60</sfmsf>
    <sxtnNn>0</sxtnNn>
    <ssServer>2</ssServer>
    <cpLmt cnt="2" lmt="100"/>
  </api>
  <cntnt>
    <prtcl>0</prtcl>
    <omw>%1/library/</omw>
    <mw>%1/library/</mw>
    <onsw>%1/library/</onsw>
    <nsw>%1/library/</nsw>
    <oscw>%1</oscw>
    <osw>%1</osw>
    <sw>%1</sw>
    <scw>%1</scw>
    <cntapi>%1/content</cntapi>
    <cvrsnapi>%1/conversion</cvrsnapi>
  </cntnt>
</config>
)"_s.arg(m_addresses.web, m_addresses.media)
        .toUtf8();
}

WebReply Documents::get(const QString& path) const
{
    if (path == "/kestoext/DevVCconfigssl.xml"_L1)
        return {.body = classroomConfiguration()};
    if (path == "/kestoext/CamSettings.xml"_L1)
        return {.body = cameraSettings};
    if (path == "/update.xml"_L1)
        return {.body = "<update><upd v=\"1.6.6\">f</upd><impupd>f</impupd></update>"};
    if (path == "/publicip"_L1)
        return {.type = "text/plain", .body = "127.0.0.1"};
    if (path.endsWith("/crossdomain.xml"_L1))
        return {.body = "<cross-domain-policy/>"};
    if (path.startsWith("/presenters/"_L1) && path.endsWith(".png"_L1))
        return {.type = "image/png", .body = portrait(path)};
    return {404, "text/plain", "Not found"};
}

} // namespace practice
