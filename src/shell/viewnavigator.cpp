/*
 * Keeps the screens as a stack and signals each change of the one on top.
 */
#include "shell/viewnavigator.h"

void NavigatorView::setComponent(QObject* component)
{
    m_component = component;
    emit componentChanged();
}

void ViewNavigator::pushView(const QString& id, const Value& data)
{
    const auto view = std::make_shared<NavigatorView>(id, data);
    m_views.push_back(view);
    emit viewAdded(view.get());
    emit activeViewChanged();
}

void ViewNavigator::popView()
{
    if (m_views.empty())
        return;
    // The empty task holds a reference, so the view outlives handlers of its own that are still
    // running.
    m_scheduler.post([view = m_views.back()] {});
    m_views.pop_back();
    emit activeViewChanged();
}
