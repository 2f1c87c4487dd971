#include "classroom/windowlayout.h"

#include "classroom/places.h"
#include "session/classtime.h"
#include "session/controlslayer.h"
#include "shell/notices/msgstrip.h"
#include "shell/texts.h"

using namespace LiteWindowBoxEvent;
using namespace Qt::StringLiterals;

namespace {

constexpr qreal gap = 4; // above and below the windows
constexpr qreal noticeGap = 12, noticeRoom = 86 + noticeGap;

} // namespace

WindowLayout::WindowLayout(ClassroomPanels& panels, ControlsLayer& controls, MsgStrip& strip,
                           const ClassTime& time)
    : m_panels(panels), m_controls(controls),
      m_strip(strip), m_docked{&panels.wbContainer, &panels.videoContainer, &panels.chatContainer},
      m_covers{{&panels.videoContainer}, {&panels.chatContainer}, {&panels.mediaLayer}, {&panels.objSSLayer}},
      m_time(time)
{
    for (auto* window : m_docked)
        follow(*window);
    panels.objSSLayer.on<Maximize>(this, [this] { show(); }); // there is a picture
    panels.chatContainer->on<ChatMessageRecieved>(this, [this] { countMessage(); });
    panels.wbContainer->on<BoardChanged>(this, [this] {
        if (m_panels.chatContainer.isMaximized() && !std::exchange(m_isBoardChanged, true))
            emit changed();
    });
    rearranged();
}

void WindowLayout::follow(LiteWindowBox& window)
{
    window.on<Maximize>(this, [this, &window] { maximized(window); });
    window.on<Restore>(this, [this, &window] { restored(window); });
}

Scene WindowLayout::scene() const
{
    const bool isShared = m_panels.objSSLayer->isOn();
    return {.isBoardLarge = m_panels.wbContainer.isMaximized(),
            .isVideoLarge = m_panels.videoContainer.isMaximized(),
            .isChatLarge = m_panels.chatContainer.isMaximized(),
            .videos = m_panels.videoContainer->numAllVideos(),
            .isWaiting = m_time.timeInMilliSec() < 0,
            .isScreenShared = isShared,
            .hasSharedPicture = isShared && m_panels.objSSLayer.isMaximized(),
            .unread = m_unread,
            .isBoardChanged = m_isBoardChanged};
}

// Everything that follows from what is open now.
void WindowLayout::show()
{
    const SceneView view = look(scene());
    m_panels.wbContainer.setShown(view.board);
    m_panels.videoContainer.setShown(view.video);
    m_panels.chatContainer.setShown(view.chat);
    if (view.chat)
        m_unread = 0;
    m_isBoardChanged = view.boardActivity.shown;
    arrange();
    emit changed();
}

void WindowLayout::maximized(LiteWindowBox& window)
{
    const bool isBoard = &window == &m_panels.wbContainer;
    if (isBoard || &window == &m_panels.chatContainer)
        m_controls.log(isBoard ? 3310 : 2104);
    m_panels.wbContainer->takeFocus();
    if (m_panels.objSSLayer->isOn())
        m_strip.hideInformativeMsg();
    if (!isBoard) // a film is shown on the board, however large that is
        toTop(window);
    window.place(fullPlace());
    rearranged();
}

void WindowLayout::restored(const LiteWindowBox& window)
{
    if (&window == &m_panels.chatContainer)
        m_controls.log(2105);
    rearranged();
}

// Who comes late finds what is open one after the other, and in any order: it lies as the class has it.
// Whatever comes takes the place of a large chat, which would hide it or lie half below it.
void WindowLayout::toTop(const LiteWindowBox& window)
{
    const auto found = std::ranges::find(m_covers, &window, &Cover::panel);
    Cover cover = *found;
    m_covers.erase(found);
    const double present = m_time.permaElapsedTimeInMilliSec();
    const auto told = cover.panel->content().openedAt();
    cover.since = told.value_or(std::max(present, m_covers.back().since));
    m_covers.insert(std::ranges::upper_bound(m_covers, cover.since, {}, &Cover::since), cover);
    LiteWindowBox& chat = m_panels.chatContainer;
    if (&window != &chat && chat.isMaximized())
        chat.restoreWindow();
}

// Windows in their places lie lowest, side by side, and the drawing tools above them.
void WindowLayout::stack()
{
    LiteWindowBox &film = m_panels.mediaLayer, &share = m_panels.objSSLayer;
    if (m_panels.objSSLayer->isUnsupported()) { // its notice is about the board, and lies over nothing else
        const auto at = [this](const LiteWindowBox& window) {
            return std::ranges::find(m_covers, &window, &Cover::panel);
        };
        const Cover notice{at(share)->panel, at(film)->since};
        m_covers.erase(at(share));
        m_covers.insert(std::next(at(film)), notice);
    }
    int order = 0;
    for (LiteWindowBox* window : m_docked)
        window->setOrder(order++);
    for (const Cover& cover : m_covers) {
        LiteWindowBox* const window = cover.panel;
        ++order;
        if (window->isMaximized() || window == &film || window == &share)
            window->setOrder(order);
    }
}

void WindowLayout::restoreAll()
{
    for (LiteWindowBox* window :
         std::initializer_list<LiteWindowBox*>{&m_panels.chatContainer, &m_panels.wbContainer}) {
        if (window->isMaximized())
            window->restoreWindow();
    }
    m_strip.hideInformativeMsg();
}

void WindowLayout::videoToTop()
{
    toTop(m_panels.videoContainer);
    rearranged();
}

void WindowLayout::mediaToTop()
{
    toTop(m_panels.mediaLayer);
    rearranged();
}

void WindowLayout::maximizeMedia()
{
    LiteWindowBox& media = m_panels.mediaLayer;
    media.showWindowBox();
    if (!media.isMaximized())
        media.maximizeWindow();
    placeMedia();
    mediaToTop();
}

bool WindowLayout::isMediaCovered() const
{
    const LiteWindowBox& film = m_panels.mediaLayer;
    const auto lowest = std::ranges::find(m_covers, &film, &Cover::panel);
    return film.isShown() && std::any_of(std::next(lowest), m_covers.end(), [](const Cover& cover) {
               return cover.panel->isShown() && cover.panel->isMaximized();
           });
}

void WindowLayout::followScreenShare()
{
    const bool isOn = m_panels.objSSLayer->isOn();
    const bool wasOn = std::exchange(m_screenIsShared, isOn);
    if (isOn && !wasOn) {
        restoreAll();
        toTop(m_panels.objSSLayer);
    } else if (wasOn && !isOn && m_panels.chatContainer.isMaximized()) {
        m_panels.chatContainer.restoreWindow(); // it was to lie over the screen, not over the class
    }
    rearranged();
}

// Small and in the middle until there is a picture, which gets the whole classroom. Of a screen that can't
// be shown there is a notice on the board.
void WindowLayout::placeScreenShare()
{
    LiteWindowBox& window = m_panels.objSSLayer;
    window.onMaximize = {{}, m_size};
    QRectF small({}, QSizeF(430, 140));
    small.moveCenter(window.onMaximize.center());
    const bool isNotice = m_panels.objSSLayer->isUnsupported();
    if (isNotice)
        small = noticePlace();
    window.topBarHeight = isNotice ? 0 : m_panels.wbContainer.topBarHeight;
    window.update();
    window.restoreCoordinates = small;
    window.place(window.isMaximized() ? window.onMaximize : small);
}

// Below the title of the board, or at its foot when a film has its own buttons there.
QRectF WindowLayout::noticePlace() const
{
    const LiteWindowBox& board = m_panels.wbContainer;
    const qreal foot = board.restoreCoordinates.bottom() - noticeRoom;
    const qreal y = m_panels.mediaLayer.isShown() ? foot : board.topBarHeight + noticeGap;
    return {40, y, places::boardWidth(m_size) - 47, noticeRoom - noticeGap};
}

void WindowLayout::setAspectRatio(bool sixteenNine)
{
    m_panels.videoContainer->setSixteenNine(sixteenNine);
    m_videoHeight = sixteenNine ? 180 : 220;
    arrange();
}

void WindowLayout::resize(const QSizeF& size)
{
    if (size == m_size)
        return;
    m_size = size;
    arrange();
    for (auto* window : m_docked) { // the chat can be large above a large video
        if (!window->isMaximized())
            continue;
        window->onMaximize = {0, 0, size.width(), size.height() - 1};
        window->place(window->onMaximize);
        window->fadeInEffect();
    }
    placeMedia();
    placeAttendees();
    for (auto* window : m_panels.windows)
        window->setSurroundings(size);
    emit changed();
}

void WindowLayout::placeAttendees()
{
    const QSizeF list(400, std::min(m_size.height() - 96, 640.0));
    m_panels.attendeeListContainer.place({{besideTools(list.width(), m_size), 48}, list});
}

qreal WindowLayout::besideTools(qreal width, const QSizeF& classroom)
{
    constexpr qreal gap = 12;
    const bool isMirrored = Texts::bundle().text(u"direction"_s) == "rtl"_L1;
    return isMirrored ? gap : classroom.width() - width - gap;
}

QRectF WindowLayout::normalPlace(const LiteWindowBox& window) const
{
    const qreal height = m_size.height() - 2 * gap;
    if (&window == &m_panels.wbContainer)
        return {0, gap, places::boardWidth(m_size), height};
    const qreal x = m_size.width() - places::rightPanelWidth;
    const qreal videoHeight = m_videoHeight + m_panels.videoContainer->stripHeight();
    if (&window == &m_panels.videoContainer)
        return {x, gap, places::rightPanelWidth, videoHeight};
    const qreal above = m_panels.videoContainer.isShown() ? videoHeight : waitingPlace().height();
    return {x, gap + above, places::rightPanelWidth, height - above};
}

QRectF WindowLayout::waitingPlace() const
{
    return look(scene()).waiting
               ? QRectF(m_size.width() - places::rightPanelWidth, gap, places::rightPanelWidth, 116)
               : QRectF();
}

// The frames always know both of their places, so that their own moves end where they belong.
void WindowLayout::arrange()
{
    for (auto* window : m_docked) {
        window->restoreCoordinates = normalPlace(*window);
        if (window->isMaximized())
            continue;
        window->onMaximize = fullPlace();
        window->place(window->restoreCoordinates);
    }
    placeMedia();
    placeScreenShare();
}

void WindowLayout::placeMedia()
{
    const LiteWindowBox& board = m_panels.wbContainer;
    LiteWindowBox& media = m_panels.mediaLayer;
    const QRectF whole = m_panels.videoContainer.isMaximized() ? fullPlace()
                         : board.isMaximized()                 ? board.onMaximize
                                                               : board.restoreCoordinates;
    media.onMaximize = whole.adjusted(0, board.topBarHeight, 0,
                                      m_panels.objSSLayer->isUnsupported() ? -noticeRoom - gap : 0);
    if (media.isMaximized())
        media.place(media.onMaximize);
}

// Lists that hang open point at buttons that have moved now: they close.
void WindowLayout::rearranged()
{
    m_panels.wbContainer->closeCallOut();
    m_panels.wbContainer->closeTabsListComp();
    stack();
    show();
}

void WindowLayout::countMessage()
{
    if (look(scene()).chat)
        return;
    ++m_unread;
    emit changed(); // the number stands beside the classroom, and the strip may have something else to say
    if (m_strip.form() == MsgStrip::Timed && m_strip.isCentral())
        return;
    const Texts& texts = Texts::bundle();
    m_strip.showTextualMsg(m_unread == 1 ? texts.text(u"oneNewMessage"_s)
                                         : texts.text(u"newMessages"_s).arg(m_unread),
                           false, 3000ms);
}

void WindowLayout::slideToolbarAway()
{
    if (m_toolbarMovedBy == Nobody)
        moveToolbar(Classroom);
}

void WindowLayout::leaveToolbar()
{
    if (m_toolbarMovedBy == Nobody)
        m_toolbarMovedBy = Classroom;
}

void WindowLayout::showToolbar()
{
    if (m_toolbarMovedBy == User)
        return;
    m_toolbarMovedBy = Classroom; // which leaves it where it can be seen
    if (m_autoHideToolbar)
        moveToolbar(Classroom);
}

void WindowLayout::iconArrow_clickHandler() { moveToolbar(User); }

void WindowLayout::moveToolbar(Mover mover)
{
    m_toolbarMovedBy = mover;
    m_autoHideToolbar = !m_autoHideToolbar;
    if (m_autoHideToolbar)
        m_panels.wbContainer->closeToolPopUps();
    emit changed();
}
