#pragma once

#include "base/events.h"

#include <QString>

namespace people {

// What the parts of a poll's window ask of whoever shows them.
struct PollEventDispatcher
{
    int pollUserID = 0;
    int pollID = 0;
    int pollAttempted = 0; // the chosen option, from 1 on
    QString xmlDoc;        // the poll as its author wrote it
};

struct PollSubmitByAttendee : PollEventDispatcher
{
    static constexpr auto name = "pollSubmitByAttendee";
};
struct CloseAfterSubmit // the user has read the thanks
{
    static constexpr auto name = "closeAfterSubmit";
};

// Of the presenter's side (createpoll.h), which no class opens yet.
struct PollToAttendees : PollEventDispatcher
{
    static constexpr auto name = "publishPollEvt";
};
struct PollSave : PollEventDispatcher
{
    static constexpr auto name = "savePollEvt";
};
struct PollSaveAfterEditing : PollEventDispatcher
{
    static constexpr auto name = "saveAfterEditingPollEvt";
};

// About a saved poll.
struct PollEditByPublisher : PollEventDispatcher // load it, for newPollInEditedMode()
{
    static constexpr auto name = "pollEditByPublisherEvt";
};
struct PollPublishByPublisher : PollEventDispatcher // load it, for directPublish()
{
    static constexpr auto name = "pollPublishByPublisherEvt";
};
struct PollDeleteByPublisher : PollEventDispatcher
{
    static constexpr auto name = "pollDeleteByPublisherEvt";
};
struct PollEndedByPublisher : PollEventDispatcher // so far the class tells this itself
{
    static constexpr auto name = "pollEndedByPublisherEvt";
};
struct PollPublisherOffline : PollEventDispatcher // the same
{
    static constexpr auto name = "pollPublisherOfflineEvt";
};
struct CloseWin // the author is done
{
    static constexpr auto name = "closeWinEvt";
};
struct RemovePollComponent // the same, for the window; nobody listens yet
{
    static constexpr auto name = "removePollComponentEvt";
};

// The results show in another way.
struct BarChartViewSet
{
    static constexpr auto name = "barChartViewSet";
};
struct PieChartViewSet
{
    static constexpr auto name = "pieChartViewSet";
};
struct ListViewSet
{
    static constexpr auto name = "listViewSet";
};

// Raises on `to` what `from` raises of these.
template <class... Events, class Target>
void relay(EventTarget& from, Target& to)
{
    (from.on<Events>(&to, [&to](const Events& event) { to.raise(event); }), ...);
}

} // namespace people
