#pragma once

#include "live/rndhlist.h"
#include "live/videostack.h"

class GlobalInfo;

// Who can be seen in the video window, and who is big. Only the big one's picture is received; the others are
// heard.
class VideoRoster : public QObject
{
    Q_OBJECT
public:
    struct Person
    {
        QString id, name, userType;
        bool isIPadUserExist = false;
    };
    VideoRoster(GlobalInfo& info, ControlsLayer& controls) : strip(controls), m_info(info) {}

    VideoStack stack;
    RndHList strip;

    VideoReceivingContainer* findVideoByUserId(const QString& id) const { return stack.topmost(id); }
    // `fill` gives the new holder its state and its stream.
    void addNewVideo(const Person& person, const std::function<void(VideoReceivingContainer&)>& fill);
    void removeUserVideo(const QString& id); // also of somebody who isn't here
    void handleReceivingVideos();

    void choose(const QString& id);   // in the restored view
    void maximize(const QString& id); // he fills the classroom
    void restore();
    void showOnTop(const VideoReceivingContainer& holder);
    void presenterFirst(); // once he is there

    bool isMaximized() const { return m_isMaximized; }
    void setMaximized(bool maximized);
    const QString& idOfBigContainerGlobal() const { return m_maximizedId; }
    int numberOfStreams() const { return m_streams; }
    int numAllVideos() const { return m_videos; }
    void countOwnVideo(bool counted);

    std::function<void()> onFirstUser;      // somebody else can be seen now
    std::function<void()> onUserRemoved;    // the own video may have its place
    std::function<void()> onNumberOfVideos; // numAllVideos

signals:
    void changed();

private:
    const QString& bigId() const { return m_isMaximized ? m_maximizedId : m_toUse; }
    void count(int streams, int videos);

    GlobalInfo& m_info;
    QString m_toUse;       // big in the restored view
    QString m_maximizedId; // big in the maximized one
    bool m_isMaximized = false;
    bool m_presenterShown = false;
    bool m_ownCounted = false;
    int m_streams = 0, m_videos = 0;
};
