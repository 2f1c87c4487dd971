#include "live/videoroster.h"

#include "shell/globalinfo.h"

namespace {

bool isUser(const VideoReceivingContainer& holder) { return !holder.isOwn() && !holder.isNobody(); }
bool isPresenter(const VideoReceivingContainer& holder) { return holder.userType == u"p"; }

} // namespace

VideoRoster::VideoRoster(GlobalInfo& info) : m_info(info)
{
    connect(&stack.own(), &VideoReceivingContainer::changed, this, &VideoRoster::changed);
}

bool VideoRoster::isInsetShown()
{
    return stack.own().picture() && !m_isMaximized && stack.hasUsers() && !big()->isOwn();
}

void VideoRoster::setSixteenNine(bool wide)
{
    m_isSixteenNine = wide;
    inset.setSixteenNine(wide);
    emit changed();
}

QSizeF VideoRoster::fitted(qreal width, qreal height) const
{
    const qreal shape = m_isSixteenNine ? 16. / 9 : 4. / 3;
    constexpr qreal margin = 10;
    if (height * shape <= width)
        return {(height - margin) * shape, height - margin};
    return {width - margin, (width - margin) / shape};
}

void VideoRoster::playPause() { onPlayPause(*big(), !big()->isPaused()); }

void VideoRoster::setAlertShown(bool shown)
{
    if (std::exchange(m_isAlertShown, shown) != shown)
        emit changed();
}

void VideoRoster::addNewVideo(const Person& person, const std::function<void(VideoReceivingContainer&)>& fill)
{
    if (!stack.hasUsers())
        inset.setMyContainerToDefault();
    strip.addNextElement(person.name, person.id);
    VideoReceivingContainer& holder = stack.add(person.id);
    holder.userType = person.userType;
    holder.isIPadUserExist = person.isIPadUserExist;
    holder.setName(person.name);
    strip.setFocusOnItem(person.id);
    fill(holder);
    const auto* before = stack.lowest(m_toUse);
    if (!before || (!m_isChosen && isPresenter(holder) && !isPresenter(*before)))
        m_toUse = person.id;
    if (const auto* big = stack.lowest(bigId())) {
        stack.toTop(*big);
        strip.setFocusOnItem(m_toUse);
    }
    handleReceivingVideos();
    numberChanged();
}

void VideoRoster::removeUserVideo(const QString& id)
{
    const auto* holder = stack.lowestWhere([&](const auto& each) { return isUser(each) && each.id == id; });
    if (!holder)
        return;
    const auto gone = stack.take(*holder);
    strip.removeElement(gone->name(), id);
    if (id == m_toUse)
        m_isChosen = false;
    if (stack.hasUsers() && id == m_toUse) {
        const auto* presenter = stack.lowestWhere(isPresenter);
        const auto* next = presenter ? presenter : stack.lowestWhere(isUser);
        m_toUse = next->id;
        strip.setFocusOnItem(m_toUse);
        if (!m_isMaximized)
            stack.toTop(*next);
    }
    if (m_isMaximized ? id == m_maximizedId : !stack.hasUsers())
        stack.toTop(stack.nobody());
    handleReceivingVideos();
    numberChanged();
    onUserRemoved();
}

void VideoRoster::keepOnly(const std::function<bool(const QString& id)>& isHere)
{
    QStringList gone;
    for (const auto& holder : stack.all()) {
        if (isUser(*holder) && !isHere(holder->id))
            gone.append(holder->id);
    }
    for (const QString& id : gone)
        removeUserVideo(id);
}

void VideoRoster::handleReceivingVideos()
{
    const bool standsStill = m_makesRoom && !m_isMaximized;
    for (const auto& holder : stack.all()) {
        if (holder->myNs)
            holder->receiveVideo(holder->id == bigId() && !holder->isPaused() && !standsStill);
    }
    emit changed();
}

void VideoRoster::makeRoom(bool needed)
{
    if (std::exchange(m_makesRoom, needed) != needed)
        handleReceivingVideos();
}

void VideoRoster::choose(const QString& id)
{
    m_isChosen = true;
    m_toUse = id;
    if (const auto* holder = stack.topmost(id)) {
        stack.toTop(*holder);
        strip.setFocusOnItem(id);
    }
    handleReceivingVideos();
}

void VideoRoster::maximize(const QString& id)
{
    m_maximizedId = id;
    setMaximized(true);
    stack.toTop(canShow(id) ? *stack.lowest(id) : stack.nobody());
    handleReceivingVideos();
}

void VideoRoster::restore()
{
    setMaximized(false);
    if (const auto* holder = stack.topmost(m_toUse))
        stack.toTop(*holder);
    strip.setFocusOnItem(m_toUse);
    handleReceivingVideos();
}

void VideoRoster::showOnTop(const VideoReceivingContainer& holder)
{
    stack.toTop(holder);
    emit changed();
}

void VideoRoster::hideOwn()
{
    stack.toBottom(stack.own());
    if (m_isMaximized && m_maximizedId == stack.own().id)
        stack.toTop(stack.nobody());
    emit changed();
}

bool VideoRoster::canShow(const QString& id) const
{
    const auto* holder = stack.lowest(id);
    return holder && !holder->isNobody() && (!holder->isOwn() || m_info.HasVideoControl);
}

void VideoRoster::setMaximized(bool maximized)
{
    m_isMaximized = maximized;
    emit changed();
}

void VideoRoster::countOwnVideo(bool counted)
{
    if (std::exchange(m_ownCounted, counted) != counted)
        numberChanged();
}

void VideoRoster::numberChanged()
{
    m_info.setNumAllVideos(numAllVideos());
    emit changed();
    onNumberOfVideos();
}
