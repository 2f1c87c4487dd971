/*
 * Chooses what lies beneath a tab's shapes from the tab's kind, its source and the session, and
 * gives the zoom at which a page is seen whole.
 */
#include "recording/board/content/tabcontent.h"

#include "recording/board/content/contentplayer.h"
#include "recording/board/content/slideloadcontainer.h"
#include "recording/board/content/slideloadcontainernew.h"

#include <algorithm>

namespace recording {

double TabContent::zoom(QSizeF view) const
{
    const QSizeF paper = paperSize();
    // The tighter side decides: paper of 1600 by 1200 in a view of 800 by 300 gets min(0.5, 0.25)
    // = 0.25.
    return std::min(view.width() / paper.width(), view.height() / paper.height());
}

std::unique_ptr<TabContent> TabContent::make(Playback& playback, const Tab& tab)
{
    if (tab.content == Tab::Board || tab.source.isEmpty())
        return nullptr;
    if (tab.content == Tab::Document)
        return std::make_unique<ContentPlayer>(playback, tab);
    if (!playback.session.hasNewerSlides)
        return std::make_unique<SlideLoadContainer>(playback, tab);
    return std::make_unique<SlideLoadContainerNew>(playback, tab);
}

} // namespace recording
