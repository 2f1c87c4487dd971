#pragma once

#include "classroom/usedcontent.h"
#include "content/library/contentlibmediator.h"
#include "session/services.h"

class ControlsLayer;
class IMedia;
class IWhiteboard;

// The presenter's library over his class. What he adds goes where it can be shown: to the whiteboard, or to
// the media player.
class ClassLibrary : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the live class makes it")
    Q_PROPERTY(ContentLibMediator* library READ library NOTIFY changed) // none before it was first opened
    Q_PROPERTY(bool open READ isOpen NOTIFY changed)
public:
    ClassLibrary(const SessionServices& services, ControlsLayer& controls, IWhiteboard& whiteboard,
                 IMedia& player);

    Q_INVOKABLE void showContentLib_clickHandler();
    void back2VCHandler();
    void connectionLost();

    ContentLibMediator* library() const { return m_library.get(); }
    bool isOpen() const { return m_isOpen; }

signals:
    void changed();

private:
    void make();
    void addToSessionHandler(const ContentInfo& file);

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    IWhiteboard& m_whiteboard;
    IMedia& m_player;
    UsedContent m_used;
    std::unique_ptr<ContentLibMediator> m_library;
    bool m_isOpen = false;
};
