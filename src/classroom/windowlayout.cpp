#include "classroom/windowlayout.h"

#include "session/controlslayer.h"
#include "shell/notices/msgstrip.h"

using namespace LiteWindowBoxEvent;
using namespace Qt::StringLiterals;

namespace {

constexpr qreal gap = 4; // above and below the windows

} // namespace

WindowLayout::WindowLayout(ClassroomPanels& panels, ControlsLayer& controls, MsgStrip& strip)
    : m_panels(panels), m_controls(controls), m_strip(strip)
{
    follow(panels.wbContainer, LayerOrder::Whiteboard);
    follow(panels.videoContainer, LayerOrder::Video);
    follow(panels.chatContainer, LayerOrder::Chat);
    panels.chat->on<ChatMessageRecieved>(this, [this] { countMessage(); });
    panels.whiteboard->on<BoardChanged>(this, [this] {
        isChatMax = isChatMax || m_panels.chatContainer.isMaximized();
        emit changed();
    });
    showVideoIfAny();
    publishOrder();
}

void WindowLayout::follow(LiteWindowBox& window, LayerOrder::Layer layer)
{
    window.on<PreMaximize>(this, [this, layer] {
        m_order.under(layer, LayerOrder::Tools);
        publishOrder();
    });
    window.on<Maximize>(this, [this, &window, layer] { maximized(window, layer); });
    window.on<Restore>(this, [this, &window] { restored(window); });
}

void WindowLayout::maximized(LiteWindowBox& window, LayerOrder::Layer layer)
{
    m_panels.whiteboard->closeCallOut();
    if (&window == &m_panels.chatContainer) {
        chatMessageCount = 0;
        m_controls.log(2104);
    }
    if (&window == &m_panels.videoContainer) {
        m_panels.whiteboard->closeTabsListComp();
        isWbMax = true;
    }
    m_panels.whiteboard->takeFocus();
    showOnly(window, layer);
    window.place(fullPlace());
    placeMedia();
    publishOrder();
}

void WindowLayout::showOnly(LiteWindowBox& window, LayerOrder::Layer layer)
{
    for (auto* each : {&m_panels.wbContainer, &m_panels.videoContainer, &m_panels.chatContainer})
        each->setShown(each == &window);
    m_toolbarShown = layer == LayerOrder::Whiteboard;
    if (m_toolbarShown) {
        m_controls.log(3310);
        m_order.toTop(LayerOrder::Tools);
        m_order.toTop(LayerOrder::Media);
    } else {
        m_panels.chat->setInputShown(true);
    }
    if (m_panels.screenShare->isOn()) {
        m_strip.hideInformativeMsg();
        m_panels.chat->setInputShown(true);
        m_order.toTop(LayerOrder::ScreenShare);
        m_order.toTop(layer);
    }
}

void WindowLayout::restored(const LiteWindowBox& window)
{
    m_panels.whiteboard->closeCallOut();
    isChatMax = false;
    showAll();
    if (&window == &m_panels.chatContainer)
        m_controls.log(2105);
    arrange();
    if (&window == &m_panels.videoContainer)
        m_order.toTop(LayerOrder::Media);
    m_order.moveTo(LayerOrder::Whiteboard, 1);
    publishOrder();
}

void WindowLayout::showAll()
{
    m_panels.wbContainer.showWindowBox();
    m_panels.chatContainer.showWindowBox();
    m_toolbarShown = true;
    showVideoIfAny();
    if (m_panels.screenShare->isOn()) {
        showAllBesideScreenShare();
        return;
    }
    chatMessageCount = 0;
    isWbMax = m_panels.videoContainer.isMaximized();
    if (isWbMax) {
        m_panels.chat->clearInput();
        m_panels.chat->setInputShown(true);
        m_order.toTop(LayerOrder::Video);
    } else if (m_panels.chatContainer.isMaximized()) {
        m_order.toTop(LayerOrder::Chat);
    } else {
        m_order.toTop(LayerOrder::Tools);
        m_order.toTop(LayerOrder::Media);
    }
}

void WindowLayout::showAllBesideScreenShare()
{
    isWbMax = true;
    m_order.moveTo(LayerOrder::Tools, m_order.count() - 2);
    if (m_panels.videoContainer.isMaximized()) {
        m_panels.whiteboard->closeTabsListComp();
        m_panels.chat->clearInput();
        m_panels.chat->setInputShown(false);
        m_order.toTop(LayerOrder::Video);
    } else if (m_panels.chatContainer.isMaximized()) {
        m_order.toTop(LayerOrder::Chat);
    } else {
        m_panels.chat->setInputShown(false);
        m_order.toTop(LayerOrder::ScreenShare);
    }
}

void WindowLayout::restoreAll()
{
    for (auto* window : {&m_panels.chatContainer, &m_panels.wbContainer}) {
        if (window->isMaximized())
            window->restoreWindow();
    }
    m_strip.hideInformativeMsg();
}

void WindowLayout::showVideoIfAny()
{
    const bool covered = m_panels.chatContainer.isMaximized() || m_panels.wbContainer.isMaximized();
    const bool wanted = m_panels.video->numAllVideos() > 0 || m_panels.videoContainer.isMaximized();
    m_panels.videoContainer.setShown(wanted && !covered);
    arrange();
}

void WindowLayout::videoToTop()
{
    m_order.toTop(LayerOrder::Video);
    publishOrder();
}

void WindowLayout::setAspectRatio(bool sixteenNine)
{
    m_panels.video->setSixteenNine(sixteenNine);
    m_videoHeight = sixteenNine ? 180 : 220;
    arrange();
}

void WindowLayout::resize(const QSizeF& size)
{
    if (size == m_size)
        return;
    m_panels.whiteboard->closeTabsListComp();
    m_size = size;
    arrange();
    for (auto* window : {&m_panels.wbContainer, &m_panels.videoContainer, &m_panels.chatContainer}) {
        if (window->isMaximized()) {
            window->onMaximize = {0, 0, size.width(), size.height() - 1};
            window->place(window->onMaximize);
            window->fadeInEffect();
            break;
        }
    }
    placeMedia();
}

QRectF WindowLayout::normalPlace(const LiteWindowBox& window) const
{
    const qreal height = m_size.height() - 2 * gap;
    if (&window == &m_panels.wbContainer)
        return {0, gap, m_size.width() - rightPanelWidth - 6, height};
    const qreal x = m_size.width() - rightPanelWidth;
    if (&window == &m_panels.videoContainer)
        return {x, gap, rightPanelWidth, m_videoHeight};
    const qreal above = m_panels.videoContainer.isShown() ? m_videoHeight : 0;
    return {x, gap + above, rightPanelWidth, height - above};
}

// The frames always know both of their places, so that their own moves end where they belong.
void WindowLayout::arrange()
{
    for (auto* window : {&m_panels.wbContainer, &m_panels.videoContainer, &m_panels.chatContainer}) {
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
    if (!m_panels.media->isOpen() || !media.isMaximized())
        return;
    const QRectF place = board.isMaximized() ? board.onMaximize : board.restoreCoordinates;
    media.place(place.adjusted(0, board.topBarHeight, 0, 0));
}

void WindowLayout::publishOrder()
{
    m_panels.wbContainer.setOrder(m_order.indexOf(LayerOrder::Whiteboard));
    m_panels.videoContainer.setOrder(m_order.indexOf(LayerOrder::Video));
    m_panels.chatContainer.setOrder(m_order.indexOf(LayerOrder::Chat));
    m_panels.mediaLayer.setOrder(m_order.indexOf(LayerOrder::Media));
    m_panels.objSSLayer.setOrder(m_order.indexOf(LayerOrder::ScreenShare));
    emit changed();
}

void WindowLayout::countMessage()
{
    const bool underBoard = m_panels.wbContainer.isMaximized();
    const bool underOthers = m_panels.videoContainer.isMaximized() || m_panels.screenShare->isOn();
    if (!underBoard && (m_panels.chatContainer.isMaximized() || !underOthers))
        return;
    ++chatMessageCount;
    isWbMax = true;
    m_strip.showTextualMsg(u"You have received %1 %2."_s.arg(chatMessageCount)
                               .arg(chatMessageCount == 1 ? u"message"_s : u"messages"_s),
                           false, 3000ms);
    emit changed();
}

void WindowLayout::iconArrow_clickHandler()
{
    m_autoHideToolbar = !m_autoHideToolbar;
    if (m_autoHideToolbar)
        m_panels.whiteboard->closeToolPopUps();
    emit changed();
}
