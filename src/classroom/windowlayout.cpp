#include "classroom/windowlayout.h"

#include "session/controlslayer.h"
#include "shell/notices/msgstrip.h"
#include "shell/texts.h"

using namespace LiteWindowBoxEvent;
using namespace Qt::StringLiterals;

namespace {

constexpr qreal gap = 4; // above and below the windows

qreal boardWidth(const QSizeF& classroom) { return classroom.width() - WindowLayout::rightPanelWidth - 6; }

} // namespace

WindowLayout::WindowLayout(ClassroomPanels& panels, ControlsLayer& controls, MsgStrip& strip)
    : m_panels(panels), m_controls(controls),
      m_strip(strip), m_docked{&panels.wbContainer, &panels.videoContainer, &panels.chatContainer},
      m_order({&panels.wbContainer, &panels.videoContainer, &panels.chatContainer, LayerOrder::tools,
               &panels.mediaLayer, &panels.objSSLayer})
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
    window.on<PreMaximize>(this, [this, &window] {
        m_order.under(&window, LayerOrder::tools);
        rearranged();
    });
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
    if (view.isChatSeen)
        m_unread = 0;
    m_isBoardChanged = view.boardActivity.shown;
    if (std::exchange(m_hasChatInput, view.hasChatInput) != view.hasChatInput) {
        if (!view.hasChatInput)
            m_panels.chatContainer->clearInput();
        m_panels.chatContainer->setInputShown(view.hasChatInput);
    }
    arrange();
    emit changed();
}

void WindowLayout::maximized(LiteWindowBox& window)
{
    const bool isBoard = &window == &m_panels.wbContainer;
    if (isBoard || &window == &m_panels.chatContainer)
        m_controls.log(isBoard ? 3310 : 2104);
    m_panels.wbContainer->takeFocus();
    if (isBoard)
        toolsToTop();
    if (m_panels.objSSLayer->isOn()) {
        m_strip.hideInformativeMsg();
        m_order.toTop(&m_panels.objSSLayer);
        m_order.toTop(&window);
    }
    window.place(fullPlace());
    rearranged();
}

void WindowLayout::restored(const LiteWindowBox& window)
{
    if (&window == &m_panels.chatContainer)
        m_controls.log(2105);
    if (m_panels.objSSLayer->isOn())
        m_order.moveTo(LayerOrder::tools, m_order.count() - 2);
    if (m_panels.videoContainer.isMaximized()) {
        m_panels.chatContainer->clearInput();
        m_order.toTop(&m_panels.videoContainer);
    } else if (m_panels.chatContainer.isMaximized()) {
        m_order.toTop(&m_panels.chatContainer);
    } else if (m_panels.objSSLayer->isOn()) {
        m_order.toTop(&m_panels.objSSLayer);
    } else {
        toolsToTop();
    }
    if (&window == &m_panels.videoContainer)
        m_order.toTop(&m_panels.mediaLayer);
    m_order.moveTo(&m_panels.wbContainer, 1);
    rearranged();
}

void WindowLayout::toolsToTop()
{
    m_order.toTop(LayerOrder::tools);
    m_order.toTop(&m_panels.mediaLayer);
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
    m_order.toTop(&m_panels.videoContainer);
    rearranged();
}

void WindowLayout::mediaToTop()
{
    m_order.toTop(&m_panels.mediaLayer);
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

void WindowLayout::followScreenShare()
{
    placeScreenShare();
    const bool isOn = m_panels.objSSLayer->isOn();
    if (std::exchange(m_screenIsShared, isOn) == isOn)
        return;
    if (isOn) {
        restoreAll();
        m_order.toTop(&m_panels.objSSLayer);
    } else if (m_panels.chatContainer.isMaximized()) { // it was to lie over the screen, not over the class
        m_panels.chatContainer.restoreWindow();
    }
    rearranged();
}

// Small and in the middle until there is a picture, which gets the whole classroom. Of a screen that can't
// be shown there is a strip below the title of the board.
void WindowLayout::placeScreenShare()
{
    LiteWindowBox& window = m_panels.objSSLayer;
    window.onMaximize = {{}, m_size};
    QRectF small({}, QSizeF(430, 140));
    small.moveCenter(window.onMaximize.center());
    const bool isNotice = m_panels.objSSLayer->isUnsupported();
    if (isNotice)
        small = {40, m_panels.wbContainer.topBarHeight + 12, boardWidth(m_size) - 47, 86};
    window.topBarHeight = isNotice ? 0 : m_panels.wbContainer.topBarHeight;
    window.update();
    window.restoreCoordinates = small;
    window.place(window.isMaximized() ? window.onMaximize : small);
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
    for (auto* window : m_docked) {
        if (window->isMaximized()) {
            window->onMaximize = {0, 0, size.width(), size.height() - 1};
            window->place(window->onMaximize);
            window->fadeInEffect();
            break;
        }
    }
    placeMedia();
    placeScreenShare();
    placeAttendees();
    for (auto* window : m_panels.windows)
        window->setSurroundings(size);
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
        return {0, gap, boardWidth(m_size), height};
    const qreal x = m_size.width() - rightPanelWidth;
    const qreal videoHeight = m_videoHeight + m_panels.videoContainer->stripHeight();
    if (&window == &m_panels.videoContainer)
        return {x, gap, rightPanelWidth, videoHeight};
    const qreal above = m_panels.videoContainer.isShown() ? videoHeight : 0;
    return {x, gap + above, rightPanelWidth, height - above};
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
}

void WindowLayout::placeMedia()
{
    const LiteWindowBox& board = m_panels.wbContainer;
    LiteWindowBox& media = m_panels.mediaLayer;
    const QRectF whole = m_panels.videoContainer.isMaximized() ? fullPlace()
                         : board.isMaximized()                 ? board.onMaximize
                                                               : board.restoreCoordinates;
    media.onMaximize = whole.adjusted(0, board.topBarHeight, 0, 0);
    if (media.isMaximized())
        media.place(media.onMaximize);
}

QSizeF WindowLayout::mediaSize(const QSizeF& classroom)
{
    return {boardWidth(classroom), 0.8 * classroom.height()};
}

// Lists hang from what was there before.
void WindowLayout::rearranged()
{
    m_panels.wbContainer->closeCallOut();
    m_panels.wbContainer->closeTabsListComp();
    for (auto* window : m_order.layers()) {
        if (window)
            window->setOrder(m_order.indexOf(window));
    }
    show();
}

void WindowLayout::countMessage()
{
    if (look(scene()).isChatSeen)
        return;
    ++m_unread;
    const Texts& texts = Texts::bundle();
    m_strip.showTextualMsg(m_unread == 1 ? texts.text(u"oneNewMessage"_s)
                                         : texts.text(u"newMessages"_s).arg(m_unread),
                           false, 3000ms);
    emit changed();
}

void WindowLayout::slideToolbarAway()
{
    if (m_toolbarMovedBy == Nobody)
        moveToolbar(Classroom);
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
