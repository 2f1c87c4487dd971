#include "classroom/emptywindows.h"

#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace {

template <class Interface>
class Empty : public Interface
{
public:
    Empty(const WindowContext& context, const QString& icon, const QString& textKey)
    {
        m_panel.icon = icon;
        m_panel.text = context.services.texts.text(textKey);
    }
    QUrl view() const override { return QUrl(u"qrc:/Classroom/LiveClass/EmptyPanelView.qml"_s); }
    QObject* object() override { return &m_panel; }

private:
    EmptyPanel m_panel;
};

class EmptyWhiteboard final : public Empty<IWhiteboard>
{
public:
    using Empty::Empty;
    void closeTabsListComp() override {}
    void removeTabFromFso() override {}
    void takeFocus() override {}
    void closeCallOut() override {}
    QUrl toolbarView() const override { return {}; }
    void setToolbarEnabled(bool) override {}
    void closeToolPopUps() override {}
    void writingControlChanged(bool) override {}
    void setTabListEnabled(bool) override {}
};

class EmptyVideo final : public Empty<IVideo>
{
public:
    using Empty::Empty;
    int numAllVideos() const override { return 0; }
    void setSixteenNine(bool) override {}
};

class EmptyChat final : public Empty<IChat>
{
public:
    using Empty::Empty;
    void blockedByPresenterHandler() override {}
    void unBlockedByPresenterHandler() override {}
};

class EmptyPublisher final : public IPublisher
{
public:
    bool hasDevices() const override { return false; }
    void playPauseAudio() override {}
    void playPauseVideo() override {}
    void checkVideoBandwidth() override {}
    void videoCntrRestoredHandler() override {}
    void videoSizeFSOEventHandler() override {}
    void setUpBwValueToFso() override {}
    std::optional<CameraInUse> camera() const override { return {}; }
    std::optional<MicrophoneInUse> microphone() const override { return {}; }
    void setEncodeQuality(int) override {}
};

class EmptyRaiseHand final : public IRaiseHand
{
public:
    void raiseHandToPresenter(const QString&, const QString&) override {}
    void acknowledgeByPresenter(const QString&, const QString&) override {}
    int raisedHands() const override { return 0; }
};

class EmptyAttendeeList final : public Empty<IAttendeeList>
{
public:
    using Empty::Empty;
    void loadAttendeeList(const Record&) override {}
    void updateMyName(const QString&) override {}
    void showRaiseHandView() override {}
    void setEnableDisableRhBtn(const QString&) override {}
};

class EmptyMedia final : public Empty<IMedia>
{
public:
    using Empty::Empty;
    bool isOpen() const override { return false; }
    void showMediaPlayer() override {}
};

class EmptyScreenShare final : public Empty<IScreenShare>
{
public:
    using Empty::Empty;
    bool isOn() const override { return false; }
};

class EmptyPoll final : public Empty<IPoll>
{
public:
    using Empty::Empty;
    void close() override {}
    bool isOpen() const override { return false; }
};

template <class Window, class Interface>
void fill(WindowMaker<Interface>& maker, const char* icon, const char* text)
{
    if (!maker)
        maker = [icon, text](const WindowContext& context) {
            return std::make_unique<Window>(context, QString::fromLatin1(icon), QString::fromLatin1(text));
        };
}

} // namespace

ClassroomWindows withEmptyWindows(ClassroomWindows windows)
{
    fill<EmptyWhiteboard>(windows.whiteboard, "gesture", "emptyWhiteboard");
    fill<EmptyVideo>(windows.video, "videocam_off", "emptyVideo");
    fill<EmptyChat>(windows.chat, "chat_bubble_outline", "emptyChat");
    fill<EmptyAttendeeList>(windows.attendees, "group", "LMTTAttList");
    fill<EmptyMedia>(windows.media, "movie", "emptyMedia");
    fill<EmptyScreenShare>(windows.screenShare, "screen_share", "emptyScreenShare");
    fill<EmptyPoll>(windows.poll, "poll", "emptyPoll");
    if (!windows.publisher)
        windows.publisher = [](const WindowContext&) { return std::make_unique<EmptyPublisher>(); };
    if (!windows.raiseHand)
        windows.raiseHand = [](const WindowContext&) { return std::make_unique<EmptyRaiseHand>(); };
    return windows;
}
