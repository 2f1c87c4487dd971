/*
 * Passes notifications by name to a command and to the mediators interested in them, and gives
 * each new screen its mediator. startup registers a mediator that turns the navigator's viewAdded
 * into MEDIATE_VIEW; the command for that looks up the maker by view id and registers what it
 * makes. Views pushed before startup are not announced afterwards, and a maker must be registered
 * before its view is pushed.
 */
#include "shell/virtualclassfacade.h"

#include "shell/viewnavigator.h"

using namespace Qt::StringLiterals;

namespace {

// Announces every view that comes onto the navigator.
class VCIpadMediator final : public Mediator
{
public:
    VCIpadMediator(VirtualClassFacade& facade, ViewNavigator& navigator)
        : m_facade(facade), m_navigator(navigator)
    {}
    QString mediatorName() const override { return u"vcipadMediator"_s; }
    void onRegister() override
    {
        // With `this` as context, the connection ends when the mediator is destroyed.
        connect(&m_navigator, &ViewNavigator::viewAdded, this, [this](NavigatorView* view) {
            m_facade.sendNotification(NotificationNames::MEDIATE_VIEW, view);
        });
    }

private:
    VirtualClassFacade& m_facade;
    ViewNavigator& m_navigator;
};

} // namespace

VirtualClassFacade::VirtualClassFacade(Scheduler& scheduler) : m_scheduler(scheduler)
{
    registerCommand(NotificationNames::STARTUP, [this](const Notification& notification) {
        // The body travels in a std::any, so the sender must pass exactly a ViewNavigator*, as
        // startup does.
        registerMediator(std::make_unique<VCIpadMediator>(*this, *notification.as<ViewNavigator*>()));
    });
    registerCommand(NotificationNames::MEDIATE_VIEW,
                    [this](const Notification& notification) { mediateView(notification); });
}

void VirtualClassFacade::startup(ViewNavigator& navigator)
{
    sendNotification(NotificationNames::STARTUP, &navigator);
}

void VirtualClassFacade::registerCommand(const QString& notification, Command command)
{
    // One command for each name; a later one replaces the earlier.
    m_commands[notification] = std::move(command);
}

void VirtualClassFacade::registerView(const QString& viewId, MakeMediator make)
{
    m_views[viewId] = std::move(make);
}

void VirtualClassFacade::mediateView(const Notification& notification)
{
    auto* view = notification.as<NavigatorView*>();
    const auto found = m_views.find(view->id);
    // A view whose id has no maker is left without a mediator.
    if (found != m_views.end())
        registerMediator(found->second(*view));
}

void VirtualClassFacade::sendNotification(const QString& name, const std::any& body, const QString& type)
{
    const Notification notification{name, body, type};
    // The command runs before the mediators are collected, so one that it registers can receive
    // this same notification.
    if (const auto command = m_commands.find(name); command != m_commands.end())
        command->second(notification);

    // A mediator may leave, and take others with it, while it handles the notification.
    std::vector<std::weak_ptr<Mediator>> interested;
    // Collected first, because handlers may change m_mediators, which would upset a loop over it.
    for (const auto& [key, mediator] : m_mediators) {
        if (mediator->listNotificationInterests().contains(name))
            interested.push_back(mediator);
    }
    for (const auto& candidate : interested) {
        const auto mediator = candidate.lock();
        // A removed mediator may still be alive through the task that removeMediator posts, so
        // lock() alone is not enough; it must also still be the one registered under its name.
        if (mediator && retrieveMediator(mediator->mediatorName()) == mediator.get())
            mediator->handleNotification(notification);
    }
}

void VirtualClassFacade::registerMediator(std::unique_ptr<Mediator> mediator)
{
    const QString name = mediator->mediatorName();
    // The old mediator gets its onRemove before the new one gets its onRegister.
    removeMediator(name);
    // Registered before onRegister, so it can be found by name there; the local reference keeps it
    // alive if it removes itself meanwhile.
    const std::shared_ptr<Mediator> registered = m_mediators[name] = std::move(mediator);
    registered->onRegister();
}

void VirtualClassFacade::removeMediator(const QString& name)
{
    const auto found = m_mediators.find(name);
    if (found == m_mediators.end())
        return;
    const std::shared_ptr<Mediator> mediator = found->second;
    // Erased before onRemove, so removing the same name again from there finds nothing and
    // returns.
    m_mediators.erase(found);
    mediator->onRemove();
    m_scheduler.post([mediator] {}); // its own handler may still be running
}

void VirtualClassFacade::registerProxy(const QString& name, std::unique_ptr<Proxy> proxy)
{
    m_proxies[name] = std::move(proxy);
}
