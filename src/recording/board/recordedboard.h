#pragma once

#include "display/treeitem.h"
#include "drawing/picturecache.h"
#include "recording/board/content/tabcontent.h"
#include "recording/board/recordedpointers.h"
#include "recording/board/recordedshapes.h"
#include "recording/board/seenpart.h"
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
    Q_PROPERTY(bool isOnStage READ isOnStage NOTIFY changed)             // slides have darkness around them
    Q_PROPERTY(bool hasPages READ hasPages NOTIFY changed)               // and pages white paper
    Q_PROPERTY(QString problem READ problem NOTIFY changed)              // why one can't be seen, for people
    Q_PROPERTY(QObject* slideControls READ slideControls NOTIFY changed) // of older slides only
public:
    explicit RecordedBoard(Playback& playback);

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show(Time now) override;
    void beginAnew() override;
    void close() override;
    QString describe() const override { return m_canvas->describe(); }

    display::Tree canvas() const { return {m_canvas}; }
    QSizeF contentSize() const { return (m_area.size() * zoom()).toSize(); }
    QPointF scrollPosition() const { return m_seen.corner(); }
    bool isOnStage() const { return m_content && m_content->slide(); }
    bool hasPages() const { return m_content && !m_content->slide(); }
    QString problem() const { return m_view.problem; }
    QObject* slideControls() const { return m_view.controls; }
    Q_INVOKABLE void viewChanged(qreal x, qreal y, qreal width, qreal height); // by hand, or another window

signals:
    void changed();
    void scrolled();

private:
    void openContent(const Tab& tab);
    void dropContent();
    void change(const EventRecord& record);
    void followShape(const EventRecord& record);
    void refresh();
    void layOut();
    void drawGround();
    void tell();
    void tellView();
    void waitForContent(bool isLoading);
    QSizeF paperSize() const;
    QRectF area() const { return m_content ? m_content->area() : QRectF({}, paperSize()); }
    SeenPart::Sheet sheet() const;
    double zoom() const { return zoomIn(m_seen.size()); }
    double zoomIn(const QSizeF& view) const;

    struct View // what its view has been told
    {
        QSizeF size;
        bool isOnStage = false;
        bool hasPages = false;
        QString problem;
        QObject* controls = nullptr;
        bool operator==(const View&) const = default;
    } m_view;

    Playback& m_playback;
    PictureCache m_pictures;
    const PictureSources m_sources;
    std::unique_ptr<TabContent> m_content; // none on a plain board
    QString m_source;                      // of the content
    ReadinessGate::Hold m_loading;
    bool m_isLate = false; // the class has gone on without the content
    Time m_now{0};
    bool m_isShowing = false;

    Paper m_paper;
    QRectF m_area; // of the paper and what reaches beyond it
    double m_colour = 0xFFFFFF;
    bool m_hasGrid = false;
    bool m_isGroundNew = true;
    SeenPart m_seen;
    display::NodePtr m_canvas = std::make_shared<display::Node>(QStringLiteral("workspace"));
    display::NodePtr m_ground = std::make_shared<display::Node>(QStringLiteral("ground"));
    RecordedShapes m_shapes{*m_canvas, m_sources, m_playback.platform.scheduler};
    RecordedPointers m_pointers;
    Timer m_patience;
    Lifetime m_life;
};

} // namespace recording
