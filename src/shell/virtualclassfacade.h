#pragma once

#include "base/scheduler.h"
#include "shell/notificationnames.h"

#include <QObject>
#include <any>
#include <map>

class NavigatorView;
class ViewNavigator;

struct Notification
{
    QString name;
    std::any body;
    QString type;
    template <class T>
    T as() const // a default value when the body is something else
    {
        const T* value = std::any_cast<T>(&body);
        return value ? *value : T{};
    }
};

// Stands between a screen and the rest: its view binds to it, and notifications reach it.
class Mediator : public QObject
{
    Q_OBJECT
public:
    virtual QString mediatorName() const = 0;
    virtual QStringList listNotificationInterests() const { return {}; }
    virtual void handleNotification(const Notification&) {}
    virtual void onRegister() {}
    virtual void onRemove() {}
};

// Holds data and makes service calls for a screen; lives as long as the program.
class Proxy
{
public:
    virtual ~Proxy() = default;
};

// Where the screens before a class meet: named notifications run a command or reach
// the mediators that are interested in them.
class VirtualClassFacade
{
public:
    using Command = std::function<void(const Notification&)>;
    using MakeMediator = std::function<std::unique_ptr<Mediator>(NavigatorView&)>;

    explicit VirtualClassFacade(Scheduler& scheduler);

    // Every view that is added from now on gets its mediator. The subsystems have registered theirs before.
    void startup(ViewNavigator& navigator);
    void registerCommand(const QString& notification, Command command);
    void registerView(const QString& viewId, MakeMediator make);

    void sendNotification(const QString& name, const std::any& body = {}, const QString& type = {});

    void registerMediator(std::unique_ptr<Mediator> mediator);
    void removeMediator(const QString& name); // may be called by the mediator itself
    bool hasMediator(const QString& name) const { return m_mediators.contains(name); }
    template <class T = Mediator>
    T* retrieveMediator(const QString& name) const
    {
        const auto found = m_mediators.find(name);
        return found == m_mediators.end() ? nullptr : dynamic_cast<T*>(found->second.get());
    }

    void registerProxy(const QString& name, std::unique_ptr<Proxy> proxy);
    template <class T>
    T* retrieveProxy(const QString& name) const
    {
        const auto found = m_proxies.find(name);
        return found == m_proxies.end() ? nullptr : dynamic_cast<T*>(found->second.get());
    }

private:
    void mediateView(const Notification& notification);

    Scheduler& m_scheduler;
    std::map<QString, Command> m_commands;
    std::map<QString, MakeMediator> m_views;
    std::map<QString, std::unique_ptr<Proxy>> m_proxies;
    std::map<QString, std::shared_ptr<Mediator>> m_mediators;
};
