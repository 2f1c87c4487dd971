#pragma once

#include "base/scheduler.h"
#include "whiteboard/workspace/boardhost.h"

#include <QHash>

// What the class sees of a tab. The default is what nobody has changed yet.
struct TabView
{
    double across = 0, down = 0; // the corner of what is seen, as parts of the content
    double zoom = 1;
    int page = 0;     // from 1; 0 where there are none
    int rotation = 0; // of all pages, in degrees; grows beyond 360
    bool operator==(const TabView&) const = default;
};

// The view of every tab, as the class shares it, and whose view counts. Whoever may write leads the others,
// and nobody gets in another's way:
// - A touch's end tells where this user looks, unless the class has moved on since the touch began.
// - A newer word of somebody else replaces one that still waits to be told.
// - While a finger is down nothing moves the view. What came meanwhile counts when it is up.
// - What others write leads nobody away who has touched the board within the last seconds, nor back to a page
//   that the class has just left.
// The server's order decides, and after a lost connection the class: what was told to a dead line only is
// forgotten.
class TabViews
{
public:
    TabViews(BoardHost& host, Scheduler& scheduler) : m_host(host), m_scheduler(scheduler) {}

    void join(); // again after each reconnection, and while the class hasn't said its first word
    void leave() { m_joined.reset(); }
    std::optional<TabView> of(int tab) const; // nothing before that word

    // This user's view is everybody's from now on. `type` says how it changed: "z" by its zoom or by hand,
    // "f" to fit, "fz" by a page button.
    void propose(int tab, const TabView& view, const QString& type);
    void withdraw(); // what is not sent yet

    // This user's finger on the board. Nothing is told of a view to which others have led him.
    void touchBegan(int tab);
    void touchEnded(int tab, const std::optional<TabView>& view);
    void viewMoves();                              // by his finger, or on from its swing
    void touchIsLost();                            // the tab beneath the finger has gone
    bool mayBeLed() const;                         // by what others write
    void whenFree(std::function<void()> moveView); // now, or when the finger is up

    // Both are told only while no finger is down.
    enum class Change { Moved, Turned, Repeated }; // by a touch that moved nothing
    std::function<void(int tab, Change)> onChange; // by somebody else
    std::function<void()> onFirstWord;

private:
    struct Record
    {
        QString userId;
        int tab = -1;
        TabView view;
        bool isRotation = false;
    };
    struct Sent // the latest own word
    {
        TabView view;
        bool isMereTouch = false;
    };
    struct Joined // all that ends with the connection
    {
        std::unique_ptr<rtmp::SharedObject> shared;
        bool isKnown = false;
        QHash<int, TabView> told; // by tab
        QHash<int, Sent> sent;
        std::optional<std::pair<int, TabView>> waiting;
        Timer send;
    };
    static std::optional<Record> readRecord(const QString& text);
    void hear(const rtmp::Sync& sync);
    void hearFirst(const std::vector<Record>& records);
    void hearLater(const Record& record);
    void stay(Scheduler::Duration pause) { m_stays = std::max(m_stays, m_scheduler.now() + pause); }
    bool isWaiting(int tab) const { return m_joined->waiting && m_joined->waiting->first == tab; }
    void proposeSoon(int tab, const TabView& view);
    void sendSoon();
    void sendWaiting();
    void send(int tab, const TabView& view, const QString& action, const QString& type, int rotation);

    BoardHost& m_host;
    Scheduler& m_scheduler;
    std::optional<Joined> m_joined;

    std::optional<int> m_touched; // the tab beneath the finger
    bool m_isOverruled = false;   // the class has moved on since the touch began
    std::vector<std::function<void()>> m_heldBack;
    Scheduler::Duration m_stays{0}; // where he is, until then
};
