#pragma once

#include "base/events.h"
#include "session/services.h"

#include <QUrl>

// The windows of a live class as the classroom sees them. Each subsystem brings its own; the classroom frames
// them, places them and connects them to the class. Where one is missing an empty panel stands in.

class ControlsLayer;
class LiteWindowBox;
class SControlsLayer;

// What a window is made with. All of it outlives the window.
struct WindowContext
{
    const SessionServices& services;
    ControlsLayer& controls;
    SControlsLayer& streaming;
    LiteWindowBox* frame; // its title bar, state and place; none for what has no window
};

// A file that the presenter adds from his library.
struct LibraryFile
{
    QString label;
    QString type; // the extension, in lower case
    QString path;
    QString version, width, height; // "-1" when unknown
};

// Whatever takes part in a class. All parts go through its turns together, one after the other; after a lost
// connection they begin anew.
class IClassPart : public EventTarget
{
public:
    virtual void joined() {}     // shared objects can be opened; for attendees not before the class begins
    virtual void classBegan() {} // follows joined(), perhaps at once
    virtual void connectionLost() {}               // and every shared object with it
    virtual void classLeft() { connectionLost(); } // for good
};

class IWindow : public IClassPart
{
public:
    // The QML file of the content, loaded into the frame with the property `window` set to object().
    virtual QUrl view() const = 0;
    virtual QObject* object() = 0;
    // What stands in the title bar instead of the title. It has the property `window` too.
    virtual QUrl titleView() const { return {}; }
    // For who comes late: when the class opened what he finds here, in its time. None: it was just now.
    virtual std::optional<double> openedAt() const { return {}; }
};

// The whiteboard with its tabs, its canvas and its drawing toolbar. What is selected and what lies on the
// clipboard belongs to it and ends with it.
struct BoardTouched // nobody listens yet
{
    static constexpr auto name = "mouseDownEvt";
};
struct BoardRead // what lies on the open tab has come, or some of it anew
{
    static constexpr auto name = "boardRead";
};
struct BoardChanged // by somebody else: the classroom shows it while the chat covers the board
{
    static constexpr auto name = "shapeSynced";
};
class IWhiteboard : public IWindow
{
public:
    virtual void closeTabsListComp() = 0; // the slide list of a presentation
    virtual void removeTabFromFso() = 0;  // the user agreed to delete it for everybody
    virtual void takeFocus() = 0;
    virtual void addContent(const LibraryFile&) {}  // in a tab of its own, for everybody
    virtual void renderImage(const LibraryFile&) {} // on the board itself

    // The list of tabs that hangs from the title bar. The container says when it closes.
    virtual void closeCallOut() = 0;

    virtual QUrl toolbarView() const = 0;              // with the same property `window`
    virtual void setToolbarEnabled(bool on) = 0;       // off while the presenter blocks this user
    virtual QString ShapeToDraw() const { return {}; } // the tool in the hand, for the log
    virtual void closeToolPopUps() = 0;           // width slider and colours, before the toolbar slides away
    virtual void writingControlChanged(bool) = 0; // undo, redo, tabs and cursors follow the right to write
    virtual void setTabListEnabled(bool on) = 0;
};

// Cameras and voices of the others.
struct NumAllVideosChanged
{
    static constexpr auto name = "numAllVideos";
};
struct MinimizeAllFromReceivingLayer // it has switched to its big view
{
    static constexpr auto name = "minimizeAllFromReceivingLayer";
};
struct VideoSizeFSOEvent // the shared record of the big view has changed
{
    static constexpr auto name = "videoSizeFSOEvent";
};
class IVideo : public IWindow
{
public:
    virtual int numAllVideos() const = 0;
    virtual int stripHeight() const { return 0; } // of the names below the video, while there are several
    virtual void setSixteenNine(bool wide) = 0;
};

// Chat with everybody, the group or one person.
struct ChatMessageRecieved
{
    static constexpr auto name = "chatMessageRecieved";
};
class IChat : public IWindow
{
public:
    virtual void blockedByPresenterHandler() = 0;
    virtual void unBlockedByPresenterHandler() = 0; // the input comes back when attendees may chat
};

// The user's own camera and microphone. It has no window.
struct PublishSuccessfully
{
    static constexpr auto name = "publishSuccessfully";
};
struct NoAccessOnVideo // the server would not record the stream
{
    static constexpr auto name = "noAccessOnVideo";
};
struct StopAllStreams
{
    static constexpr auto name = "stopAllStreams";
};
struct CameraInUse
{
    QString name;
    int width = 0, height = 0;
    double fps = 0, bandwidth = 0, quality = 0;
};
struct MicrophoneInUse
{
    QString name, codec;
    double rate = 0, gain = 0, encodeQuality = 0, silenceLevel = 0;
};
class IPublisher : public IClassPart
{
public:
    virtual bool hasDevices() const = 0; // otherwise the switches only say so
    virtual void playPauseAudio() = 0;
    virtual void playPauseVideo() = 0;
    virtual void checkVideoBandwidth() = 0;
    virtual void videoCntrRestoredHandler() = 0;
    virtual void videoSizeFSOEventHandler() = 0;
    virtual void setUpBwValueToFso() = 0;
    virtual std::optional<CameraInUse> camera() const = 0;
    virtual std::optional<MicrophoneInUse> microphone() const = 0;
    virtual void setEncodeQuality(int quality) = 0; // of the microphone
};

// Raised hands, shared by the class. It has no window: the control bar and the attendee list show them.
struct RaiseHandGenerated
{
    static constexpr auto name = "raiseHandGenerated";
    QString attendeeId;
};
struct RaiseHandAcknowledged // or its owner has left
{
    static constexpr auto name = "raiseHandAcknowledged";
    QString attendeeId;
    bool isSeen = true; // by a presenter, who lowered it
};
class IRaiseHand : public IClassPart
{
public:
    virtual void raiseHandToPresenter(const QString& userId, const QString& userName) = 0;
    virtual void acknowledgeByPresenter(const QString& userId, const QString& userName) = 0;
    virtual int raisedHands() const = 0;
};

// Who is in the class.
struct AcknowledgeAttendeeRequest
{
    static constexpr auto name = "acknowledgeAttendeeRequest";
    QString userId, userName;
};
class IAttendeeList : public IWindow
{
public:
    virtual void loadAttendeeList(const Record& clientDetails) = 0;
    virtual void updateMyName(const QString& name) = 0;
    virtual void showRaiseHandView() = 0;
    virtual void setEnableDisableRhBtn(const QString& count) = 0;
};

// Films and sounds that the presenter plays to everybody. The classroom says where the player stands and what
// lies above it; it follows these events.
struct MediaPlayerReady // there is something to play: the control bar offers the player from now on
{
    static constexpr auto name = "mediaRefreshed";
};
struct CloseMediaPlayer
{
    static constexpr auto name = "closeMediaPlayer";
};
struct MaxmizeMediaPlayer
{
    static constexpr auto name = "maxmizeMediaPlayer";
};
struct ChangePlayerIndexToTop // opened, or taken back
{
    static constexpr auto name = "changePlayerIndexToTop";
};
struct ChangePlayerIndexToBottom // put away
{
    static constexpr auto name = "changePlayerIndexToBottom";
};
class IMedia : public IWindow
{
public:
    virtual bool isOpen() const = 0;
    virtual bool isMPrunning() const { return isOpen(); }         // a film has been started
    virtual void showMediaPlayer() = 0;                           // shows it, or puts it away
    virtual void addFileFromContentLibrary(const LibraryFile&) {} // opens the player when needed
};

// The presenter's screen. The window opens and closes its frame itself, small and in the middle at first,
// maximized once there is a picture.
struct AdobeScreenSharing // a share has begun or ended
{
    static constexpr auto name = "adobeScreenSharing";
};
class IScreenShare : public IWindow
{
public:
    virtual bool isOn() const = 0;
    virtual bool isUnsupported() const { return false; } // somebody shares, and this client can't show it
};

// Questions to the class and their answers. The classroom shows the window while a poll is open.
struct PollClosed // by the user, or a while after his answer
{
    static constexpr auto name = "pollClosed";
};
struct RemovePollResultFromAtt // the presenter no longer shares the results
{
    static constexpr auto name = "removePollResultFromAtt";
};
struct ClosePollResultForAttendee // the user doesn't want to see them any more
{
    static constexpr auto name = "closePollResultForAttendee";
};
class IPoll : public IWindow
{
public:
    void connectionLost() override { close(); }

    virtual void openPollHandler(const Record&) {} // asks the question of the published poll
    virtual void readValuesFromFSO() {}            // shows what the class has answered
    virtual void close() = 0;                      // forgets it all; says nothing about it
    virtual bool isOpen() const = 0;
};

// Who makes which window. An empty entry gives the empty panel.
template <class Window>
using WindowMaker = std::function<std::unique_ptr<Window>(const WindowContext&)>;
struct ClassroomWindows
{
    WindowMaker<IWhiteboard> whiteboard;
    WindowMaker<IVideo> video;
    WindowMaker<IChat> chat;
    WindowMaker<IPublisher> publisher;
    WindowMaker<IRaiseHand> raiseHand;
    WindowMaker<IAttendeeList> attendees;
    WindowMaker<IMedia> media;
    WindowMaker<IScreenShare> screenShare;
    WindowMaker<IPoll> poll;
};
