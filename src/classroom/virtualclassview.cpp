/*
 * Leads a user into a live class and out again. Once the screen is ready, two documents are
 * requested; the configuration leads to showVC, which builds the ClassSession and opens its
 * container, and signals from there drive the state that QML shows. Leaving and destruction share
 * closeClassroom and forgetSession, and m_left keeps that from happening twice. Until the class
 * exists, m_next holds the pending step, so cancelling it halts the way in.
 */
#include "classroom/virtualclassview.h"

#include "base/singleinstance.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/userexpdata.h"
#include "shell/application.h"
#include "shell/checkdeviceconfig.h"
#include "shell/getpublicip.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/notices/notificatormanager.h"
#include "shell/pathutilty.h"
#include "shell/resourceutils.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

// Only handlers are set up here; nothing is requested before opened(). The loading time counts
// from this point, so it includes the wait for opened().
VirtualClassView::VirtualClassView(const Record& session, const LiveClassServices& program,
                                   const ClassroomWindows& windows, QObject* parent)
    : QObject(parent), m_record(session), m_program(program), m_windows(windows),
      m_timeStartLoading(program.platform.scheduler.now()),
      m_configLoader(program.platform.scheduler, program.platform.http, program.paths.strVCConfigXmlUrl()),
      m_cameraLoader(program.platform.scheduler, program.platform.http, program.paths.strCamSettingsXmlUrl()),
      m_loadingBar(program.platform.scheduler, [this] { emit loadedChanged(); })
{
    info().SetDataObj(session);
    listenToAnswers();
    m_configLoader.onRequest = [this] { m_loadingBar.grow(); };
    m_configLoader.onLoaded = [this](const XmlNode& document) {
        const auto configuration = ClassroomConfiguration::read(document, info());
        info().configure(configuration.state);
        // The configuration is captured by value because the local one is gone when the 700 ms are
        // over. Its state is already in GlobalInfo by then. Leaving in the meantime cancels the
        // step, and no class is built.
        m_next = m_program.platform.scheduler.after(700ms, [this, configuration] { showVC(configuration); });
    };
    m_configLoader.onGivenUp = [this] { configurationMissing(); };
    // Nothing waits for the camera settings: they are added to GlobalInfo whenever they come, even
    // after showVC.
    m_cameraLoader.onLoaded = [this](const XmlNode& document) {
        info().configure(readCameraSettings(document));
    };
    m_cameraLoader.onGivenUp = [] {}; // the publisher does without
}

// Without an earlier exit the session is freed right here, as the returned pointer is dropped, and
// left() is not emitted.
VirtualClassView::~VirtualClassView()
{
    if (m_left)
        return;
    closeClassroom();
    forgetSession();
}

void VirtualClassView::opened()
{
    if (std::exchange(m_opened, true))
        return;
    m_next = m_program.platform.scheduler.nextFrame([this] { loadConfigFile(); });
    // This only raises a flag for the screen; loading goes on. The timer is cancelled when the
    // class is shown or closed.
    m_lateness = m_program.platform.scheduler.after(15s, [this] {
        m_slow = true;
        emit loadedChanged();
    });
}

void VirtualClassView::loadConfigFile()
{
    setState(Loading);
    m_cameraLoader.load();
    m_next = m_program.platform.scheduler.nextFrame([this] { m_configLoader.load(); });
}

void VirtualClassView::configurationMissing()
{
    m_loadingBar.stop();
    setState(GivenUp);
    m_program.alert.show(m_program.texts.text(u"classNotLoaded"_s), {}, u"vcExitSession"_s, this);
}

// The order matters: the language is loaded before the session is built, and listeners are
// attached before the container opens, so that no early refusal or loaded signal is missed.
void VirtualClassView::showVC(const ClassroomConfiguration& configuration)
{
    m_program.languages.loadLanguage(u"1"_s, info());
    const auto& program = m_program;
    m_class = std::make_shared<ClassSession>(
        SessionServices{program.platform, info(), program.user, program.logger, program.paths, program.texts,
                        program.application.dispatcher, program.alert, program.notices, program.time,
                        program.figures},
        program.application, m_windows, m_record, configuration.ticksToFailover);
    listenToClass();
    // QML may have reported its size before there was a class to pass it to.
    m_class->resize(m_size);
    emit classroomChanged();

    // The text "undefined" counts as missing, just like an empty one. With an empty GetStrmIP()
    // and a secondStreamingServer of "undefined", the inner call gives the record's ip, and the
    // outer call passes that on.
    const auto given = [](const QString& address, const QString& otherwise) {
        return address.isEmpty() || address == "undefined"_L1 ? otherwise : address;
    };
    m_class->container.open(
        m_record,
        // Where no server for streams is named, the class has one for everything.
        {given(program.addresses.GetStrmIP(),
               given(configuration.secondStreamingServer, m_record.text(u"ip"))),
         given(program.addresses.GetDomainIP(),
               program.platform.settings.text(u"streamingDomain"_s, u"virtual.classroom.example"_s)),
         configuration.routeByDomain});
}

void VirtualClassView::listenToClass()
{
    connect(m_class.get(), &ClassSession::loaded, this, &VirtualClassView::classLoaded);
    connect(m_class.get(), &ClassSession::shown, this, [this](bool isWaiting) {
        m_lateness.cancel();
        setState(isWaiting ? Waiting : Running);
    });
    m_class->container.connections.on<FMSConnReject>(this, [this] { refused(); });
    m_class->container.connections.on<FmsConnChatBtn>(this, [this] { m_program.alert.update(); });
    // A waiting user goes from Waiting to Loading here, and to Running once shown(false) arrives.
    // In other states only the alert is updated.
    info().on<SessionStarts>(this, [this] {
        m_program.alert.update();
        if (m_state == Waiting) // without a connection it comes in later
            setState(Loading);
    });
    // This event is sent by the controls of the very session that exitClassHandler takes down,
    // which is why freeing it is put off there.
    m_class->controls.on<session::SessionEndedFMS>(this, [this] { exitClassHandler(); });
}

void VirtualClassView::classLoaded()
{
    m_loadingBar.fill();
    // The exchange empties the start time, so a later loaded signal fills the bar again but leaves
    // the first figure alone.
    if (const auto since = std::exchange(m_timeStartLoading, {}))
        m_program.figures.initLoadingTime = double((m_program.platform.scheduler.now() - *since).count());
}

// The dispatcher outlives this object, so closeClassroom has to take these handlers off again.
void VirtualClassView::listenToAnswers()
{
    EventTarget& answers = m_program.application.dispatcher;
    answers.on<EndSessionAnswer>(this, [this] { endClassHandler(); });
    answers.on<ExitSessionAnswer>(this, [this] { exitClassHandler(); });
}

void VirtualClassView::refused()
{
    m_loadingBar.stop();
    setState(Refused);
}

// Only asks. A presenter is asked about ending the class, others about leaving it, and the answers
// come back through the handlers in listenToAnswers. It also works while loading, when there is no
// class yet.
void VirtualClassView::btnEndSession_clickHandler()
{
    if (m_left)
        return;
    if (m_class)
        m_class->bar.removeMsgStrip();
    m_program.alert.isExitBttnClicked = true;
    if (isPresenter())
        m_program.alert.show(m_program.texts.text(u"DVAskMe"_s) + u' ', {}, u"vcEndSession"_s, this);
    else
        m_program.alert.show(m_program.texts.text(u"DVExitCls"_s), {}, u"vcExitSession"_s, this);
    // backPressed reads this flag, so a second press doesn't put another question over the first.
    info().SetIsAlertOpen(true);
}

bool VirtualClassView::backPressed()
{
    if (m_left || m_program.device.GetOSType() != "android"_L1)
        return false;
    const bool isOn = info().IsSessionOn;
    // Before the session starts, an attendee leaves without being asked. Otherwise an open alert
    // swallows the key; during a session leaveMaximizedWindow gets the next chance, and the
    // question comes only if that returns false. A presenter before the start goes straight to the
    // question.
    if (!isOn && !isPresenter())
        exitClassHandler();
    else if (!info().GetIsAlertOpen() && !(isOn && m_class && m_class->bar.leaveMaximizedWindow()))
        btnEndSession_clickHandler();
    return true;
}

void VirtualClassView::endClassHandler()
{
    if (m_left || !m_class)
        return;
    // Everything that needs the session comes before exitClassHandler, which leaves m_class empty.
    m_class->controls.SessionEndUFC();
    ServiceUtility(m_program.platform.http, m_program.paths, m_program.platform.scheduler)
        .initiateDetached(u"endsession"_s, {{u"sc"_s, m_record.text(u"sessionId")}, {u"isp"_s, u"1"_s}});
    m_class->controls.log(8001, {QString::number(info().UserID)});
    exitClassHandler();
}

// The capture runs closeClassroom at once; only the release of the session waits for the posted
// task. left() comes last, when nothing here is needed any more.
void VirtualClassView::exitClassHandler()
{
    if (m_left)
        return;
    // The event that leads here often comes from the very objects that go now, so they outlast it.
    m_program.platform.scheduler.post([old = closeClassroom()] {});
    forgetSession();
    emit left();
}

std::shared_ptr<ClassSession> VirtualClassView::closeClassroom()
{
    // Set first, so that handlers called during the steps below return at once.
    m_left = true;
    m_program.application.dispatcher.off(this);
    for (Timer* timer : {&m_next, &m_lateness})
        timer->cancel();
    m_loadingBar.stop();

    // Moved out before classroomChanged, so QML reads null from every accessor while the old
    // objects still exist. Taking the handlers off before leave() keeps events of the departure
    // from coming back here.
    auto old = std::move(m_class);
    if (old) {
        old->controls.off(this);
        old->leave();
        emit classroomChanged();
        old->controls.removeCLEventListenersSO();
    }
    return old;
}

void VirtualClassView::forgetSession()
{
    m_program.notices.hide();
    // This has to come before the single instances are destroyed, since info() gets its object
    // through getInstance().
    info().removeGlInfoObjects();
    SingleInstances::destroy();
}

VirtualClassContainer* VirtualClassView::container() const { return m_class ? &m_class->container : nullptr; }
ControlBar* VirtualClassView::bar() const { return m_class ? &m_class->bar : nullptr; }
InClassNotices* VirtualClassView::notices() const { return m_class ? &m_class->notices : nullptr; }
ConnectionQuality* VirtualClassView::quality() const { return m_class ? &m_class->quality : nullptr; }
SettingsPopUpMediator* VirtualClassView::extendTime() const
{
    return m_class ? &m_class->extendTime : nullptr;
}
ClassLibrary* VirtualClassView::library() const { return m_class ? &m_class->library : nullptr; }
TimerContainer* VirtualClassView::clock() const { return m_class ? &m_class->clock : nullptr; }
AttendeeControlAcceptor* VirtualClassView::acceptor() const
{
    return m_class ? &m_class->controls.acceptor() : nullptr;
}

GlobalInfo& VirtualClassView::info() const { return GlobalInfo::getInstance(); }
// Once the class is left the answer is false, without asking GlobalInfo, whose objects
// forgetSession removes.
bool VirtualClassView::isPresenter() const { return !m_left && info().isPresenter(); }

// The presenter property shares this signal, so QML reads it again only when the state really
// changes.
void VirtualClassView::setState(State state)
{
    if (m_state == state)
        return;
    m_state = state;
    emit stateChanged();
}

void VirtualClassView::resize(qreal width, qreal height)
{
    m_size = {width, height};
    if (m_class)
        m_class->resize(m_size);
}
