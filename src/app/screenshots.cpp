#include "app/screenshots.h"

#include <QDir>
#include <QMetaEnum>
#include <QQuickWindow>

using namespace Qt::StringLiterals;

Screenshots::Screenshots(Program& program, Platform& platform, QQuickWindow& window, const QString& folder,
                         bool toClass)
    : m_program(program), m_platform(platform), m_window(window), m_folder(folder), m_toClass(toClass)
{
    QDir().mkpath(folder);
    connect(program.navigator(), &ViewNavigator::activeViewChanged, this, &Screenshots::watch);
    watch();
}

void Screenshots::watch()
{
    const auto* view = m_program.navigator()->activeView();
    if (!view)
        return;
    see(view->id);
    if (auto* liveClass = m_program.liveClass(); liveClass && view->id == u"VirtualClassView")
        connect(liveClass, &VirtualClassView::stateChanged, this, &Screenshots::watchClass,
                Qt::UniqueConnection);
}

void Screenshots::watchClass()
{
    const auto* liveClass = m_program.liveClass();
    if (!liveClass)
        return;
    const auto state = liveClass->state();
    m_reachedClass = m_reachedClass || state == VirtualClassView::Running;
    see(u"VirtualClassView-"_s +
        QString::fromLatin1(QMetaEnum::fromType<VirtualClassView::State>().valueToKey(state)));
}

void Screenshots::see(const QString& what)
{
    // Screens come in with a short motion; a class fills itself for some seconds.
    const auto time = what.endsWith(u"Running") ? 4s : 600ms;
    m_settled = m_platform.scheduler.after(time, [this, what] {
        const QString file = u"%1/%2-%3.png"_s.arg(m_folder).arg(++m_count, 2, 10, QChar(u'0')).arg(what);
        m_window.grabWindow().save(file);
        std::printf("%s\n", qPrintable(file));
        if (m_reachedClass || !m_toClass)
            m_platform.system.quit();
    });
    m_end = m_platform.scheduler.after(60s, [this] { m_platform.system.quit(); });
}
