#include "classroom/configuration.h"

#include "base/numbers.h"

using namespace Qt::StringLiterals;

namespace {

double number(const QString& text)
{
    return text.trimmed().isEmpty() ? 0 : readNumber(text).value_or(std::numeric_limits<double>::quiet_NaN());
}

std::vector<CameraSettings::Mode> modes(const XmlNode& document, const char* profile, const char* size,
                                        const char* row)
{
    std::vector<CameraSettings::Mode> modes;
    for (const auto& outer : document.children(profile)) {
        for (const auto& inner : outer.children(size)) {
            for (const auto& mode : inner.children(row)) {
                modes.push_back({number(mode.attribute("width")), number(mode.attribute("height")),
                                 number(mode.attribute("quality")), number(mode.attribute("fps")),
                                 number(mode.attribute("bandwidth"))});
            }
        }
    }
    return modes;
}

} // namespace

ClassroomConfiguration ClassroomConfiguration::read(const XmlNode& document)
{
    const auto api = [node = document.child("api")](const char* name) {
        return node.child(name).text().trimmed();
    };
    const auto content = [node = document.child("cntnt")](const char* name) {
        return node.child(name).text().trimmed();
    };
    const auto limits = document.child("api").child("cpLmt");

    ClassroomConfiguration made;
    made.pollApi = api("poll");
    made.promotionApi = api("prm");
    made.orgBucket = api("orgBucket");
    made.operatorBucket = api("tavloBucket");
    made.protocol = content("prtcl") == "0"_L1 ? u"http://"_s : u"https://"_s;
    made.omw = content("omw");
    made.oscw = content("oscw");
    made.onsw = content("onsw");
    made.osw = content("osw");
    made.mw = content("mw");
    made.sw = content("sw");
    made.nsw = content("nsw");
    made.scw = content("scw");
    made.contentApi = content("cntapi");
    made.conversionApi = content("cvrsnapi");
    made.fewUsers = readInt(limits.attribute("cnt"));
    made.fewUsersKbps = readInt(limits.attribute("lmt"));
    made.sixteenNine = api("sxtnNn") != "0"_L1;
    made.secondMainServer = api("d2Server");
    made.secondStreamingServer = api("s2Server");
    made.routeByDomain = api("route53") == "1"_L1;
    made.followStreamingServer = api("strmSC") == "1"_L1;
    made.textLogs = api("txtLg") == "1"_L1;
    made.ticksToFailover = number(api("sfmsf"));
    made.screenShareServer = api("ssServer");
    return made;
}

CameraSettings CameraSettings::read(const XmlNode& document)
{
    CameraSettings made;
    for (const char* name : {"hdw", "hdh", "q", "h264fps", "hdfps", "hdbd", "h264bd", "h264w", "h264h",
                             "hddtbd", "hdadbd", "h264dtbd", "h264adbd"})
        made.lowBandwidth.push_back(number(document.attribute(name)));
    made.popInHD = modes(document, "norhd", "popin", "popInHD");
    made.maxHD = modes(document, "norhd", "max", "maxHD");
    made.popInH264 = modes(document, "h264", "popin", "popInH264");
    made.maxH264 = modes(document, "h264", "max", "maxH264");
    return made;
}
