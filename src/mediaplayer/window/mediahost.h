#pragma once

#include "mediaplayer/display/displaycomp.h"
#include "mediaplayer/window/mediafso.h"

namespace mediaplayer {

// What the shared player needs of the class that it belongs to.
struct WritingControlChanged // this user's
{
    static constexpr auto name = "writingControlChanged";
};
class MediaHost : public MediaListHost, public EventTarget
{
public:
    virtual const DisplayComp::Uses& display() const = 0;
    Scheduler& scheduler() const override { return display().platform.scheduler; }

    virtual bool isPresenter() const = 0;
    virtual bool hasWritingControl() const = 0;

    // Where films and sounds are kept, and what the account has of them.
    virtual QString organisationMedia() const = 0;
    virtual QString operatorMedia() const = 0;
    virtual QUrl library() const = 0;

    virtual void log(int code, const QStringList& fields = {}) = 0;
    virtual bool isFirstFilm() = 0; // of this class on this device; asked once
    virtual void say(const QString& textKey) = 0;
};

} // namespace mediaplayer
