#pragma once

#include "live/owninset.h"
#include "live/rndhlist.h"
#include "live/videostack.h"

class GlobalInfo;

// Who can be seen in the video window, and who is big; what its view shows. Only the big one's picture is
// received, the others are heard.
class VideoRoster : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the video window makes it")
    Q_PROPERTY(VideoReceivingContainer* big READ big NOTIFY changed)
    Q_PROPERTY(VideoReceivingContainer* own READ own CONSTANT)
    Q_PROPERTY(RndHList* strip READ stripPointer CONSTANT)
    Q_PROPERTY(OwnInset* inset READ insetPointer CONSTANT)
    Q_PROPERTY(bool isInsetShown READ isInsetShown NOTIFY changed)
    Q_PROPERTY(bool isMaximized READ isMaximized NOTIFY changed)
    Q_PROPERTY(bool isAlertShown READ isAlertShown NOTIFY changed)
public:
    struct Person
    {
        QString id, name, userType;
        bool isIPadUserExist = false;
    };
    explicit VideoRoster(GlobalInfo& info);

    VideoStack stack;
    RndHList strip;
    OwnInset inset;

    VideoReceivingContainer* big() const { return &stack.top(); }
    VideoReceivingContainer* own() { return &stack.own(); }
    bool isInsetShown();
    void setSixteenNine(bool wide);
    // How large a picture stands in an area, with the shape that the class has for its videos.
    Q_INVOKABLE QSizeF fitted(qreal width, qreal height) const;
    Q_INVOKABLE void playPause(); // stops or starts receiving the big video

    // A video has stopped because the line is slow.
    Q_INVOKABLE void closeCPUsrInfoAlrt() { setAlertShown(false); }
    void setAlertShown(bool shown);
    bool isAlertShown() const { return m_isAlertShown; }

    VideoReceivingContainer* findVideoByUserId(const QString& id) const { return stack.topmost(id); }
    // `fill` gives the new holder its state and its stream.
    void addNewVideo(const Person& person, const std::function<void(VideoReceivingContainer&)>& fill);
    void removeUserVideo(const QString& id); // also of somebody who isn't here
    void keepOnly(const std::function<bool(const QString& id)>& isHere);
    void handleReceivingVideos();
    void makeRoom(bool needed); // on the line: the big video stands still, unless it fills the classroom

    void choose(const QString& id);   // in the restored view
    void maximize(const QString& id); // he fills the classroom
    void restore();
    void showOnTop(const VideoReceivingContainer& holder);
    void hideOwn();
    bool canShow(const QString& id) const; // he has a video, or may have one

    bool isMaximized() const { return m_isMaximized; }
    void setMaximized(bool maximized);
    const QString& idOfBigContainerGlobal() const { return m_maximizedId; }
    int numAllVideos() const { return stack.users() + m_ownCounted; }
    void countOwnVideo(bool counted);

    std::function<void()> onUserRemoved;    // the own video may have its place
    std::function<void()> onNumberOfVideos; // numAllVideos
    std::function<void(VideoReceivingContainer&, bool paused)> onPlayPause;

signals:
    void changed();

private:
    const QString& bigId() const { return m_isMaximized ? m_maximizedId : m_toUse; }
    void numberChanged();
    RndHList* stripPointer() { return &strip; }
    OwnInset* insetPointer() { return &inset; }

    GlobalInfo& m_info;
    QString m_toUse;       // big in the restored view
    QString m_maximizedId; // big in the maximized one
    bool m_isMaximized = false;
    bool m_isChosen = false; // by this user; otherwise it is the presenter, once he is there
    bool m_ownCounted = false;
    bool m_isSixteenNine = true;
    bool m_isAlertShown = false;
    bool m_makesRoom = false;
};
