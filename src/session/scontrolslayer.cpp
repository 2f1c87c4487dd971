#include "session/scontrolslayer.h"

#include "base/singleinstance.h"
#include "session/classend.h"
#include "session/controlslayer.h"
#include "session/downloadcheck.h"
#include "session/events.h"
#include "session/latencymonitor.h"
#include "session/republish.h"
#include "session/viewerdetails.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int mostRedirects =
    3; // a server that never names itself as we know it would send us round for ever

} // namespace

struct SControlsLayer::Parts
{
    Parts(SControlsLayer& own, const SessionServices& services, ControlsLayer& mainLayer)
        : layer(own), controls(mainLayer), context{services, own, mainLayer, calls}
    {
        calls.take(u"ConnectedServerIP"_s, this, &Parts::ConnectedServerIP);
        calls.take(u"fmsMetaDataHandlerControlLogic"_s, this, &Parts::fmsMetaDataHandlerControlLogic);
        calls.take(u"getExtraUserDetailsFromClient"_s, this, &Parts::getExtraUserDetailsFromClient);
        calls.take(u"NowSessionStart"_s, this, &Parts::NowSessionStart);
        downloads.onDone = [this] { latencies.startMonitors(); };
    }

    void ConnectedServerIP(const QString& address, const QString& serverValue)
    {
        GlobalInfo& info = context.info;
        if (info.getStrmSChnge() && address != info.SFMSIP && redirects < mostRedirects) {
            ++redirects;
            info.setFstStrmServerIP(address);
            layer.raise(session::NewSSConc{});
            return;
        }
        redirects = 0;
        if (!serverValue.isEmpty())
            info.SFMSVal = serverValue;
        info.setStreamingServerIP(address);
        layer.raise(session::StreamingConcSuccess{});
    }

    void fmsMetaDataHandlerControlLogic(const Record& streamControl)
    {
        if (!context.isOwnId(streamControl.value(u"userID")))
            layer.raise(session::StreamControlInfoFromFMS{streamControl});
    }

    void getExtraUserDetailsFromClient(const Value& viewerId, const Value& userId)
    {
        sendDetailsToViewer(context, viewerId, userId, controls.getUpBandwidth(), downloads.down());
    }

    void NowSessionStart() { context.callStreaming(u"NowSessionStart"_s, {context.info.UserID}); }

    SControlsLayer& layer;
    ControlsLayer& controls;
    ServerCalls calls;
    LayerContext context;
    int redirects = 0;
    DownloadCheck downloads{context, controls, u"scl Bw Check"_s};
    LatencyMonitor latencies{context, controls, downloads};
    ClassEnd end{context, [this] {
                     if (!context.main()) // which says it otherwise
                         controls.raise(session::ClassOvered{});
                 }};
    Republish republish{context, controls};
};

SControlsLayer::SControlsLayer(const SessionServices& services, ControlsLayer& controls)
{
    if (SingleInstance<SControlsLayer>::exists())
        throw std::logic_error("Can't Instantiate this class");
    m_parts = std::make_unique<Parts>(*this, services, controls);
}
SControlsLayer::~SControlsLayer() = default;

SControlsLayer& SControlsLayer::getInstance() { return SingleInstance<SControlsLayer>::get(); }
void SControlsLayer::destroyInstance() { SingleInstance<SControlsLayer>::destroy(); }
const ServerCalls& SControlsLayer::serverCalls() const { return m_parts->calls; }
double SControlsLayer::getDownBandwidth() const { return m_parts->downloads.down(); }
const ConnectionMonitor* SControlsLayer::cm() const { return m_parts->controls.streamingMonitor.get(); }
bool SControlsLayer::isFacingLatency() const { return m_parts->latencies.isFacingLatency(); }
