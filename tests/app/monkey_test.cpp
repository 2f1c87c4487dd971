#include "tests/app/complaints.h"
#include "tests/app/tablet.h"

#include <random>

using namespace Qt::StringLiterals;

namespace {

void addButtons(QQuickItem* item, QList<QQuickItem*>& buttons)
{
    if (!item->isVisible() || item->opacity() == 0)
        return;
    if (item->metaObject()->indexOfSignal("clicked()") >= 0 || item->inherits("QQuickMouseArea"))
        buttons.append(item);
    for (QQuickItem* child : item->childItems())
        addButtons(child, buttons);
}

class Monkey
{
public:
    explicit Monkey(unsigned seed) : m_chance(seed) {}

    void act()
    {
        if (!m_tablet.program.liveClass() && upTo(5) == 0) {
            emit m_tablet.system.linkReceived(u"openclassroom-invites://"_s + m_room.presenterLink());
            m_tablet.wait(8s);
        }
        switch (upTo(6)) {
        case 0:
            QTest::keyClick(m_tablet.window, QList{Qt::Key_Return, Qt::Key_Escape, Qt::Key_Back, Qt::Key_Tab,
                                                   Qt::Key_A, Qt::Key_Delete}[upTo(6)]);
            break;
        case 1:
            drag();
            break;
        case 2:
            somethingHappens();
            break;
        case 3:
            QTest::mouseClick(m_tablet.window, Qt::LeftButton, {}, somewhere());
            break;
        default:
            QList<QQuickItem*> buttons;
            addButtons(m_tablet.window->contentItem(), buttons);
            if (!buttons.isEmpty())
                m_tablet.tap(buttons[upTo(int(buttons.size()))]);
        }
        m_tablet.wait(Scheduler::Duration(upTo(400)));
    }
    bool isInClass()
    {
        const auto* liveClass = m_tablet.program.liveClass();
        return liveClass && liveClass->state() == VirtualClassView::Running;
    }

private:
    int upTo(int limit) { return int(m_chance() % unsigned(limit)); }
    QPoint somewhere() { return {upTo(m_tablet.window->width()), upTo(m_tablet.window->height())}; }
    void drag()
    {
        QTest::mousePress(m_tablet.window, Qt::LeftButton, {}, somewhere());
        QTest::mouseMove(m_tablet.window, somewhere());
        m_tablet.wait(Scheduler::Duration(upTo(200)));
        const QPoint end = somewhere();
        QTest::mouseMove(m_tablet.window, end);
        QTest::mouseRelease(m_tablet.window, Qt::LeftButton, {}, end);
    }
    void somethingHappens()
    {
        const QString petra = m_room.lesson().plan().presenter;
        const std::function<void()> events[] = {
            [&] { m_room.dropConnections(petra); },
            [&] { m_room.secondLogin(petra); },
            [&] { m_room.block(petra, upTo(2)); },
            [&] {
                m_room.grant(petra, QStringList{"audio", "video", "writing"}[upTo(3)]);
            },
            [&] { m_room.rename(petra, u"Somebody with a rather long name"_s); },
            [&] { m_room.setGroup(petra, u"1"_s, u"Group"_s); },
            [&] { m_room.refuseNext(QString::number(upTo(6))); },
            [&] { m_room.redirectNext(u"elsewhere.test"_s); },
            [&] { m_room.failNext(u"resolveurl"_s, u"InValidURL"_s); },
            [&] { m_room.setSilent(upTo(3) == 0); },
            [&] { m_room.takeAway(practice::PracticeRoom::Server::Main, upTo(2)); },
            [&] { m_room.takeAway(practice::PracticeRoom::Server::Streaming, upTo(2)); },
            [&] { m_tablet.window->resize(m_tablet.window->size().transposed()); },
            [&] { m_tablet.wait(Scheduler::Duration(upTo(30000))); },
        };
        events[upTo(int(std::size(events)))]();
    }

    std::mt19937 m_chance;
    Tablet m_tablet;
    practice::PracticeRoom& m_room = m_tablet.room;
};

} // namespace

// Somebody taps everywhere, while everything happens that can happen in a class.
TEST(Tablet, survivesAMonkey)
{
    const Complaints complaints;
    int stepsInClass = 0;
    for (unsigned seed = 1; seed <= 4; ++seed) {
        Monkey monkey(seed);
        for (int step = 0; step < 300; ++step) {
            monkey.act();
            stepsInClass += monkey.isInClass();
        }
    }
    EXPECT_EQ(complaints.all().join('\n').toStdString(), "");
    EXPECT_GT(stepsInClass, 200);
}
