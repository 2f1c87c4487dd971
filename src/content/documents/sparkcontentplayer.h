#pragma once

#include "base/growingpause.h"
#include "content/documents/events.h"
#include "content/documents/slidecontcomponent.h"
#include "content/events.h"

#include <QHash>
#include <QSet>
#include <QStringList>

// How large the pages of a document are laid out, and how far apart. All are as large as the first one, so
// that everybody finds a page at the same place.
struct PageLayout
{
    QSizeF page;
    double gap = 5;

    using Rule = PageLayout (*)(QSizeF firstPage);
    static PageLayout forWideRooms(QSizeF firstPage); // pages that lie are made narrower
};

// Plays a document: a column of pages, of which only those around the current one are loaded. What can't be
// had is tried again by itself. Scrolling, zooming and what the class shares of both belong to whoever shows
// the column.
class SparkContentPlayer final : public EventTarget
{
public:
    explicit SparkContentPlayer(const PlayerSettings& settings,
                                PageLayout::Rule layout = PageLayout::forWideRooms);

    const display::NodePtr& column() const { return m_column; }
    void loadXml(const QString& address);
    void loadAgain(); // at once, whatever could not be had
    const QString& address() const { return m_address; }

    int getTotalSlides() const { return int(m_pages.size()); }
    int getCurrentPlayingSlide() const { return m_current; }
    QSizeF pageSize() const { return m_layout.page; }
    double stride() const { return m_layout.page.height() + m_layout.gap; } // from one page's top to the next
    double length() const;        // of the column; what the class sees of it is told as a part of this
    QRectF boxOf(int page) const; // on the column, as it was turned
    QRectF area() const;          // of all pages; those that were turned can reach beyond its ends
    bool getPlayerError() const { return m_isPlayerError; } // there are no pages, or not yet
    bool hasFailed() const { return m_hasFailed; }          // they could not be had so far
    bool isPageMissing() const;                             // the current one
    bool isPageLoading(int page) const;

    void loadPageNo(int page);
    void rotateSlide(int page, double from, double to, bool atOnce);
    void layOnTop(double top, double height); // the page that people read, who see this part of the column

    static constexpr int memorySize = 6; // pages that stay loaded
    QString waitingText; // below the number of a page whose picture has not come; set before loadXml()

private:
    struct Turn
    {
        std::shared_ptr<SlideContComponent> page;
        double from, to;
        Scheduler::Duration start;
    };
    void readList();
    void readPages(const HttpReply& reply);
    void measureFirstPage();
    void layOut(QSizeF firstPage, const std::function<void(SlideContComponent&)>& fillFirst);
    template <class Event>
    void fail(const Event& event, bool mayComeLater = true);
    bool isHeld(int page) const;
    void loadNext();
    void pageIsDone(int page);
    void drop(int page);
    void tellIfAwaited(bool comesSlowly = false);
    const SlideContComponent* find(int page) const; // none until the pages stand
    void turnFurther();

    const PlayerSettings m_settings;
    display::NodePtr m_column = std::make_shared<display::Node>(QStringLiteral("PresentationPlayer"));
    QString m_address;
    QStringList m_addresses; // of the pages
    std::vector<std::shared_ptr<SlideContComponent>> m_pages;
    QHash<int, double> m_angles; // of pages that were turned, loaded or not
    const PageLayout::Rule m_layoutRule;
    PageLayout m_layout{{680, 880}};
    int m_current = 1;
    int m_onTop = 0; // 0 while the next page doesn't cover the one that people read
    bool m_isPlayerError = false;
    bool m_hasFailed = false;

    bool m_isSlow = false, m_wasSlow = false; // the line, by the last page; the page that comes now
    bool m_isAwaited = false;

    QSet<int> m_resting; // pages that are missing, until they are tried again
    GrowingPause m_pause;
    Timer m_again;

    FileRequest m_list;
    std::unique_ptr<PictureRequest> m_first; // page, until its size is known
    std::vector<Turn> m_turns;
    Timer m_turning;
};
