#pragma once

#include "base/scheduler.h"
#include "base/value.h"

#include <QObject>
#include <QPointer>
#include <qqmlregistration.h>

// A screen that the navigator holds.
class NavigatorView : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the navigator makes its views")
    Q_PROPERTY(QString id MEMBER id CONSTANT)
    Q_PROPERTY(QObject* component READ component NOTIFY componentChanged)
public:
    NavigatorView(const QString& viewId, const Value& viewData) : id(viewId), data(viewData) {}

    const QString id; // "ClassLinkView" …: which QML file shows it
    const Value data; // what the screen before hands over
    // The logic that the QML file binds to. Set by whoever makes it; none once it is gone.
    QObject* component() const { return m_component; }
    void setComponent(QObject* component);

signals:
    void componentChanged();

private:
    QPointer<QObject> m_component;
};

// The stack of all screens. The last one pushed is on view.
class ViewNavigator : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the application has one")
    Q_PROPERTY(NavigatorView* activeView READ activeView NOTIFY activeViewChanged)
public:
    explicit ViewNavigator(Scheduler& scheduler) : m_scheduler(scheduler) {}

    void pushView(const QString& id, const Value& data = {});
    void popView(); // the view is freed when the running event has returned
    NavigatorView* activeView() const { return m_views.empty() ? nullptr : m_views.back().get(); }
    int count() const { return int(m_views.size()); }

signals:
    void viewAdded(NavigatorView* view); // before it is on view
    void activeViewChanged();

private:
    Scheduler& m_scheduler;
    std::vector<std::shared_ptr<NavigatorView>> m_views;
};
