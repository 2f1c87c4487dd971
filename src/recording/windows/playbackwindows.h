#pragma once

#include "frame/windowbox.h"
#include "recording/playback/track.h"
#include "recording/windows/componentcoordinator.h"

#include <array>

class Texts;

namespace recording {

// The windows of a past class. They stand in a panel beside the board or float above it, and those that are
// minimized form a row of small bars below. Places are those of the room above the control bar.
class PlaybackWindows final : public QObject, public Track
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording brings it")
    Q_PROPERTY(WindowBox* chat READ chat CONSTANT)
    Q_PROPERTY(WindowBox* video READ video CONSTANT)
    Q_PROPERTY(WindowBox* movie READ movie CONSTANT)
    Q_PROPERTY(WindowBox* mediaPlayer READ mediaPlayer CONSTANT)
    Q_PROPERTY(double panelWidth READ panelWidth NOTIFY laidOut) // what the board has to leave free
    Q_PROPERTY(QSizeF room READ room WRITE setRoom NOTIFY laidOut)
    Q_PROPERTY(double videoButton MEMBER m_videoButton NOTIFY laidOut) // how far from the left it is
    Q_PROPERTY(bool btnChat READ isChatOff NOTIFY laidOut) // selected: what it stands for is hidden
    Q_PROPERTY(bool btnVideo READ isVideoOff NOTIFY laidOut)
public:
    static constexpr double rightPanelwidth = 280, videoHeight = 190;
    static constexpr double barHeight = 44; // of titles, and of minimized windows: for a finger

    enum Kind { Media, Movie, Video, Chat };
    PlaybackWindows(Scheduler& scheduler, const Texts& texts, bool hasVideo);

    Q_INVOKABLE void btnchat_clickHandler();
    Q_INVOKABLE void btnVideo_clickHandler();

    // What the records say of films and of the shared media player.
    void showMovie(bool shown, const QRectF& place);
    void showMediaPlayer(bool shown, LiteWindowBox::State state);

    // A replay begins with the windows in their first places.
    void open(const Tab&) override;
    void apply(const EventRecord&) override {}
    void show(Time) override {}
    void end() override { m_isOver = true; }
    QString describe() const override { return {}; } // the user arranges them, not the recording

    WindowBox* chat() { return &box(Chat); }
    WindowBox* video() { return &box(Video); }
    WindowBox* movie() { return &box(Movie); }
    WindowBox* mediaPlayer() { return &box(Media); }
    double panelWidth() const;
    const QSizeF& room() const { return m_room; }
    void setRoom(const QSizeF& room);
    bool isChatOff() const { return m_isChatOff; }
    bool isVideoOff() const { return m_isVideoOff; }

signals:
    void laidOut();
    void replayed(); // all of them are about to go back

private:
    struct Window
    {
        QString name;
        std::unique_ptr<WindowBox> box;
        QRectF place;    // of a film, on the class's board
        QRectF standing; // here, as long as this user has not moved it
    };
    WindowBox& box(Kind kind) { return *m_windows[kind].box; }
    void make(Kind kind, const QString& name, const QString& title, Scheduler& scheduler);
    void windowBox_popInHandler(Window& window);
    void windowBox_popOutHandler(Window& window);
    void windowBox_preMinimizeHandler(Window& window);
    void windowBox_minimizeHandler(Window& window);
    void windowBox_restoreHandler(Window& window);
    void windowBox_maximizeHandler(Window& window);
    void windowBox_dragStartHandler(Window& window);
    void addToPopIn(Window& window);
    bool popOutComponent(Window& window); // false: it was not docked
    void moveEffectEndHandler();
    void toggleDocked(WindowBox& box);
    void hide(WindowBox& box);
    void follow(Window& window, LiteWindowBox::State state);
    void layOut();
    void stand(Window& window, const QRectF& place);
    void standsAsInClass(Window& window); // once it is restored
    void keepOnBoard();
    void leaveRow(const Window& window); // the bars behind it close up
    void leaveRoomForBars();
    void toTop(WindowBox& box) { box.setOrder(++m_highest); }

    const bool m_hasVideo;
    std::array<Window, 4> m_windows;  // by kind
    std::vector<WindowBox*> m_docked; // from top to bottom
    ComponentCoordinator m_coordinator;
    QSizeF m_room;
    QSizeF m_board; // what the panel leaves of it
    double m_videoButton = 0;
    int m_highest = 0;
    LiteWindowBox::State m_mediaState = LiteWindowBox::Normal;
    bool m_isChatOff = false, m_isVideoOff = false;
    bool isVideoButtonSelected = false; // the floating video window has gone into its button
    bool m_isOver = false;
    Lifetime m_life;
};

} // namespace recording
