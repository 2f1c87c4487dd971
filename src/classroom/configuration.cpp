#include "classroom/configuration.h"

#include "base/numbers.h"

#include <limits>

using namespace Qt::StringLiterals;

namespace {

double number(const QString& text)
{
    return text.trimmed().isEmpty() ? 0 : readNumber(text).value_or(std::numeric_limits<double>::quiet_NaN());
}

CameraSettings::Modes modes(const XmlNode& document, const char* profile, const char* size, const char* row)
{
    CameraSettings::Modes modes;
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

ClassroomConfiguration ClassroomConfiguration::read(const XmlNode& document, const ConfigurationFields& known)
{
    const auto api = [node = document.child("api")](const char* name) {
        return node.child(name).text().trimmed();
    };
    const auto content = [node = document.child("cntnt")](const char* name) {
        return node.child(name).text().trimmed();
    };
    const auto told = [](const QString& address, const QString& otherwise) {
        return address.isEmpty() ? otherwise : address;
    };
    const auto limits = document.child("api").child("cpLmt");

    ConfigurationFields state = known;
    state.pollApiBasePath = told(api("poll"), known.pollApiBasePath);
    state.tavloAPIPath = api("prm");
    state.SetPptImgWH(u"_960,720.jpg"_s);
    state.orgSessionsBucket = told(api("orgBucket"), known.orgSessionsBucket);
    state.tavloSessionsBucket = told(api("tavloBucket"), known.tavloSessionsBucket);
    state.setProtocol(content("prtcl") == "0"_L1 ? u"http://"_s : u"https://"_s);
    state.setomw(told(content("omw"), known.getomw()));
    state.oscw = content("oscw");
    state.setonsw(told(content("onsw"), known.getonsw()));
    state.osw = content("osw");
    state.setmw(told(content("mw"), known.getmw()));
    state.sw = content("sw");
    state.setnsw(told(content("nsw"), known.getnsw()));
    state.scw = content("scw");
    state.ContentAPIBasePath = told(content("cntapi"), known.ContentAPIBasePath);
    state.ConversionAPI = content("cvrsnapi");
    state.cpUserCount = readInt(limits.attribute("cnt"));
    state.cpLowRangeKbps = readInt(limits.attribute("lmt"));
    state.isSixteenNine = api("sxtnNn") != "0"_L1;
    state.D2FMSIP = told(api("d2Server"), known.D2FMSIP);
    state.setH264Publish(false);
    state.setIsCtrlPubApply(true);
    state.setStrmSChnge(api("strmSC") == "1"_L1);
    state.setTxtLogs(api("txtLg") == "1"_L1);
    state.ssServerIndex = api("ssServer");
    return {.state = state,
            .secondStreamingServer = api("s2Server"),
            .routeByDomain = api("route53") == "1"_L1,
            .ticksToFailover = number(api("sfmsf"))};
}

CameraSettings readCameraSettings(const XmlNode& document)
{
    std::vector<double> numbers;
    for (const char* name : {"hdw", "hdh", "q", "h264fps", "hdfps", "hdbd", "h264bd", "h264w", "h264h",
                             "hddtbd", "hdadbd", "h264dtbd", "h264adbd"})
        numbers.push_back(number(document.attribute(name)));

    CameraSettings settings;
    settings.setLowBandwidthMatrix(numbers);
    settings.setPopInHDMatrix(modes(document, "norhd", "popin", "popInHD"));
    settings.setMaxHDMatrix(modes(document, "norhd", "max", "maxHD"));
    settings.setPopInH264Matrix(modes(document, "h264", "popin", "popInH264"));
    settings.setMaxH264Matrix(modes(document, "h264", "max", "maxH264"));
    return settings;
}
