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
    panels.objSSLayer.on<Maximize>(this, [this] { // there is a picture
        isWbMax = true;
        m_panels.chatContainer->clearInput();
        m_panels.chatContainer->setInputShown(false);
        emit changed();
    });
    panels.chatContainer->on<ChatMessageRecieved>(this, [this] { countMessage(); });
    panels.wbContainer->on<BoardChanged>(this, [this] {
        if (!isChatMax && m_panels.chatContainer.isMaximized()) {
            isChatMax = true;
            emit changed();
        }
    });
    panels.attendeeListContainer.setOrder(AboveAll);
    showVideoIfAny();
    publishOrder();
}

void WindowLayout::follow(LiteWindowBox& window)
{
    window.on<PreMaximize>(this, [this, &window] {
        m_order.under(&window, LayerOrder::tools);
        publishOrder();
    });
    window.on<Maximize>(this, [this, &window] { maximized(window); });
    window.on<Restore>(this, [this, &window] { restored(window); });
}

void WindowLayout::maximized(LiteWindowBox& window)
{
    m_panels.wbContainer->closeCallOut();
    if (&window == &m_panels.chatContainer) {
        chatMessageCount = 0;
        m_controls.log(2104);
    }
    if (&window == &m_panels.videoContainer) {
        m_panels.wbContainer->closeTabsListComp();
        isWbMax = true;
    }
    m_panels.wbContainer->takeFocus();
    showOnly(window);
    window.place(fullPlace());
    placeMedia();
    publishOrder();
}

void WindowLayout::showOnly(LiteWindowBox& window)
{
    for (auto* each : m_docked)
        each->setShown(each == &window);
    m_toolbarShown = &window == &m_panels.wbContainer;
    if (m_toolbarShown) {
        m_controls.log(3310);
        m_order.toTop(LayerOrder::tools);
        m_order.toTop(&m_panels.mediaLayer);
    } else {
        m_panels.chatContainer->setInputShown(true);
    }
    if (m_panels.objSSLayer->isOn()) {
        m_strip.hideInformativeMsg();
        m_panels.chatContainer->setInputShown(true);
        m_order.toTop(&m_panels.objSSLayer);
        m_order.toTop(&window);
    }
}

void WindowLayout::restored(const LiteWindowBox& window)
{
    m_panels.wbContainer->closeCallOut();
    isChatMax = false;
    showAll();
    if (&window == &m_panels.chatContainer)
        m_controls.log(2105);
    arrange();
    if (&window == &m_panels.videoContainer)
        m_order.toTop(&m_panels.mediaLayer);
    m_order.moveTo(&m_panels.wbContainer, 1);
    publishOrder();
}

void WindowLayout::showAll()
{
    m_panels.wbContainer.showWindowBox();
    m_panels.chatContainer.showWindowBox();
    m_toolbarShown = true;
    showVideoIfAny();
    if (m_panels.objSSLayer->isOn()) {
        showAllBesideScreenShare();
        return;
    }
    chatMessageCount = 0;
    isWbMax = m_panels.videoContainer.isMaximized();
    if (isWbMax) {
        m_panels.chatContainer->clearInput();
        m_panels.chatContainer->setInputShown(true);
        m_order.toTop(&m_panels.videoContainer);
    } else if (m_panels.chatContainer.isMaximized()) {
        m_order.toTop(&m_panels.chatContainer);
    } else {
        m_order.toTop(LayerOrder::tools);
        m_order.toTop(&m_panels.mediaLayer);
    }
}

void WindowLayout::showAllBesideScreenShare()
{
    isWbMax = true;
    m_order.moveTo(LayerOrder::tools, m_order.count() - 2);
    if (m_panels.videoContainer.isMaximized()) {
        m_panels.wbContainer->closeTabsListComp();
        m_panels.chatContainer->clearInput();
        m_panels.chatContainer->setInputShown(false);
        m_order.toTop(&m_panels.videoContainer);
    } else if (m_panels.chatContainer.isMaximized()) {
        m_order.toTop(&m_panels.chatContainer);
    } else {
        m_panels.chatContainer->setInputShown(false);
        m_order.toTop(&m_panels.objSSLayer);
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

void WindowLayout::showVideoIfAny()
{
    const bool covered = m_panels.chatContainer.isMaximized() || m_panels.wbContainer.isMaximized();
    const bool wanted = m_panels.videoContainer->numAllVideos() > 0 || m_panels.videoContainer.isMaximized();
    m_panels.videoContainer.setShown(wanted && !covered);
    arrange();
}

void WindowLayout::videoToTop()
{
    m_order.toTop(&m_panels.videoContainer);
    publishOrder();
}

void WindowLayout::mediaToTop()
{
    m_order.toTop(&m_panels.mediaLayer);
    publishOrder();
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
    const bool isOn = m_panels.objSSLayer->isOn();
    if (std::exchange(m_screenIsShared, isOn) == isOn)
        return;
    if (isOn) {
        restoreAll();
        m_order.toTop(&m_panels.objSSLayer);
        publishOrder();
        return;
    }
    isWbMax = m_panels.videoContainer.isMaximized();
    if (!isWbMax)
        chatMessageCount = 0;
    m_panels.chatContainer->setInputShown(true);
    emit changed();
}

// Small and in the middle until there is a picture, which gets the whole classroom.
void WindowLayout::placeScreenShare()
{
    LiteWindowBox& window = m_panels.objSSLayer;
    window.onMaximize = {{}, m_size};
    QRectF small({}, QSizeF(430, 140));
    small.moveCenter(window.onMaximize.center());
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
    m_panels.wbContainer->closeTabsListComp();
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
    for (auto* window : m_panels.windows)
        window->setSurroundings(size);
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

void WindowLayout::publishOrder()
{
    for (auto* window : m_order.layers()) {
        if (window)
            window->setOrder(m_order.indexOf(window));
    }
    emit changed();
}

void WindowLayout::countMessage()
{
    const bool underBoard = m_panels.wbContainer.isMaximized();
    const bool underOthers = m_panels.videoContainer.isMaximized() || m_panels.objSSLayer.isMaximized();
    if (!underBoard && (m_panels.chatContainer.isMaximized() || !underOthers))
        return;
    ++chatMessageCount;
    isWbMax = true;
    const Texts& texts = Texts::bundle();
    m_strip.showTextualMsg(chatMessageCount == 1 ? texts.text(u"oneNewMessage"_s)
                                                 : texts.text(u"newMessages"_s).arg(chatMessageCount),
                           false, 3000ms);
    emit changed();
}

void WindowLayout::slideToolbarAway()
{
    if (!m_toolbarWasMoved)
        iconArrow_clickHandler();
}

void WindowLayout::showToolbar()
{
    if (m_autoHideToolbar)
        iconArrow_clickHandler();
    m_toolbarWasMoved = true;
}

void WindowLayout::iconArrow_clickHandler()
{
    m_toolbarWasMoved = true;
    m_autoHideToolbar = !m_autoHideToolbar;
    if (m_autoHideToolbar)
        m_panels.wbContainer->closeToolPopUps();
    emit changed();
}
