#pragma once

#include "classroom/windows.h"

// Windows that write down what the classroom asks of them, and that a test can make speak.
class FakeWindows
{
public:
    QStringList done; // "chat.joined" …
    QString take() { return std::exchange(done, {}).join(u' '); }

    struct Window
    {
        FakeWindows& all;
        const char* name;
        void did(const char* what) const { all.done.append(QStringLiteral("%1.%2").arg(name, what)); }
    };
    template <class Interface>
    class Framed : public Interface
    {
    public:
        Framed(FakeWindows& all, const char* name) : log{all, name} {}
        QUrl view() const override { return {}; }
        QObject* object() override { return nullptr; }
        std::optional<double> openedAt() const override { return opened; }
        Window log;
        std::optional<double> opened;
    };

    class Whiteboard final : public Framed<IWhiteboard>
    {
    public:
        using Framed::Framed;
        void joined() override { log.did("joined"); }
        void connectionLost() override { log.did("connectionLost"); }
        void closeTabsListComp() override {}
        void removeTabFromFso() override { log.did("removeTabFromFso"); }
        void takeFocus() override {}
        void closeCallOut() override {}
        QUrl toolbarView() const override { return {}; }
        void setToolbarEnabled(bool on) override { toolbarEnabled = on; }
        void closeToolPopUps() override {}
        void writingControlChanged(bool mayWrite) override { writing = mayWrite; }
        void setTabListEnabled(bool on) override { tabsEnabled = on; }
        bool toolbarEnabled = true, writing = false, tabsEnabled = false;
    };
    class Video final : public Framed<IVideo>
    {
    public:
        using Framed::Framed;
        void classBegan() override { log.did("classBegan"); }
        int numAllVideos() const override { return count; }
        void setSixteenNine(bool) override {}
        void show(int videos)
        {
            count = videos;
            raise<NumAllVideosChanged>();
        }
        int count = 0;
    };
    class Chat final : public Framed<IChat>
    {
    public:
        using Framed::Framed;
        void joined() override { log.did("joined"); }
        void connectionLost() override { log.did("connectionLost"); }
        void blockedByPresenterHandler() override { blocked = true; }
        void unBlockedByPresenterHandler() override { blocked = false; }
        bool blocked = false;
    };
    class Publisher final : public IPublisher
    {
    public:
        explicit Publisher(FakeWindows& all) : log{all, "publisher"} {}
        bool hasDevices() const override { return devices; }
        void playPauseAudio() override { log.did("playPauseAudio"); }
        void playPauseVideo() override { log.did("playPauseVideo"); }
        void connectionLost() override { log.did("connectionLost"); }
        void checkVideoBandwidth() override {}
        void videoCntrRestoredHandler() override {}
        void videoSizeFSOEventHandler() override {}
        void setUpBwValueToFso() override {}
        std::optional<CameraInUse> camera() const override { return {}; }
        std::optional<MicrophoneInUse> microphone() const override { return {}; }
        void setEncodeQuality(int) override {}
        Window log;
        bool devices = true;
    };
    class RaisedHands final : public IRaiseHand
    {
    public:
        explicit RaisedHands(FakeWindows& all) : log{all, "hands"} {}
        void classBegan() override { log.did("classBegan"); }
        void raiseHandToPresenter(const QString& id, const QString&) override
        {
            log.all.done.append(QStringLiteral("hands.raise(%1)").arg(id));
        }
        void acknowledgeByPresenter(const QString&, const QString&) override {}
        int raisedHands() const override { return count; }
        Window log;
        int count = 0;
    };
    class ScreenShare final : public Framed<IScreenShare>
    {
    public:
        using Framed::Framed;
        void classBegan() override { log.did("classBegan"); }
        bool isOn() const override { return on; }
        bool isUnsupported() const override { return unsupported; }
        void refuse(bool shared) // a screen that can't be shown
        {
            unsupported = shared;
            raise<AdobeScreenSharing>();
        }
        void turn(bool shared)
        {
            on = shared;
            raise<AdobeScreenSharing>();
        }
        bool on = false, unsupported = false;
    };
    class Poll final : public Framed<IPoll>
    {
    public:
        using Framed::Framed;
        void openPollHandler(const Record&) override { log.did("question"); }
        void readValuesFromFSO() override { log.did("results"); }
        void close() override {}
        bool isOpen() const override { return false; }
    };
    class Media final : public Framed<IMedia>
    {
    public:
        using Framed::Framed;
        void joined() override { log.did("joined"); }
        bool isOpen() const override { return open; }
        void showMediaPlayer() override { ++timesToggled; }
        bool open = false;
        int timesToggled = 0;
    };

    // The windows of the class that was entered last.
    Whiteboard* whiteboard = nullptr;
    Video* video = nullptr;
    Chat* chat = nullptr;
    Publisher* publisher = nullptr;
    RaisedHands* hands = nullptr;
    ScreenShare* screenShare = nullptr;
    Media* player = nullptr;
    Poll* poll = nullptr;

    ClassroomWindows makers()
    {
        ClassroomWindows windows;
        windows.whiteboard = [this](const auto&) { return keep(whiteboard, *this, "board"); };
        windows.video = [this](const auto&) { return keep(video, *this, "video"); };
        windows.chat = [this](const auto&) { return keep(chat, *this, "chat"); };
        windows.publisher = [this](const auto&) { return keep(publisher, *this); };
        windows.raiseHand = [this](const auto&) { return keep(hands, *this); };
        windows.screenShare = [this](const auto&) { return keep(screenShare, *this, "share"); };
        windows.poll = [this](const auto&) { return keep(poll, *this, "poll"); };
        windows.media = [this](const auto&) { return keep(player, *this, "media"); };
        return windows;
    }

private:
    template <class Fake, class... Arguments>
    static std::unique_ptr<Fake> keep(Fake*& pointer, Arguments&&... arguments)
    {
        auto made = std::make_unique<Fake>(std::forward<Arguments>(arguments)...);
        pointer = made.get();
        return made;
    }
};
