#pragma once

#include "recording/board/allshapes.h"

#include <unordered_map>

namespace recording {

// The shapes, strokes and texts of a tab: of each name what was recorded last. Records only change what is
// known, so that thousands can be passed over; show() builds what is to be seen.
//
// Shapes lie on the canvas between its lowest child, the ground, and its highest, the pointers.
class RecordedShapes
{
public:
    RecordedShapes(display::Node& canvas, const PictureSources& pictures, Scheduler& time)
        : m_canvas(canvas), m_pictures(pictures), m_texts(std::make_shared<text::TextTurns>(time))
    {}

    void clear();
    void setPaper(const Paper& paper);
    void showSlideShapes(std::optional<int> slide); // nothing: there are no slides, and all shapes show
    void apply(const EventRecord& record);
    void show();

    static bool isGrowing(const EventRecord& record);  // a point of a stroke that somebody is drawing
    static QString groupOf(const EventRecord& record); // empty when it is in none

private:
    struct Element
    {
        EventRecord record;
        std::vector<QPointF> stroke;  // points of one that somebody is drawing; on a slide parts of it
        QString group;                // empty: it lies on the canvas
        std::vector<QString> members; // of a group; some may have left it
        qint64 order = 0;             // of its latest record
        qint64 builtOrder = 0;        // of the record that the node shows
        qint64 rank = 0;              // the higher one lies above
        qint64 placedRank = 0;        // by which the node lies among the others
        display::NodePtr node;
    };
    using Elements = std::unordered_map<QString, Element>;

    void draw(const EventRecord& record);
    void put(const EventRecord& record, const QString& group, std::vector<QPointF> stroke = {});
    qint64 rankOf(const EventRecord& record);
    void remove(const QString& name);
    void forget(Elements::iterator element);
    void changed(const Element& element);

    void layOutAnew();
    void place(Element& element);
    const display::NodePtr& build(Element& element);
    void lengthen(Element& element);
    bool isOnSlide(const QString& name) const;

    display::Node& m_canvas;
    const PictureSources& m_pictures;
    const std::shared_ptr<text::TextTurns> m_texts; // nodes may be painted once more when this has gone
    Paper m_paper;
    std::optional<int> m_slide;
    Elements m_elements;
    struct Place
    {
        double index = 0; // in the pile, as the latest record told it
        qint64 rank = 0;
    };
    std::unordered_map<QString, Place> m_places; // also of what was removed and may come back
    qint64 m_lastOrder = 0;

    // Since the last show().
    struct Change
    {
        QString name;
        qint64 order; // others that came later replace it
    };
    std::vector<Change> m_changes;
    std::vector<display::NodePtr> m_gone;
    bool m_isNew = false; // everything has changed
};

} // namespace recording
