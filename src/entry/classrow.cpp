/*
 * Translates a class as the service describes it into the fields that a row of the list shows.
 * present() first gives every role a value, then fills what both tabs share and leaves the rest to
 * addRecording() for past classes or addOffer() for coming ones. It keeps no state, so the same
 * class, tab and texts give the same row.
 */
#include "entry/classrow.h"

#include "base/writing.h"

using namespace Qt::StringLiterals;

namespace classrow {

namespace {

bool isPermanent(const Record& row) { return row.text(u"isrecurring") == u"2"; }

QString duration(const Record& row, const TextOf& textOf)
{
    const QString minutes = row.text(u"duration");
    if (minutes.isEmpty())
        return {};
    // One minute has a text of its own. For 45 the %1 in the other text becomes 45.
    return minutes == u"1" ? textOf(u"oneMinute"_s) : textOf(u"minutes"_s).replace(u"%1"_s, minutes);
}

void addRecording(Record& shown, const Record& row, const TextOf& textOf)
{
    if (isPermanent(row))
        shown.set(u"marker", textOf(u"DVPermaCls"_s));
    else
        shown.set(u"duration", duration(row, textOf));
    // Code 2 alone gives the user something to open. Any other value, an empty one too, ends in a
    // text that says why not.
    const QString recorded = row.text(u"recstatus");
    if (recorded == u"2")
        shown.set(u"action", u"view"_s);
    else
        shown.set(u"recording", textOf(recorded == u"1"   ? u"DVRecInPorgress"_s
                                       : recorded == u"0" ? u"DVNoRec"_s
                                                          : u"DVRecNotAvailable"_s));
}

// When a class takes place, and how the user gets into it.
void addOffer(Record& shown, const Record& row, const TextOf& textOf)
{
    // Recurring is 1 and permanent is 2, so this marker and the permanent one cannot meet in a
    // row.
    if (row.text(u"isrecurring") == u"1") {
        shown.set(u"marker", textOf(u"DVReccuringCls"_s));
        if (row.text(u"isPresenter") == u"1")
            shown.set(u"nextTime", row.text(u"nextclasstime"));
    }
    // Compared with the service's whole sentence; any other text is shown as the time left.
    if (row.text(u"timeRemaining") == u"The class is in progress")
        shown.set(u"live", true);
    else
        shown.set(u"timeLeft", row.text(u"timeRemaining"));

    const QString accepted = row.text(u"isaccepted");
    // An accepted class can be joined if its price is exactly "Free"; otherwise the row asks for
    // payment and has no action. For 2 the price does not matter.
    if (accepted == u"1") {
        if (row.text(u"price") == u"Free")
            shown.set(u"action", u"join"_s);
        else
            shown.set(u"payment", true);
    } else if (accepted == u"2") {
        shown.set(u"action", u"launch"_s);
    } else if (isPermanent(row)) {
        shown.set(u"marker", textOf(u"DVPermaCls"_s));
        shown.set(u"action", u"launch"_s);
        return; // it has no length
    }
    // A class that is neither accepted nor permanent gets here without an action.
    shown.set(u"duration", duration(row, textOf));
}

} // namespace

QStringList roles()
{
    return {u"title"_s,   u"startTime"_s, u"duration"_s, u"picture"_s, u"presenter"_s,
            u"marker"_s,  u"nextTime"_s,  u"timeLeft"_s, u"live"_s,    u"registrations"_s,
            u"payment"_s, u"recording"_s, u"action"_s,   u"waiting"_s};
}

Record present(const Record& row, bool past, const TextOf& textOf)
{
    Record shown;
    // The view binds to every role, so each one needs a value even if no later step sets it. The
    // three that are yes or no are replaced below.
    for (const auto& role : roles())
        shown.set(role, u""_s);
    shown.set(u"live", false);
    shown.set(u"payment", false);
    shown.set(u"waiting", false);
    // Not a role: ClassPages finds the class by it and builds the row again from it.
    shown.set(u"row", row);
    shown.set(u"title", readName(row.text(u"title")));
    shown.set(u"startTime", row.text(u"startTime"));
    if (row.text(u"ot") != u"1") {
        shown.set(u"picture", row.text(u"presenterImage"));
        shown.set(u"presenter", readName(row.text(u"presentedBy")));
    }
    const QString registrations = row.text(u"registrations");
    if (registrations != u"0") {
        // The label for past classes gets its colon here, the other caption is used as it is.
        // Twelve attendees read as the label, a colon and 12.
        const QString caption = past ? textOf(u"attendeeLabel"_s) + u':' : textOf(u"DVRegistration"_s);
        shown.set(u"registrations", caption + u' ' + registrations);
    }
    if (past)
        addRecording(shown, row, textOf);
    else
        addOffer(shown, row, textOf);
    return shown;
}

} // namespace classrow
