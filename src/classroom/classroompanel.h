#pragma once

#include "classroom/windows.h"
#include "frame/litewindowbox.h"

// One window of the class as the screen shows it: a frame, and what stands in it.
class ClassroomPanel : public LiteWindowBox
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes its windows")
    Q_PROPERTY(QUrl view READ view CONSTANT)
    Q_PROPERTY(QUrl titleView READ titleView CONSTANT)
    Q_PROPERTY(QObject* window READ window CONSTANT)
    Q_PROPERTY(bool docked READ isDocked CONSTANT)
public:
    enum Kind {
        Docked,   // has its place in the classroom
        Floating, // comes and goes above the others
        Hanging,  // above everything, until the user is done with it
        PopUp     // the whole class waits for it
    };

    ClassroomPanel(Scheduler& scheduler, const QString& title, Kind kind);
    Kind kind() const { return m_kind; }
    virtual IWindow& content() const = 0;

private:
    QUrl view() const { return content().view(); }
    QUrl titleView() const { return content().titleView(); }
    QObject* window() const { return content().object(); }
    bool isDocked() const { return m_kind == Docked; }

    const Kind m_kind;
};

// `panel.` is the frame, `panel->` the window that stands in it.
template <class Window>
class Panel final : public ClassroomPanel
{
public:
    Panel(WindowContext context, const WindowMaker<Window>& make, const QString& title, Kind kind = Docked)
        : ClassroomPanel(context.services.platform.scheduler, title, kind)
    {
        context.frame = this;
        m_window = make(context);
    }
    Window* operator->() const { return m_window.get(); }
    Window& operator*() const { return *m_window; }
    IWindow& content() const override { return *m_window; }

private:
    std::unique_ptr<Window> m_window;
};
