#include "app/program.h"

#include "base/singleinstance.h"
#include "entry/classlinkviewmediator.h"
#include "live/makelive.h"
#include "mediaplayer/window/sessionmediahost.h"
#include "people/chat/chatcontainer.h"
#include "people/hands/raisehandnotification.h"
#include "people/list/attendeelistlayer.h"
#include "people/polls/poll.h"
#include "session/controlslayer.h"
#include "session/scontrolslayer.h"
#include "shell/addresses.h"
#include "whiteboard/window/whiteboardwindow.h"

using namespace Qt::StringLiterals;

bool Program::ClassOfAlert::isKnown() const { return !GlobalInfo::getInstance().GetDataObj().isEmpty(); }
bool Program::ClassOfAlert::canEnd() const
{
    const GlobalInfo& info = GlobalInfo::getInstance();
    return info.IsSessionOn && info.FMSConnection && info.FMSConnection->isConnected();
}
void Program::ClassOfAlert::setIsAlertOpen(bool open) { GlobalInfo::getInstance().SetIsAlertOpen(open); }
void Program::ClassOfAlert::writeLogs(const QString& line, bool important)
{
    if (SingleInstance<ControlsLayer>::exists())
        ControlsLayer::getInstance().writeLogs(line, important);
}

Program::Program(Platform& platform)
    : m_platform(platform), m_texts(Texts::bundle()), m_device(platform.device), m_paths(platform.settings),
      m_addresses(platform.http, m_paths, platform.scheduler, platform.stores),
      m_languages(m_texts, platform.device),
      m_application(platform, {m_device, m_paths, m_addresses, m_speaker, textOf}),
      m_alert(platform.scheduler, m_application.dispatcher, m_classOfAlert, textOf),
      m_notices([this] { m_application.tryReconnect(); }), m_user(platform.device, m_device),
      m_time(platform.scheduler), m_logger(platform.scheduler, m_classOfLog)
{
    m_speaker.alert = &m_alert;
    SingleInstance<GlobalInfo>::use(platform.scheduler, [this] { return makeState(); });
    registerEntry(m_entry);
    connect(&platform.system, &System::linkReceived, this, &Program::called);
    connect(navigator(), &ViewNavigator::viewAdded, this, [this](NavigatorView* view) {
        if (view->id == u"VirtualClassView")
            enterClass(*view);
        else if (view->id == u"RecordingView")
            openRecording(*view);
    });
}

Program::~Program()
{
    m_liveClass.reset();
    m_recording.reset();
    // A class that was left just now is freed while all that it uses still stands.
    m_platform.scheduler.forgetAll();
    SingleInstances::reset();
}

std::unique_ptr<GlobalInfo> Program::makeState()
{
    return std::make_unique<GlobalInfo>(m_platform.scheduler, m_platform.settings, [this] {
        auto panel = std::make_unique<CustomDebugger>();
        m_tracer = panel.get();
        connect(m_tracer, &QObject::destroyed, this, &Program::tracerChanged);
        emit tracerChanged();
        return panel;
    });
}

void Program::start(const QString& link, const QString& name)
{
    m_application.preInitialize();
    m_application.initialize();
    m_application.showFirstScreen(link);
    m_application.creationComplete();
    if (!addresses::isServiceKnown(m_platform.settings))
        m_alert.show(textOf(u"noService"_s));
    if (!name.isEmpty())
        enterWithName(name);
}

// Types it into the name step, for people who came by a command.
void Program::enterWithName(const QString& name)
{
    auto* const screen = m_application.facade.retrieveMediator<ClassLinkViewMediator>(
        QString::fromLatin1(ClassLinkViewMediator::NAME));
    if (!screen)
        return;
    connect(screen, &ClassLinkViewMediator::changed, screen, [this, screen, name] {
        if (!screen->property("nameStep").toBool() || !screen->property("userName").toString().isEmpty())
            return;
        screen->setProperty("userName", name);
        m_platform.scheduler.post([guarded = QPointer(screen)] {
            if (guarded)
                guarded->submit();
        });
    });
}

void Program::enterClass(NavigatorView& view)
{
    const ClassroomWindows windows{.whiteboard = makeWhiteboard,
                                   .chat = people::makeChat,
                                   .raiseHand = people::makeRaiseHand,
                                   .attendees = people::makeAttendeeList,
                                   .media = mediaplayer::makeMediaPlayer,
                                   .poll = people::makePoll};
    m_liveClass = std::make_unique<VirtualClassView>(view.data.toRecord(), m_classServices,
                                                     withLiveWindows(windows, m_platform.media));
    connect(m_liveClass.get(), &VirtualClassView::left, this, &Program::leaveClass);
    view.setComponent(m_liveClass.get());
}

void Program::leaveClass()
{
    navigator()->popView();
    m_liveClass.release()->deleteLater(); // after its screen, and after its own last event
    navigator()->pushView(u"ClassLinkView"_s);
}

void Program::openRecording(NavigatorView& view)
{
    const QString id = view.data.toRecord().text(u"resId"_s);
    m_recording = std::make_unique<recording::RecordingView>(m_entry, id, recording::makeParts);
    connect(m_recording.get(), &recording::RecordingView::left, this, &Program::leaveRecording);
    view.setComponent(m_recording.get());
}

void Program::leaveRecording()
{
    navigator()->popView();
    m_recording.release()->deleteLater(); // after its screen, and after its own last event
    navigator()->pushView(u"ClassLinkView"_s);
}
