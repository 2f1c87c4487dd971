#pragma once

#include "recording/board/content/slidedeck.h"
#include "recording/board/content/slidemoviebridge.h"
#include "recording/board/content/tabcontent.h"

#include <list>

namespace recording {

// A presentation of the older form. Records tell what somebody did with it and where he began; which slide
// that leads to, the deck knows.
class SlideLoadContainer final : public TabContent
{
public:
    SlideLoadContainer(Playback& playback, const Tab& tab);

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show() override;

    display::NodePtr picture() const override { return m_picture; }
    QSizeF paperSize() const override { return m_deck ? m_deck->size : SlideDeck().size; }
    std::optional<int> slide() const override { return m_shownSlide; }
    bool isLoading() const override;
    QString problem() const override;

private:
    struct Shown
    {
        int slide;
        std::unique_ptr<SlideMovieBridge> bridge;
    };
    void LoadSlides();
    void showPlace(const SlideDeck::Place& place);
    SlideMovieBridge& bridgeOf(int slide, int frame);
    void slideLoaded();

    const PlayerSettings m_settings;
    const QString m_title, m_support, m_address, m_basePath;
    const bool m_isScaled;
    LocalChannel m_channel;
    FileRequest m_request;
    std::optional<SlideDeck> m_deck;
    bool m_isReading = false;
    bool m_triesAgain = true; // and the first time

    SlideDeck::Action m_action;
    std::optional<SlideDeck::Place> m_place; // that is on show
    int m_shownSlide = 0;
    std::list<Shown> m_slides; // the one on show comes first
    display::NodePtr m_picture = std::make_shared<display::Node>(QStringLiteral("pptPlayer"));
    Lifetime m_life;
};

} // namespace recording
