/*
 * Runs the chat, video, movie and media player windows of a recording. m_docked holds those in the
 * right panel from top to bottom, with the chat last; the others float above the board or stand
 * minimized in the row that m_coordinator keeps. Events of a box arrive at the windowBox_
 * handlers, which keep dock and row up to date. A window with a wanted place also has a standing
 * one, fitted to m_board, and follows the board while its restoreCoordinates still equal that.
 * setRoom() brings the size from which the rest is reckoned.
 */
#include "recording/windows/playbackwindows.h"

#include "frame/windowboxevent.h"
#include "recording/playback/fitting.h"
#include "shell/texts.h"

using namespace WindowBoxEvent;
using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr QRectF mediaPlace(100, 50, 640, 480);
constexpr double bottomBar = 44;

} // namespace

PlaybackWindows::PlaybackWindows(Scheduler& scheduler, const Texts& texts, bool hasVideo)
    : m_hasVideo(hasVideo)
{
    make(Chat, u"chat"_s, texts.text(u"chatTitle"_s), scheduler);
    make(Video, u"avmod"_s, texts.text(u"recVideo"_s), scheduler);
    make(Movie, u"movie"_s, texts.text(u"recFilm"_s), scheduler);
    make(Media, u"mediaPlayer"_s, texts.text(u"mediaTitle"_s), scheduler);
    box(Chat).maximum = {700, 1000};

    WindowBox& video = box(Video);
    // Set before docking, because addToPopIn() takes the top bar from a window that may not pop.
    video.allowPop = video.allowMinimize = false;
    video.minimum = {rightPanelwidth, 180};

    WindowBox& movie = box(Movie);
    movie.allowBottomBar = true;
    movie.bottomBarHeight = bottomBar;
    movie.hideWindowBox();
    WindowBox& media = box(Media);
    media.allowMaximize = true;
    // Fitted to the board as it is now; keepOnBoard() fits it again when the board changes.
    stand(m_windows[Media], mediaPlace);
    media.hideWindowBox();

    addToPopIn(m_windows[Chat]);
    if (hasVideo)
        addToPopIn(m_windows[Video]);
    else
        video.hideWindowBox();
}

void PlaybackWindows::make(Kind kind, const QString& name, const QString& title, Scheduler& scheduler)
{
    Window& window = m_windows[kind];
    window.name = name;
    window.box = std::make_unique<WindowBox>(scheduler);
    WindowBox& box = *window.box;
    box.titleText = title;
    box.topBarHeight = barHeight;
    box.allowMaximize = box.allowCross = false;
    box.loaderVisible = false;
    box.allowShadow = true;
    box.minimum = {rightPanelwidth, 200};
    box.onMinimize = {0, 0, 150, barHeight};
    box.restoreCoordinates = ComponentCoordinator::getDefaultRestoreCoordinates(name);
    box.place(box.restoreCoordinates);
    // The handlers hold a reference to the element of m_windows, so that element must stay where
    // it is in memory.
    box.on<PopIn>(m_life, [this, &window](const auto&) { windowBox_popInHandler(window); });
    box.on<PopOut>(m_life, [this, &window](const auto&) { windowBox_popOutHandler(window); });
    box.on<PreMinimize>(m_life, [this, &window](const auto&) { windowBox_preMinimizeHandler(window); });
    box.on<Minimize>(m_life, [this, &window](const auto&) { windowBox_minimizeHandler(window); });
    box.on<Restore>(m_life, [this, &window](const auto&) { windowBox_restoreHandler(window); });
    box.on<Maximize>(m_life, [this, &window](const auto&) { windowBox_maximizeHandler(window); });
    box.on<DragStart>(m_life, [this, &window](const auto&) { windowBox_dragStartHandler(window); });
}

void PlaybackWindows::windowBox_popInHandler(Window& window)
{
    addToPopIn(window);
    window.box->fadeInEffect();
}

void PlaybackWindows::addToPopIn(Window& window)
{
    WindowBox& box = *window.box;
    box.setPoppedIn(true);
    box.topBarHeight = box.allowPop ? barHeight : 0; // without buttons a docked window needs none
    box.allowShadow = false;
    box.update();
    const bool isChat = &window == &m_windows[Chat];
    // Taken out first, so docking twice leaves one entry. The chat goes to the end because
    // layOut() gives it the height that is left.
    std::erase(m_docked, &box);
    m_docked.insert(isChat ? m_docked.end() : m_docked.begin(), &box);
    if (isChat)
        m_isChatOff = false;
    layOut();
}

// A window that floats already is left alone, and the result tells the caller whether it was
// docked.
bool PlaybackWindows::popOutComponent(Window& window)
{
    WindowBox& box = *window.box;
    if (std::erase(m_docked, &box) == 0)
        return false;
    box.topBarHeight = barHeight;
    box.allowShadow = true;
    box.update();
    toTop(box);
    layOut();
    return true;
}

void PlaybackWindows::windowBox_popOutHandler(Window& window)
{
    popOutComponent(window);
    WindowBox& box = *window.box;
    box.restoreCoordinates = fitted(box.restoreCoordinates, m_room);
    box.place(box.restoreCoordinates);
    box.fadeInEffect();
}

void PlaybackWindows::windowBox_preMinimizeHandler(Window& window)
{
    // Its own bar must not count when its place is worked out. Behind one bar of 150 it stands at
    // 5 + 150 = 155, on the bottom edge of the room.
    m_coordinator.removeMinimizeComponent(window.name);
    window.box->onMinimize.moveTo(m_coordinator.getMinimizeCoordinates(), m_room.height() - barHeight);
}

// A docked window comes back to a place above the board, the player always to the same.
void PlaybackWindows::windowBox_minimizeHandler(Window& window)
{
    WindowBox& box = *window.box;
    // Entered before leaveRoomForBars(), which shortens maximized windows only if the row is not
    // empty.
    m_coordinator.minimizeComponent(window.name, box.onMinimize.width());
    leaveRoomForBars();
    // A window that was floating, other than the player, keeps the coordinates it had.
    const bool wasDocked = popOutComponent(window);
    if (&window == &m_windows[Media])
        standsAsInClass(window);
    else if (wasDocked)
        box.restoreCoordinates =
            fitted(ComponentCoordinator::getDefaultRestoreCoordinates(window.name), m_room);
}

void PlaybackWindows::windowBox_restoreHandler(Window& window) { leaveRow(window); }

void PlaybackWindows::windowBox_maximizeHandler(Window& window)
{
    // Maximizing also undocks, so the panel is laid out again without this window.
    popOutComponent(window);
    leaveRow(window);
}

void PlaybackWindows::leaveRow(const Window& window)
{
    // For a window that was not in the row the width is 0 and no names come back, so nothing moves
    // below.
    const auto removed = m_coordinator.removeMinimizeComponent(window.name);
    leaveRoomForBars();
    if (removed.subtractWidth > 0)
        toTop(*window.box); // something large may have come over it meanwhile
    for (Window& other : m_windows) {
        if (!removed.names.contains(other.name))
            continue;
        // Those behind close up by the freed width: when bars stand at 5, 155 and 305 and the
        // first leaves, the others go to 5 and 155.
        other.box->onMinimize.translate(-removed.subtractWidth, 0);
        other.box->setWindowXAndY(other.box->onMinimize.x(), other.box->onMinimize.y());
    }
}

void PlaybackWindows::windowBox_dragStartHandler(Window& window) { toTop(*window.box); }

// Wherever the chat is; below a shared screen too, where it is seen once that ends.
void PlaybackWindows::btnchat_clickHandler()
{
    WindowBox& chat = box(Chat);
    m_isChatOff = !m_isChatOff;
    if (m_isChatOff) {
        hide(chat);
    } else {
        chat.showWindowBox();
        toTop(chat);
        layOut();
    }
}

void PlaybackWindows::toggleDocked(WindowBox& box)
{
    // The window stays in m_docked while hidden, so it comes back at the same place; layOut()
    // skips it until then.
    box.setShown(!box.isShown());
    layOut();
}

void PlaybackWindows::btnVideo_clickHandler()
{
    m_isVideoOff = !m_isVideoOff;
    WindowBox& video = box(Video);
    // A docked video is just shown or hidden. A floating one shrinks towards its button or grows
    // back, and the old value of isVideoButtonSelected tells which: true means it was tucked away.
    if (video.isPoppedIn()) {
        toggleDocked(video);
    } else if (std::exchange(isVideoButtonSelected, !isVideoButtonSelected)) {
        // The shrinking move may still be running, and its end would hide the window that is
        // coming back.
        video.off<MoveEffectEnd>(m_life);
        video.showWindowBox();
        const QRectF back = video.isMaximized() ? video.onMaximize : video.restoreCoordinates;
        video.setWindowXAndY(back.x(), back.y());
        video.setWindowWidthAndHeight(back.width(), back.height());
    } else {
        // Noted before the window shrinks, as the way back needs it. A maximized one returns to
        // onMaximize instead.
        if (!video.isMaximized())
            video.restoreCoordinates = video.rectangle();
        video.on<MoveEffectEnd>(m_life, [this](const auto&) { moveEffectEndHandler(); });
        video.setWindowXAndY(m_videoButton + 20, m_room.height());
        video.setWindowWidthAndHeight(20, 30);
    }
    emit laidOut();
}

void PlaybackWindows::moveEffectEndHandler()
{
    // Given up at once, or the end of a later move would hide the window too.
    box(Video).off<MoveEffectEnd>(m_life);
    box(Video).hideWindowBox();
}

void PlaybackWindows::showMovie(bool shown, const QRectF& place)
{
    WindowBox& movie = box(Movie);
    if (!shown) {
        hide(movie);
        return;
    }
    movie.showWindowBox();
    // The height grows by both bars, so the film keeps the size it was given.
    const QRectF window = place.adjusted(0, 0, 0, barHeight + bottomBar);
    // Moved only when the given place differs from the last one, so repeated calls leave the
    // window where the user has put it. The new place is stored even if the box is docked or
    // minimized and does not move.
    if (std::exchange(m_windows[Movie].place, window) != window && !movie.isPoppedIn() &&
        !movie.isMinimized()) {
        stand(m_windows[Movie], window);
        movie.setSurroundings(m_room);
        toTop(movie);
    }
    layOut();
}

void PlaybackWindows::stand(Window& window, const QRectF& place)
{
    window.place = place;
    standsAsInClass(window);
    window.box->place(window.standing);
}

void PlaybackWindows::standsAsInClass(Window& window)
{
    // Both get the same value. Once restoreCoordinates differ from standing, keepOnBoard() takes
    // the window as moved and leaves it alone.
    window.standing = window.box->restoreCoordinates = fitted(window.place, m_board);
}

// The tablet was turned, or the panel has come or gone.
void PlaybackWindows::keepOnBoard()
{
    const QSizeF board(std::max(0.0, m_room.width() - panelWidth()), m_room.height());
    // layOut() comes here each time, so an unchanged board must end it early.
    if (std::exchange(m_board, board) == board)
        return;
    for (Window& window : m_windows) {
        WindowBox& box = *window.box;
        // Left out are windows without a wanted place and those that have been given other
        // coordinates since.
        if (window.place.isEmpty() || box.restoreCoordinates != window.standing)
            continue;
        standsAsInClass(window);
        // A docked, minimized or maximized window stays put and just gets the new place to be
        // restored to.
        if (!box.isPoppedIn() && box.currentWindowState() == u"normal")
            box.place(window.standing);
    }
}

void PlaybackWindows::showMediaPlayer(bool shown, LiteWindowBox::State state)
{
    Window& media = m_windows[Media];
    if (!shown) {
        hide(*media.box);
        // Reset, so that a player which next appears maximized counts as a change and is followed.
        m_mediaState = LiteWindowBox::Normal;
        return;
    }
    // Asked before it is shown: a player that appears comes to the top, while one that is merely
    // updated does not.
    if (!media.box->isShown())
        toTop(*media.box);
    media.box->showWindowBox();
    // Compared with the presenter's last state and not with that of the box, so what the user did
    // stands until the presenter changes something. While docked the state is noted but not
    // followed.
    if (std::exchange(m_mediaState, state) != state && !media.box->isPoppedIn())
        follow(media, state);
    layOut();
}

// What the presenter did with his window. This user may have done something else with it since.
void PlaybackWindows::follow(Window& window, LiteWindowBox::State state)
{
    WindowBox& box = *window.box;
    if (state == LiteWindowBox::Maximized) {
        if (!box.isMaximized())
            box.maximizeWindow();
    } else if (state == LiteWindowBox::Minimized) {
        if (box.isMinimized())
            return;
        // Called directly, so that onMinimize has its place in the row before the window is
        // minimized.
        windowBox_preMinimizeHandler(window);
        box.minimizeWindow();
    } else {
        box.restoreWindow();
    }
    // A later restore leads back to the wanted place.
    standsAsInClass(window);
}

void PlaybackWindows::hide(WindowBox& box)
{
    if (!box.isShown())
        return;
    if (box.isMinimized()) // the others in the row close up
        box.restoreWindow();
    // Hidden before layOut(), since a panel with nothing shown gives its width back to the board.
    box.hideWindowBox();
    layOut();
}

void PlaybackWindows::open(const Tab&)
{
    // The flag is cleared here, so further tabs leave the windows alone until it is set again.
    if (!std::exchange(m_isOver, false))
        return;
    emit replayed();
    // Done before docking, so chat and video enter the panel in their normal state and not as a
    // bar or maximized.
    for (const Window& window : m_windows) {
        if (window.box->currentWindowState() != u"normal")
            window.box->restoreWindow();
    }
    // Must come before addToPopIn(), which reads it to decide on the top bar.
    box(Video).allowPop = false;
    for (const Kind kind : {Chat, Video}) {
        if (kind == Video && !m_hasVideo)
            continue;
        box(kind).showWindowBox();
        addToPopIn(m_windows[kind]);
    }
    m_isVideoOff = isVideoButtonSelected = false;
    emit laidOut();
}

double PlaybackWindows::panelWidth() const
{
    // Docked but hidden windows take no room; if none is shown, the board gets the full width.
    const bool isInUse =
        std::any_of(m_docked.begin(), m_docked.end(), [](const WindowBox* box) { return box->isShown(); });
    return isInUse ? rightPanelwidth : 0;
}

void PlaybackWindows::setRoom(const QSizeF& room)
{
    if (m_room == room)
        return;
    // The old room is kept to tell which windows lay wholly inside it.
    const QRectF before({}, std::exchange(m_room, room));
    keepOnBoard();
    for (const Window& window : m_windows) {
        WindowBox& box = *window.box;
        if (box.isMinimized()) {
            box.onMinimize.moveTop(room.height() - barHeight);
            box.place(box.onMinimize);
        }
        // What was seen whole is seen whole on a tablet that was turned.
        if (before.contains(box.restoreCoordinates))
            box.restoreCoordinates = fitted(box.restoreCoordinates, room);
        // A window that hung over an edge of the old room is left where it is.
        if (box.currentWindowState() == u"normal" && before.contains(box.rectangle()))
            box.place(fitted(box.rectangle(), room));
        box.setSurroundings(room);
    }
    // The loop may have moved docked boxes as well; the layOut() after this puts those that are
    // shown back in the panel.
    leaveRoomForBars();
    layOut();
}

// A maximized window would cover them, and nobody could get at the others any more.
void PlaybackWindows::leaveRoomForBars()
{
    const double bars = m_coordinator.isEmpty() ? 0 : barHeight;
    for (const Window& window : m_windows) {
        // Set for windows of any state, so one that is maximized later also stops above the bars.
        window.box->onMaximize = {0, 0, m_room.width(), m_room.height() - bars};
        if (window.box->isMaximized())
            window.box->place(window.box->onMaximize);
    }
}

void PlaybackWindows::layOut()
{
    // Comes first, because showing, hiding or docking a window may have changed the panel's width
    // and with it the board.
    keepOnBoard();
    double top = 0;
    for (WindowBox* const box : m_docked) {
        if (!box->isShown())
            continue;
        // The chat takes what is left: in a room 700 high with the video above it, 700 -
        // videoHeight, and 0 if that is negative. This needs the chat to be last in m_docked, or
        // those after it would start at the bottom edge.
        const double height = box == &this->box(Chat) ? std::max(0.0, m_room.height() - top) : videoHeight;
        box->place({m_room.width() - rightPanelwidth, top, rightPanelwidth, height});
        top += height;
    }
    emit laidOut();
}

} // namespace recording
