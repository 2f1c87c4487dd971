/*
 * Plays a tab's records onto a canvas of ground, shapes and pointers, and keeps track of the part
 * of it that is seen. Records merely change state; refresh brings that state to the canvas,
 * whether the time moved, the view changed or content arrived. A tab must be opened before its
 * records are applied, since paper, colour and earlier shapes are set there. While content loads,
 * the board holds the playback's gate for a limited time. What the view shows besides the canvas
 * is compared with what it was last told, so it hears of real changes only.
 */
#include "recording/board/recordedboard.h"

#include "base/schedulerworker.h"
#include "drawing/figures.h"
#include "shell/texts.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr qint64 pictureMemory = 128 << 20;
constexpr auto longestWait = 10s; // for a slide or a page; on a slow network it still comes later

// Not films, the chat, a shared screen, nor what concerns the whole tab.
bool isShape(const QString& kind)
{
    // A kind that isn't listed here counts as a shape, so a new kind of record that draws nothing
    // on the board has to be added.
    static const QSet<QString> others{u"rn"_s,      u"screen"_s,      u"lv"_s,   u"chat"_s,
                                      u"vPlayer"_s, u"yPlayer"_s,     u"mp"_s,   u"cc"_s,
                                      u"g"_s,       u"slideChange"_s, u"scrl"_s, u"p"_s};
    return !others.contains(kind);
}

} // namespace

RecordedBoard::RecordedBoard(Playback& playback)
    : m_playback(playback), m_pictures(playback.platform.scheduler, playback.platform.http, {},
                                       workerFor(playback.platform.scheduler), pictureMemory),
      m_sources{m_pictures, playback.configuration.jpgPictures, playback.configuration.pngPictures}
{
    m_canvas->takesInput = m_canvas->childrenTakeInput = false; // nobody writes in what is over
    // RecordedShapes keeps the first and the last child in place and lays the shapes between them,
    // so both must be there, in this order, before anything is shown.
    m_canvas->setChildren({m_ground, m_pointers.layer()});
    // Whether the text about late content is shown depends on the gate, so the view is told again
    // when that changes.
    m_playback.gate.on<ReadinessGate::Changed>(m_life, [this] { tellView(); });
}

void RecordedBoard::open(const Tab& tab)
{
    m_shapes.clear();
    m_pointers.clear();
    openContent(tab);
    // Size and area come from the content, which therefore has to be opened first. The shapes need
    // the paper before the earlier records below reach them.
    m_paper = {paperSize(), tab.isScaled};
    m_area = area();
    m_shapes.setPaper(m_paper);
    m_colour = tab.text("c").isEmpty() ? 0xFFFFFF : EventRecord(tab.node).number("c");
    m_hasGrid = false;
    m_isGroundNew = true;
    m_seen.begin();
    // Nobody draws any more in what lay there already.
    for (const EventRecord& record : m_playback.previousContent(tab)) {
        // Pointers and unfinished strokes are passed over. This calls change and not apply, so
        // that old shapes don't pull the view after them.
        if (record.kind() != "p"_L1 && !RecordedShapes::isGrowing(record))
            change(record);
    }
}

// A jump within a tab doesn't load its slides or pages anew.
void RecordedBoard::openContent(const Tab& tab)
{
    // A plain board has no content, so make is asked again on each opening and gives none again.
    if (!m_content || tab.source != m_source) {
        dropContent();
        m_content = TabContent::make(m_playback, tab);
        if (m_content)
            m_content->onChanged = [this] { refresh(); };
    }
    m_source = tab.source;
    beginAnew();
    if (m_content)
        m_content->open(tab);
}

void RecordedBoard::beginAnew()
{
    if (m_content)
        m_content->beginAnew();
}

void RecordedBoard::apply(const EventRecord& record)
{
    change(record);
    followShape(record);
}

void RecordedBoard::change(const EventRecord& record)
{
    const QString& kind = record.kind();
    if (kind == "cc"_L1) {
        m_colour = record.number("c");
        m_isGroundNew = true;
    } else if (kind == "g"_L1) {
        m_hasGrid = record.text("h") == "true"_L1;
        m_isGroundNew = true;
    } else if (kind == "slideChange"_L1 || kind == "scrl"_L1) {
        if (m_content)
            m_content->apply(record);
        const bool hasPages = m_content && m_content->stride() > 0;
        // A record with no "sld", or with -1, turns no page. Otherwise page 0 becomes 1, and an
        // "sx" of 1.2 becomes 1.
        if (kind == "scrl"_L1 && hasPages && record.whole("sld", -1) != -1)
            m_seen.turnTo(std::max(1, record.whole("sld")),
                          {std::clamp(record.number("sx"), 0., 1.), std::clamp(record.number("sy"), 0., 1.)});
    } else if (kind == "p"_L1) {
        // There is a place only when the pointer moved, not when it appeared, tapped or was
        // hidden.
        if (const auto place = m_pointers.handlePointer(record, m_paper))
            m_seen.bringShapeToView(*place);
    } else if (isShape(kind)) {
        m_shapes.apply(record);
    }
}

// A member of a group tells its place within that.
void RecordedBoard::followShape(const EventRecord& record)
{
    if (m_paper.isScaled || record.has("d") || !isShape(record.kind()) || record.kind() == "textLanguage"_L1)
        return; // a slide is seen whole
    if (RecordedShapes::isGrowing(record)) {
        // The view goes to where a stroke begins; the points that follow don't move it.
        if (record.text("a") == "f"_L1)
            m_seen.bringShapeToView(m_paper.pointOf(record));
    } else if (RecordedShapes::groupOf(record).isEmpty()) {
        m_seen.bringShapeToView(m_paper.centreOf(record));
    }
}

void RecordedBoard::show(Time now)
{
    // Kept for refresh, which also runs when no new time is given and needs one for the tap rings.
    m_now = now;
    refresh();
}

// Also when a slide or page has come: in a moment that stands still nobody else asks for it.
void RecordedBoard::refresh()
{
    // A call from within is dropped, as the pass under way goes on to show the content's state.
    // The flag is cleared near the end, so a return added in between would stop every later
    // refresh.
    if (std::exchange(m_isShowing, true))
        return; // content tells what it does while it is told
    if (m_content)
        m_content->show();
    // Comes before the shapes are shown, because a new paper size makes them drop their nodes and
    // build them again.
    layOut();
    m_shapes.showSlideShapes(m_content ? m_content->slide() : std::nullopt);
    m_shapes.show();
    m_pointers.show(m_now, m_paper);
    const bool isLaidOut = !m_content || m_content->isLaidOut();
    // Until the content knows its size, a place to scroll to can't be worked out, so following
    // waits.
    if (isLaidOut && m_seen.follow(sheet()))
        emit scrolled();
    // From the view back to the paper: a corner at (0, 600) with a zoom of 0.5 and an area that
    // starts at (0, 0) is (0, 1200), and a view 800 high covers 1600.
    if (m_content)
        m_content->showPart({m_seen.corner() / zoom() + m_area.topLeft(), m_seen.size() / zoom()});
    m_isShowing = false;
    tell();
}

SeenPart::Sheet RecordedBoard::sheet() const
{
    const double zoom = this->zoom();
    // All in the view's measure. An area that starts at (-100, 0) with a zoom of 0.5 puts the
    // paper at (50, 0).
    return {.size = contentSize(),
            .zoom = zoom,
            .paper = {-m_area.topLeft() * zoom, m_paper.size * zoom},
            .stride = m_content ? m_content->stride() * zoom : 0,
            .rise = m_content ? m_content->rise() * zoom : 0};
}

void RecordedBoard::layOut()
{
    const Paper paper{paperSize(), m_paper.isScaled};
    // Adds to the flag and doesn't set it, since a new colour or grid may already have asked for
    // new ground.
    m_isGroundNew |= paper != m_paper || area() != m_area;
    m_paper = paper;
    m_area = area();
    m_shapes.setPaper(paper);
    if (std::exchange(m_isGroundNew, false))
        drawGround();
    // The room left over, never below zero: 800 of content in a view of 1000 leaves 200, so it
    // starts at 100. Larger content starts at 0 and is scrolled.
    const QSizeF beside = (m_seen.size() - contentSize()).expandedTo({0, 0});
    m_canvas->setScale(zoom(), zoom());
    const QPointF corner(std::floor(beside.width() / 2), isOnStage() ? std::floor(beside.height() / 2) : 0);
    m_canvas->setPosition(corner - m_area.topLeft() * zoom());
}

void RecordedBoard::drawGround()
{
    const auto background = std::make_shared<display::Node>(u"bkRect"_s);
    const auto grid = std::make_shared<display::Node>(u"gridSprite"_s);
    QPainterPath paper;
    paper.addRect(m_area);
    background->draw(display::Figure{paper, {}, display::colour(m_colour)});
    if (m_hasGrid) {
        for (const display::Operation& lines : drawing::boardGrid(m_paper.size))
            grid->draw(lines);
    }
    std::vector<display::NodePtr> layers{background, grid};
    // Between background and grid, so that the background doesn't cover the picture and the grid
    // lies over it.
    if (m_content)
        layers.insert(layers.begin() + 1, m_content->picture());
    m_ground->setChildren(std::move(layers));
}

void RecordedBoard::tell()
{
    const bool isLoading = m_content && m_content->isLoading();
    // Being late is forgotten only when nothing loads and nothing failed. Until then, further
    // slides don't hold the gate again.
    if (!isLoading && !(m_content && !m_content->problem().isEmpty()))
        m_isLate = false;
    tellView();
    waitForContent(isLoading); // last: the clock may start
}

void RecordedBoard::tellView()
{
    QString problem = m_content ? m_content->problem() : QString();
    const bool goesOn = !m_playback.gate.isHeld(); // by somebody else, such as a lost connection
    if (m_content && m_content->isLoading() && m_isLate && goesOn)
        problem = Texts::bundle().text(u"contentLate"_s);
    const View view{contentSize(), isOnStage(), hasPages(), problem,
                    m_content ? m_content->controls() : nullptr};
    // The new view is stored before the signal, because those who hear it read problem and
    // controls from m_view.
    if (std::exchange(m_view, view) != view)
        emit changed();
}

// A host that stays silent holds the class up once, not again for each slide.
void RecordedBoard::waitForContent(bool isLoading)
{
    const bool waits = isLoading && !m_isLate;
    // A clock that runs is left alone; otherwise each refresh would start the wait afresh.
    if (waits == bool(m_loading))
        return;
    if (waits) {
        m_patience = m_playback.platform.scheduler.after(longestWait, [this] {
            // With this set, tell finds that it no longer waits and releases the gate, so the
            // class goes on while the content still loads.
            m_isLate = true;
            tell();
        });
        m_loading = m_playback.gate.hold(ReadinessGate::Content);
    } else {
        m_patience.cancel();
        m_loading.release();
    }
}

QSizeF RecordedBoard::paperSize() const { return m_content ? m_content->paperSize() : QSizeF(1600, 1600); }

double RecordedBoard::zoomIn(const QSizeF& view) const
{
    // A view with no size yet gets 1, as a zoom of 0 would be divided by in refresh.
    return m_content && !view.isEmpty() ? m_content->zoom(view) : 1;
}

void RecordedBoard::viewChanged(qreal x, qreal y, qreal width, qreal height)
{
    const QSizeF size(width, height), sizeBefore = m_seen.size();
    const double zoomBefore = zoom(), zoomNow = zoomIn(size);
    const bool isAsBefore = size == sizeBefore || (zoomNow == zoomBefore && !hasPages());
    if (isAsBefore || sizeBefore.isEmpty()) {
        m_seen.moveTo({x, y}, size);
    } else { // the tablet was turned, or there is more room beside the speakers
        // The position is taken in at the old size first. Then resize gets the area at both zooms:
        // 1600 wide at 0.5 and 1 is 800 and 1600.
        m_seen.moveTo({x, y}, sizeBefore);
        m_seen.resize(size, m_area.size() * zoomBefore, m_area.size() * zoomNow);
        emit scrolled();
    }
    if (m_content)
        m_content->lookAt(m_seen.corner().y() / zoomNow);
    refresh();
}

// Whatever shows its controls lets go of them first.
void RecordedBoard::dropContent()
{
    // The signal must go out with the pointer already null and the content still alive, so that no
    // view keeps controls that are gone.
    m_view.controls = nullptr;
    emit changed();
    m_content.reset();
}

void RecordedBoard::close()
{
    // m_source may stay as it is: without content, openContent makes it anew even for the same
    // source.
    dropContent();
    m_patience.cancel();
    m_loading.release();
}

} // namespace recording
