/*
 * Shows how the facade ties views, mediators and commands together. Pushing a view on the
 * navigator makes the mediator registered for its id, and a notification then reaches the
 * mediators that list it and the command registered for it. A removed mediator is freed later, by
 * the scheduler.
 */
#include "shell/viewnavigator.h"
#include "shell/virtualclassfacade.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
namespace Names = NotificationNames;

namespace {

// The mediator of the forgot-password screen: its registered name is not its view's.
struct Forgotten final : Mediator
{
    Forgotten(VirtualClassFacade& theFacade, QStringList& theLog) : facade(theFacade), log(theLog) {}
    ~Forgotten() override { log.append(u"freed"_s); }
    QString mediatorName() const override { return u"ForgetPassMediator"_s; }
    QStringList listNotificationInterests() const override { return {Names::HIDE_FORGETPASS}; }
    void handleNotification(const Notification& notification) override
    {
        // Removes itself from inside its own handler and still uses log on the next line, which
        // works only because the facade puts off freeing it.
        facade.removeMediator(mediatorName());
        log.append(notification.as<QString>());
    }
    VirtualClassFacade& facade;
    QStringList& log;
};

struct Facade : testing::Test
{
    Facade()
    {
        facade.registerView(u"ForgetPassView"_s,
                            [this](NavigatorView&) { return std::make_unique<Forgotten>(facade, log); });
        facade.startup(navigator);
    }
    // Declared first and so destroyed last: a mediator that is freed along with the facade still
    // writes here.
    QStringList log;
    ManualScheduler time;
    ViewNavigator navigator{time};
    VirtualClassFacade facade{time};
};

} // namespace

TEST_F(Facade, givesAViewItsMediatorWhichLeavesByItself)
{
    navigator.pushView(u"ForgetPassView"_s);
    EXPECT_TRUE(facade.hasMediator(u"ForgetPassMediator"_s));
    // The name that the mediator gives itself counts, not one made from the view's id.
    EXPECT_FALSE(facade.hasMediator(u"ForgetPassViewMediator"_s));

    facade.sendNotification(Names::HIDE_FORGETPASS, u"t"_s);
    EXPECT_EQ(log, QStringList{u"t"_s}) << "it lives until its handler has returned";
    time.settle();
    EXPECT_EQ(log, (QStringList{u"t"_s, u"freed"_s}));
    facade.sendNotification(Names::HIDE_FORGETPASS, u"t"_s);
    EXPECT_EQ(log.size(), 2);
}

TEST_F(Facade, givesNoneToALiveClass)
{
    navigator.pushView(u"VirtualClassView"_s);
    EXPECT_FALSE(facade.hasMediator(u"VirtualClassViewMediator"_s));
    EXPECT_EQ(navigator.activeView()->id, u"VirtualClassView"_s);
    navigator.popView();
    EXPECT_FALSE(navigator.activeView());
}

TEST_F(Facade, runsTheCommandOfANotification)
{
    facade.registerCommand(Names::CALL_LOGIN, [this](const Notification& notification) {
        log.append(notification.as<QString>());
    });
    facade.sendNotification(Names::CALL_LOGIN, u"ann"_s);
    // A body of another type reads as an empty string, which is the second entry. DEREGISTER has
    // no command here and adds nothing.
    facade.sendNotification(Names::CALL_LOGIN, 7);
    facade.sendNotification(Names::DEREGISTER);
    EXPECT_EQ(log, (QStringList{u"ann"_s, QString()}));
}
