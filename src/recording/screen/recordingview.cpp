#include "recording/screen/recordingview.h"

using namespace Qt::StringLiterals;

namespace recording {

RecordingView::RecordingView(const EntryHost& host, const QString& id, PartsMaker makeParts, QObject* parent)
    : QObject(parent), m_host(host), m_id(id), m_makeParts(std::move(makeParts)),
      m_strip(host.platform.scheduler, host.device.GetDPIType())
{
    m_host.application.dispatcher.on<ExitRecordingAnswer>(m_life, [this] { leave(); });
    connect(&m_host.platform.system, &System::linkReceived, this, &RecordingView::invoked);
    listen();
    getRecordingBucket();
}

RecordingView::~RecordingView() = default;

void RecordingView::listen()
{
    m_notice.hide();
    m_silence = m_host.platform.scheduler.after(longestSilence, [this] { tellLost(); });
}

void RecordingView::tellLost()
{
    m_notice.show(m_host.textOf(u"connectionLost"_s), m_host.textOf(u"connecting"_s));
}

void RecordingView::stopListening()
{
    m_notice.hide();
    m_silence.cancel();
}

void RecordingView::getRecordingBucket()
{
    ++m_requests;
    m_location.post(u"recordingbucket"_s, {{u"sc"_s, m_id}},
                    [this](const XmlNode& reply) { hearLocation(reply); });
    emit changed();
}

void RecordingView::hearLocation(const XmlNode& reply)
{
    if (reply)
        listen();
    else
        tellLost();
    const XmlNode bucket = reply ? reply::method(reply, "recordingbucket") : XmlNode();
    if (!bucket || reply::status(reply) != reply::Status::Ok)
        return retry();
    const QString file = bucket.text().trimmed();
    const qsizetype end = file.lastIndexOf(u'/');
    if (end <= 0)
        return giveUp("DVCouldNotPlayRec", 7750ms);
    play(file.left(end));
    ServiceUtility(m_host.platform.http, m_host.paths, m_host.platform.scheduler)
        .initiateDetached(u"registerview"_s, {{u"sc"_s, m_id}, {u"ud"_s, u"0"_s}});
}

void RecordingView::retry()
{
    if (m_requests == locationTries)
        return giveUp("DVSomeErr", 7750ms);
    m_again = m_host.platform.scheduler.after(locationPause, [this] { getRecordingBucket(); });
}

void RecordingView::play(const QString& location)
{
    m_recording = std::make_unique<Recording>(m_host.platform, std::move(m_makeParts));
    const auto cannotPlay = [this] { giveUp("DVCouldNotPlayRec", 7s); };
    m_recording->loader().on<MainFileMissing>(m_life, cannotPlay);
    m_recording->loader().on<OtherFileMissing>(m_life, cannotPlay);
    m_recording->loader().on<MoreLoaded>(m_life, [this] { listen(); });
    connect(m_recording.get(), &Recording::loaded, this, [this] { stopListening(); });
    connect(m_recording.get(), &Recording::told, this,
            [this](const QString& text) { m_strip.showTextualMsg(text, true, 7s); });
    m_recording->LoadResourses(location, m_id);
    emit changed();
}

void RecordingView::giveUp(const char* message, Scheduler::Duration shownFor)
{
    stopListening();
    m_strip.showTextualMsg(m_host.textOf(QString::fromLatin1(message)), true, shownFor);
    m_invocations = 0;
    m_exit = m_host.platform.scheduler.after(exitDelay, [this] { leave(); });
    emit changed();
}

void RecordingView::exitPressed()
{
    if (m_left)
        return;
    m_strip.hideInformativeMsg();
    m_host.state().SetIsAlertOpen(true);
    m_host.alert.CurrView = u"rv"_s;
    m_host.alert.show(m_host.textOf(u"DVExitRec"_s), {}, u"vcExitRecording"_s, this);
}

bool RecordingView::backPressed()
{
    if (m_host.device.GetOSType() != u"android")
        return false;
    if (!m_host.state().GetIsAlertOpen())
        exitPressed();
    return true;
}

// The system may have taken the sound meanwhile. A pause and a new start get it back; the first time is the
// start that led here.
void RecordingView::invoked()
{
    if (!m_recording || m_invocations++ == 0 || !m_recording->isPlaying())
        return;
    m_recording->playPauseClickHandler();
    m_resume = m_host.platform.scheduler.nextFrame([this] {
        if (!m_recording->isPlaying())
            m_recording->playPauseClickHandler();
    });
}

void RecordingView::leave()
{
    if (std::exchange(m_left, true))
        return;
    if (m_recording)
        m_recording->closeRecording();
    m_location.cancel();
    m_again.cancel();
    stopListening();
    m_exit.cancel();
    m_resume.cancel();
    m_host.alert.CurrView.clear();
    emit left();
}

} // namespace recording
