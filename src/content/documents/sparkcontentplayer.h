#pragma once

#include "content/documents/events.h"
#include "content/documents/slidecontcomponent.h"

#include <QHash>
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

// Plays a document: a column of pages, of which only those around the current one are loaded. Scrolling,
// zooming and what the class shares of both belong to whoever shows the column.
class SparkContentPlayer final : public EventTarget
{
public:
    explicit SparkContentPlayer(const PlayerSettings& settings,
                                PageLayout::Rule layout = PageLayout::forWideRooms);

    const display::NodePtr& column() const { return m_column; }
    void loadXml(const QString& address);
    void loadAgain(); // whatever could not be had
    const QString& address() const { return m_address; }

    int getTotalSlides() const { return int(m_pages.size()); }
    int getCurrentPlayingSlide() const { return m_current; }
    QSizeF pageSize() const { return m_layout.page; }
    double stride() const { return m_layout.page.height() + m_layout.gap; } // from one page's top to the next
    double length() const; // of the column; what the class sees of it is told as a part of this
    bool getPlayerError() const { return m_isPlayerError; } // there are no pages, or not yet
    bool hasFailed() const { return m_hasFailed; }          // and none will come by themselves
    bool isPageMissing() const;                             // the current one
    bool isPageLoading(int page) const;

    void loadPageNo(int page);
    void rotateSlide(int page, double from, double to, bool atOnce);

    static constexpr int memorySize = 6; // pages that stay loaded
    QString waitingText; // below the number of a page whose picture has not come; set before loadXml()

private:
    struct Turn
    {
        std::shared_ptr<SlideContComponent> page;
        double from, to;
        Scheduler::Duration start;
    };
    void readPages(const HttpReply& reply);
    void measureFirstPage();
    void layOut(QSizeF firstPage);
    void load(int page);
    void fail(const QString& message);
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
    bool m_isPlayerError = false;
    bool m_hasFailed = false;

    FileRequest m_list;
    PictureRequest m_first;
    std::vector<Turn> m_turns;
    Timer m_turning;
};
