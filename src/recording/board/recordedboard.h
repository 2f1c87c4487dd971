#pragma once

#include "display/treeitem.h"
#include "drawing/picturecache.h"
#include "recording/board/recordedpointers.h"
#include "recording/board/recordedshapes.h"
#include "recording/playback/playback.h"
#include "recording/playback/track.h"

#include <QtQml/qqmlregistration.h>

namespace recording {

// The whiteboard of a past class: what lay on it at the moment that is shown.
class RecordedBoard final : public QObject, public Track
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a player has one")
    Q_PROPERTY(display::Tree canvas READ canvas CONSTANT)
    Q_PROPERTY(QSizeF contentSize READ contentSize NOTIFY changed) // as large as it is shown
    Q_PROPERTY(QPointF scrollPosition READ scrollPosition NOTIFY scrolled)
public:
    explicit RecordedBoard(Playback& playback);

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show(Time now) override;
    QString describe() const override { return m_canvas->describe(); }

    display::Tree canvas() const { return {m_canvas}; }
    QSizeF contentSize() const { return m_paper.size; }
    QPointF scrollPosition() const { return m_scroll; }
    Q_INVOKABLE void viewChanged(qreal x, qreal y, qreal width, qreal height); // by hand, or another window

signals:
    void changed();
    void scrolled();

private:
    void loadPrevious(const QString& document);
    void createGridOnWorkspace(bool isOn);
    void setBackground(double colour);
    void followShape(const EventRecord& record);
    void bringShapeToView(QPointF point);
    void scrollTo(QPointF corner);

    Playback& m_playback;
    PictureCache m_pictures;
    const PictureSources m_sources;
    Paper m_paper;
    display::NodePtr m_canvas = std::make_shared<display::Node>(QStringLiteral("workspace"));
    display::NodePtr m_ground = std::make_shared<display::Node>(QStringLiteral("ground"));
    display::NodePtr m_background = std::make_shared<display::Node>(QStringLiteral("bkRect"));
    display::NodePtr m_grid = std::make_shared<display::Node>(QStringLiteral("gridSprite"));
    RecordedShapes m_shapes{*m_canvas, m_sources};
    RecordedPointers m_pointers;

    // The part of the canvas that is seen. Records bring into it what they draw.
    QPointF m_scroll;
    QSizeF m_view;
    bool m_isScrolled = false; // since the last show()
};

} // namespace recording
