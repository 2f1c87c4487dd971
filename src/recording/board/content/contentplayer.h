#pragma once

#include "content/documents/sparkcontentplayer.h"
#include "recording/board/content/tabcontent.h"

namespace recording {

// The pages of a document, in one column. Its player is that of the class.
class ContentPlayer final : public TabContent
{
public:
    ContentPlayer(Playback& playback, const Tab& tab);

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show() override;

    display::NodePtr picture() const override { return m_pages.column(); }
    QSizeF paperSize() const override;
    QRectF area() const override;
    double zoom(QSizeF view) const override;
    bool isLaidOut() const override { return m_pages.getTotalSlides() > 0; }
    double stride() const override { return m_pages.stride(); }
    double rise() const override;
    void showPart(const QRectF& seen) override { m_pages.layOnTop(seen.top(), seen.height()); }
    void lookAt(double top) override;
    bool isLoading() const override;
    QString problem() const override;

    static PageLayout olderLayout(QSizeF firstPage); // of recordings that don't say that they are zoomed

private:
    double paperWidth() const { return isContentZoom ? 880 : 1600; }
    int classPage() const { return std::min(m_page, m_pages.getTotalSlides()); }

    const bool isContentZoom;
    const QString m_address;
    SparkContentPlayer m_pages;
    int m_page = 1;
    bool m_isTurned = false;  // since it was shown; people may scroll to other pages
    bool m_isAwaited = false; // the page to which the class turned
    double m_zoom = 1;
    int m_angle = 0, m_shownAngle = 0; // of all pages
    Lifetime m_life;
};

} // namespace recording
