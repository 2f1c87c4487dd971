#include "live/makelive.h"

#include "live/livevideocontainer.h"
#include "live/owndevices.h"
#include "live/publishavcom.h"
#include "live/screenshare/screensharewindow.h"

ClassroomWindows withLiveWindows(ClassroomWindows windows, media::Engine& engine)
{
    // The tiles and what is sent have the same camera: what the user sees of himself is what he sends.
    const auto shared = std::make_shared<std::weak_ptr<OwnDevices>>();
    const auto devices = [&engine, shared](const WindowContext& context) {
        auto found = shared->lock();
        if (!found)
            *shared = found = std::make_shared<OwnDevices>(engine, context.services);
        return found;
    };
    windows.video = [&engine, devices](const WindowContext& context) {
        return std::make_unique<LiveVideoContainer>(context, engine, devices(context));
    };
    windows.publisher = [&engine, devices](const WindowContext& context) {
        return std::make_unique<publishAVCom>(context, engine, devices(context));
    };
    windows.screenShare = [&engine](const WindowContext& context) {
        return std::make_unique<ScreenShareWindow>(context, engine);
    };
    return windows;
}
