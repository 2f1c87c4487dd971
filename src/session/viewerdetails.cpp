#include "session/viewerdetails.h"

#include "session/layercontext.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

namespace {

int p2pStatus(const GlobalInfo& info)
{
    const bool connected = info.getUserP2pConcStatus() == 1, joined = info.getUserNetGroupStatus() == 1;
    if (!joined)
        return connected ? 1 : 0;
    return 2;
}

} // namespace

void sendDetailsToViewer(const LayerContext& context, const Value& viewerId, const Value& userId, double up,
                         double down)
{
    Record& details = context.user.objUserExtraInfo;
    if (details.isEmpty() || !context.main() || !context.isOwnId(userId))
        return;
    if (const auto& monitor = context.fields.streamingMonitor)
        details.set(u"latency", monitor->latency);
    details.set(u"bandwidthUp", up);
    details.set(u"bandwidthDown", down);
    details.set(u"p2pStatus", p2pStatus(context.info));
    context.callMain(u"sendExtraUserDetailsToServer"_s, {viewerId, userId, details});
}
