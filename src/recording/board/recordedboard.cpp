#include "recording/board/recordedboard.h"

#include "base/schedulerworker.h"
#include "drawing/figures.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr qint64 pictureMemory = 128 << 20;

bool isForOthers(const QString& kind) // films, the chat, a shared screen …
{
    static const QSet<QString> kinds{u"rn"_s,      u"screen"_s,  u"lv"_s, u"chat"_s,
                                     u"vPlayer"_s, u"yPlayer"_s, u"mp"_s};
    return kinds.contains(kind);
}

} // namespace

RecordedBoard::RecordedBoard(Playback& playback)
    : m_playback(playback),
      m_pictures(playback.platform.http, {}, workerFor(playback.platform.scheduler), pictureMemory),
      m_sources{m_pictures, playback.configuration.jpgPictures, playback.configuration.pngPictures}
{
    m_canvas->takesInput = m_canvas->childrenTakeInput = false; // nobody writes in what is over
    m_ground->setChildren({m_background, m_grid});
    m_canvas->setChildren({m_ground, m_pointers.layer()});
}

void RecordedBoard::open(const Tab& tab)
{
    m_shapes.clear();
    m_pointers.clear();
    m_paper = {};
    m_shapes.setPaper(m_paper);
    setBackground(tab.has("c") ? EventRecord(tab.node).number("c") : 0xFFFFFF);
    createGridOnWorkspace(false);
    loadPrevious(tab.previousContent);
    scrollTo({});
    emit changed();
}

// What lay on the tab already. Nobody draws in it any more.
void RecordedBoard::loadPrevious(const QString& document)
{
    for (const EventRecord& record : EventRecord::readAll(m_playback.documents.value(document))) {
        if (record.kind() != "p"_L1 && !RecordedShapes::isGrowing(record))
            apply(record);
    }
}

void RecordedBoard::apply(const EventRecord& record)
{
    const QString& kind = record.kind();
    if (kind == "cc"_L1) {
        setBackground(record.number("c"));
    } else if (kind == "g"_L1) {
        createGridOnWorkspace(record.text("h") == "true"_L1);
    } else if (kind == "p"_L1) {
        if (const auto place = m_pointers.handlePointer(record, m_paper))
            bringShapeToView(*place);
    } else if (!isForOthers(kind)) {
        m_shapes.apply(record);
        followShape(record);
    }
}

void RecordedBoard::show(Time now)
{
    m_shapes.show();
    m_pointers.show(now, m_paper);
    if (std::exchange(m_isScrolled, false))
        emit scrolled();
}

void RecordedBoard::setBackground(double colour)
{
    QPainterPath canvas;
    canvas.addRect({{}, m_paper.size});
    m_background->clearDrawing();
    m_background->draw(display::Figure{canvas, {}, display::colour(colour)});
}

void RecordedBoard::createGridOnWorkspace(bool isOn)
{
    m_grid->clearDrawing();
    if (!isOn)
        return;
    for (const display::Operation& lines : drawing::boardGrid(m_paper.size))
        m_grid->draw(lines);
}

void RecordedBoard::followShape(const EventRecord& record)
{
    if (record.has("d") || record.has("g") || record.kind() == "textLanguage"_L1)
        return;
    if (!RecordedShapes::isGrowing(record))
        bringShapeToView(m_paper.centreOf(record));
    else if (record.text("a") == "f"_L1)
        bringShapeToView(m_paper.pointOf(record));
}

// Of a board that is larger than the screen people see the part where something happens.
void RecordedBoard::bringShapeToView(QPointF point)
{
    if (m_paper.isScaled)
        return;
    const auto follow = [](double start, double length, double place) {
        constexpr double margin = 50;
        return place < start || place > start + length ? place - margin : start;
    };
    scrollTo(
        {follow(m_scroll.x(), m_view.width(), point.x()), follow(m_scroll.y(), m_view.height(), point.y())});
}

void RecordedBoard::scrollTo(QPointF corner)
{
    const QSizeF beyond = (contentSize() - m_view).expandedTo({0, 0});
    corner = {std::clamp(corner.x(), 0.0, beyond.width()), std::clamp(corner.y(), 0.0, beyond.height())};
    m_isScrolled |= corner != m_scroll;
    m_scroll = corner;
}

void RecordedBoard::viewChanged(qreal x, qreal y, qreal width, qreal height)
{
    m_scroll = {x, y};
    m_view = {width, height};
}

} // namespace recording
