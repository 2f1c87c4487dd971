#pragma once

#include "content/slides/slideloadcontainermob.h"
#include "recording/board/content/tabcontent.h"

namespace recording {

// A presentation whose slides are pictures. Its player is that of the class; which slide it shows is said by
// the records.
class SlideLoadContainerNew final : public TabContent
{
public:
    SlideLoadContainerNew(Playback& playback, const Tab& tab);
    ~SlideLoadContainerNew() override { m_player.pptPlayerClear(); }

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show() override;

    display::NodePtr picture() const override { return m_player.picture(); }
    QSizeF paperSize() const override { return m_player.slideSize(); }
    std::optional<int> slide() const override { return m_shownSlide; }
    bool isLoading() const override { return m_player.isLoading(); }
    QString problem() const override;

private:
    void follow();
    bool isEmpty() const { return m_player.showSlideComp() && m_player.slideCount() == 0; }

    const QString m_title, m_support;
    SlideLoadContainerMob m_player;
    SlideLoadContainerMob::Position m_wanted;
    int m_shownSlide = 0;
    bool m_isBegun = false;
    Lifetime m_life;
};

} // namespace recording
