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

// The view of every tab, as the class shares it. Whoever may write leads the others. The server's order
// decides, and after a lost connection the class: what was told to a dead line only is forgotten.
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
    void proposeSoon(int tab, const TabView& view); // people scroll in several goes
    void withdraw();                                // what is not sent yet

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
    struct Joined // all that ends with the connection
    {
        std::unique_ptr<rtmp::SharedObject> shared;
        bool isKnown = false;
        QHash<int, TabView> told, sent; // by tab
        std::optional<std::pair<int, TabView>> waiting;
        Timer send;
    };
    static std::optional<Record> readRecord(const QString& text);
    void hear(const rtmp::Sync& sync);
    void hearFirst(const std::vector<Record>& records);
    void hearLater(const Record& record);
    void sendWaiting();
    void send(int tab, const TabView& view, const QString& action, const QString& type, int rotation);

    BoardHost& m_host;
    Scheduler& m_scheduler;
    std::optional<Joined> m_joined;
};
