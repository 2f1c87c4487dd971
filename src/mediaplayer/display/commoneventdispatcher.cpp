/*
 * Turns what a player reports into stored fields and then raises one event that carries no values
 * itself, so a listener reads the fields while it handles the event. The handlers write first and
 * raise last; the other way round, a listener would read the values of an earlier report.
 */
#include "mediaplayer/display/commoneventdispatcher.h"

namespace mediaplayer {

CommonEventDispatcher& CommonEventDispatcher::getInstance()
{
    static CommonEventDispatcher shared;
    return shared;
}

void CommonEventDispatcher::name(const QString& link, const QString& label, const QString& kind)
{
    ytLink = link;
    // An empty label falls back to the link. Handlers that must pass an empty label on as it is
    // write mediaLabel again after calling this.
    mediaLabel = label.isEmpty() ? link : label;
    playerLoaded = kind;
}

void CommonEventDispatcher::updateSeekValue(int second, const QString& link, const QString& label,
                                            const QString& kind)
{
    // Both get the target of the seek, so timeElapsed tells the new place and not the one that was
    // left.
    seekTime = timeElapsed = second;
    name(link, label, kind);
    raise<reports::SeekUpdate>();
}

void CommonEventDispatcher::playStartHandler(const QString& link, const QString& kind, const QString& label,
                                             const QString& subType, int elapsed)
{
    name(link, label, kind);
    libSubType = subType;
    timeElapsed = elapsed;
    raise<reports::PlayStart>();
}

void CommonEventDispatcher::progressChangeHandler(int elapsed, int total, const QString& link,
                                                  const QString& label, const QString& kind,
                                                  const QString& subType)
{
    name(link, label, kind);
    // Undoes the fallback of name(): an empty label stays empty here, while a seek in the same
    // film would report the link.
    mediaLabel = label;
    libSubType = subType;
    timeElapsed = elapsed;
    totalTime = total;
    raise<reports::ProgUpdate>();
}

void CommonEventDispatcher::mediaActionChangeHandler(const QString& action, const QString& link,
                                                     const QString& label, int elapsed, const QString& kind,
                                                     const QString& subType)
{
    name(link, label, kind);
    medAct = action;
    libSubType = subType;
    timeElapsed = elapsed;
    raise<reports::MediaAction>();
}

void CommonEventDispatcher::stateChangeHandler(const QString& state, int elapsed)
{
    // Any state other than exactly "f" counts as not full, an empty one too.
    isFullScreen = state == QLatin1String("f");
    timeElapsed = elapsed;
    raise<reports::FullScreen>();
}

void CommonEventDispatcher::muteUnmuteChange(const QString& state, int elapsed, const QString& link,
                                             const QString& label, const QString& kind)
{
    name(link, label, kind);
    // As in progressChangeHandler(), the label goes out as given, even if empty.
    mediaLabel = label;
    volChange = state;
    timeElapsed = elapsed;
    raise<reports::VolUpdate>();
}

void CommonEventDispatcher::videoEndHandler(const QString& link, const QString& label, const QString& kind)
{
    name(link, label, kind);
    raise<reports::VideoEnd>();
}

void CommonEventDispatcher::setErrorEntry(const QString& link)
{
    name(link, link, QStringLiteral("yt"));
    libSubType = QStringLiteral("yt");
    raise<reports::YtError>();
}

} // namespace mediaplayer
