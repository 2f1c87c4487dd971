#include "content/slides/slideloadcontainermob.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

SlideAddresses addressesOf(const SlideLoadContainerMob::Document& document)
{
    return {.layout = document.version == "3"_L1 ? SlideAddresses::Newer : SlideAddresses::Older,
            .isBeingConverted = !document.isConverted && document.address.contains("playerlocal"_L1),
            .document = document.address,
            .ending = document.imageEnding};
}

} // namespace

SlideLoadContainerMob::SlideLoadContainerMob(const PlayerSettings& settings, const Document& document)
    : m_settings(settings),
      m_reader(settings.scheduler, settings.http, settings.hosts, addressesOf(document)),
      m_isNewer(document.version == "3"_L1), m_sourceSize(document.slideSize),
      m_request(settings.scheduler, settings.http, settings.worker)
{
    hearReader();
    m_request.onSlow = [this] { await(true); };
}

void SlideLoadContainerMob::hearReader()
{
    m_reader.onConversion = [this](int count, const QString& id) {
        m_settings.writeLogs(3811, {QString::number(count), id});
    };
    m_reader.onRead = [this] {
        m_isRead = true;
        m_hasFailed = false;
        if (!exists(m_position.slide))
            m_position = {};
        if (m_image.isNull() || m_isMissing)
            loadSlide();
        emit changed();
    };
    m_reader.onGrown = [this] { emit changed(); };
    m_reader.onFailed = [this] {
        if (std::exchange(m_hasFailed, true))
            return;                            // it has been told
        m_isLoading = m_isLoading && m_isRead; // halfway: the slides that exist can still be shown
        m_settings.writeLogs(3808, {m_reader.address()});
        emit changed();
        raise<slides::Error>();
    };
}

void SlideLoadContainerMob::initPlayer(QSizeF space)
{
    m_settings.writeLogs(3800, {m_reader.address()});
    m_isLoading = true;
    resizeSlide(space);
    m_reader.start();
    emit changed();
}

void SlideLoadContainerMob::pptPlayerClear()
{
    m_reader.stop();
    m_request.cancel();
    m_again.cancel();
    m_endState.cancel();
}

void SlideLoadContainerMob::showSlide(const Position& position)
{
    if (m_isRead && !exists(position.slide))
        return;
    const bool isOther = position.slide != m_position.slide;
    m_position = position;
    m_picked.reset();
    m_isListOpen = false;
    if (m_isRead && isOther)
        loadSlide(); // otherwise it comes with the document
    emit changed();
}

void SlideLoadContainerMob::loadSlide()
{
    m_isLoading = exists(m_position.slide);
    m_isMissing = false;
    m_again.cancel();
    m_pause.restart();
    if (m_isLoading)
        askForSlide();
    emit changed();
}

void SlideLoadContainerMob::await(bool isAwaited)
{
    if (std::exchange(m_isAwaited, isAwaited) != isAwaited)
        raise(ContentAwaited{isAwaited});
}

// The slide before must not come late and lie under the shapes of this one.
void SlideLoadContainerMob::askForSlide()
{
    m_request.get(m_settings.hosts.fileAddress(m_reader.addressOf(m_position.slide)), {},
                  [this](const drawing::PictureFile& loaded) { showPicture(loaded); });
}

void SlideLoadContainerMob::showPicture(const drawing::PictureFile& loaded)
{
    m_isLoading = false;
    await(false);
    const bool wasMissing = std::exchange(m_isMissing, loaded.image.isNull());
    if (m_isMissing) {
        if (m_request.mayComeLater())
            m_again = m_settings.scheduler.after(m_pause.next(), [this] { askForSlide(); });
        if (wasMissing)
            return; // it has been told
        m_settings.writeLogs(3810, {m_reader.addressOf(m_position.slide)});
    } else {
        m_image = loaded.image;
        m_sourceSize = loaded.size;
        resizeSlide(m_space);
        m_settings.writeLogs(3825, {QString::number(m_position.slide)});
    }
    emit changed();
}

void SlideLoadContainerMob::resizeSlide(QSizeF space)
{
    m_space = space;
    if (!space.isEmpty())
        m_scale = std::min(space.width() / m_sourceSize.width(), space.height() / m_sourceSize.height());
    m_picture->clearDrawing();
    if (!m_image.isNull())
        m_picture->draw(display::Picture{m_image, {{}, m_sourceSize}});
    raise<slides::ResizeSlide>();
}

void SlideLoadContainerMob::toggleList()
{
    m_isListOpen = !m_isListOpen && !m_inUse;
    emit changed();
}

void SlideLoadContainerMob::closeList()
{
    if (std::exchange(m_isListOpen, false))
        emit changed();
}

// An animated slide is told twice in the older layout: as it begins, and as it ends.
void SlideLoadContainerMob::pickSlide(int index)
{
    const auto& slides = m_reader.presentation().slides;
    m_picked.reset();
    if (index == m_position.slide || !exists(index) || size_t(index) >= slides.size()) {
        closeList();
        return;
    }
    if (m_inUse) {
        m_picked = index;
        closeList();
        return;
    }
    const Presentation::Slide slide = slides[size_t(index)];
    const bool hasSteps = m_isNewer && slide.steps > 0;
    m_endState.cancel();
    if (!m_isNewer && slide.animations > 0) {
        m_endState = m_settings.scheduler.after(600ms, [this, index, slide] {
            if (m_position.slide == index) // nobody else has turned it meanwhile
                announce({index, slide.lastFrame, 0, slide.animations});
        });
    }
    announce({index, 0, hasSteps ? 1 : 0, hasSteps ? slide.steps : 0});
}

void SlideLoadContainerMob::forgetPick() { m_picked.reset(); }

void SlideLoadContainerMob::announce(const Position& position)
{
    showSlide(position);
    raise<slides::SlideChange>();
}

void SlideLoadContainerMob::loadAgain()
{
    if (std::exchange(m_hasFailed, false))
        m_reader.start();
    if (m_isRead) {
        loadSlide();
        return;
    }
    m_isLoading = true;
    emit changed();
}

void SlideLoadContainerMob::setWorkspaceInUse(bool inUse)
{
    if (m_inUse == inUse)
        return;
    m_inUse = inUse;
    emit changed();
    if (const auto picked = m_picked; picked && !inUse)
        pickSlide(*picked);
}

QString SlideLoadContainerMob::slideTabTextBox() const
{
    return QString::number(m_position.slide + 1) + " / "_L1 + QString::number(m_reader.slideCount());
}

QStringList SlideLoadContainerMob::slides() const
{
    QStringList list;
    for (const Presentation::Slide& slide : m_reader.presentation().slides)
        list.append(QString::number(list.size() + 1) + ". "_L1 + slide.title);
    return list;
}
