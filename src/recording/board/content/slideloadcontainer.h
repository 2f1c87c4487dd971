#pragma once

#include "recording/board/content/slidedeck.h"
#include "recording/board/content/slidemoviebridge.h"
#include "recording/board/content/tabcontent.h"

#include <list>

namespace recording {

// A presentation of the older form. Records tell what somebody did with it and where he began; which slide
// that leads to, the deck knows. People can go on and back by themselves until the class does something
// again.
class SlideLoadContainer final : public QObject, public TabContent
{
    Q_OBJECT
    Q_PROPERTY(QString place READ place NOTIFY changed)
    Q_PROPERTY(bool canGoBack READ canGoBack NOTIFY changed)
    Q_PROPERTY(bool canGoOn READ canGoOn NOTIFY changed)
    Q_PROPERTY(bool hasSound READ hasSound NOTIFY changed)
    Q_PROPERTY(bool isMuted READ isMuted NOTIFY changed)
    Q_PROPERTY(QString linkTip READ linkTip NOTIFY changed)
public:
    SlideLoadContainer(Playback& playback, const Tab& tab);

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show() override;

    display::NodePtr picture() const override { return m_picture; }
    QSizeF paperSize() const override { return m_deck ? m_deck->size : SlideDeck().size; }
    double zoom(QSizeF view) const override; // beside its controls
    std::optional<int> slide() const override { return m_shownSlide; }
    bool isLoading() const override;
    QString problem() const override;
    QObject* controls() override { return this; }

    Q_INVOKABLE void NextClickHandle() { turnTo(beyond(on)); } // to the next step or slide
    Q_INVOKABLE void PreviousClickHandle() { turnTo(beyond(back)); }
    Q_INVOKABLE void SoundOnOff();
    QString place() const; // among the slides
    bool canGoBack() const { return beyond(back).has_value(); }
    bool canGoOn() const { return beyond(on).has_value(); }
    bool hasSound() const { return hasSteps(); }
    bool isMuted() const { return m_isMuted; }
    QString linkTip() const { return m_slides.empty() ? QString() : m_slides.front().bridge->linkTip(); }

signals:
    void changed();

private:
    inline static const QString on = QStringLiteral("n"), back = QStringLiteral("p");
    struct Shown
    {
        int slide;
        std::unique_ptr<SlideMovieBridge> bridge;
    };
    void LoadSlides();
    void showPlace(const SlideDeck::Place& place);
    bool hasSteps() const { return !m_slides.empty() && !m_slides.front().bridge->isStill(); }
    std::optional<SlideDeck::Place> beyond(const QString& way) const;
    void turnTo(std::optional<SlideDeck::Place> place);
    SlideMovieBridge& bridgeOf(int slide, int frame);
    void slideLoaded();

    const PlayerSettings m_settings;
    const QString m_title, m_support, m_address, m_basePath;
    const bool m_isScaled;
    LocalChannel m_channel;
    FileRequest m_request;
    std::optional<SlideDeck> m_deck;
    bool m_isReading = false;

    SlideDeck::Action m_action;
    std::optional<SlideDeck::Place> m_ownPlace; // where this user went since
    std::optional<SlideDeck::Place> m_place;    // that is on show
    bool m_isMuted = false;
    int m_shownSlide = 0;
    std::list<Shown> m_slides; // the one on show comes first
    display::NodePtr m_picture = std::make_shared<display::Node>(QStringLiteral("pptPlayer"));
    Lifetime m_life;
};

} // namespace recording
