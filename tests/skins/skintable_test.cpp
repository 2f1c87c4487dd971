#include "skins/ipadembededicon.h"
#include "skins/skinface.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using enum SkinTable::State;

namespace {

constexpr SkinTable::State everyState[]{
    Up, Over, Down, Disabled, UpAndSelected, OverAndSelected, DownAndSelected, DisabledAndSelected};

void expectLooks(const QString& skin, const QList<SkinLook>& looks)
{
    for (const auto state : everyState) {
        const SkinLook look = SkinTable::look(skin, state);
        EXPECT_EQ(look.pictures, looks[state].pictures) << qPrintable(skin) << " " << state;
        EXPECT_EQ(look.opacity, looks[state].opacity) << qPrintable(skin) << " " << state;
        EXPECT_EQ(look.busy, looks[state].busy) << qPrintable(skin) << " " << state;
    }
}

TEST(SkinTable, namesOnlyPicturesThatAreDrawn)
{
    EXPECT_FALSE(SkinTable::skins().isEmpty());
    for (const QString& skin : SkinTable::skins())
        for (const auto state : everyState) {
            const SkinLook look = SkinTable::look(skin, state);
            EXPECT_NE(look.pictures.isEmpty(), SkinFace::of(skin, state).layers.isEmpty())
                << qPrintable(skin);
            for (const QString& picture : look.pictures)
                EXPECT_FALSE(IPadEmbededIcon::image(picture).isNull()) << qPrintable(picture);
        }
}

TEST(SkinTable, keepsThePictureOfAToggleWhateverHappensToIt)
{
    const SkinLook play{{u"VCRecIcons/mcPlay"_s}}, pause{{u"VCRecIcons/mcPause"_s}};
    const SkinLook fadedPlay{play.pictures, 0.5}, fadedPause{pause.pictures, 0.5};
    expectLooks(u"PlayPauseButtonSkin"_s, {play, play, play, fadedPlay, pause, pause, pause, fadedPause});
}

TEST(SkinTable, showsTheWayBackOnlyOfAWindowAtRest)
{
    const SkinLook widen{{u"MediaPlayer/mcFullscreen"_s}}, faded{widen.pictures, 0.5};
    expectLooks(u"MaxRestoreBttnSkin"_s, {widen,
                                          widen,
                                          {{u"MediaPlayer/mcFullscreenHover"_s}},
                                          faded, //
                                          {{u"MediaPlayer/mcRestore"_s}},
                                          widen,
                                          {{u"MediaPlayer/mcRestoreHover"_s}},
                                          faded});
}

TEST(SkinTable, knowsNoHover)
{
    EXPECT_EQ(SkinTable::stateOf(true, false, false), Up);
    EXPECT_EQ(SkinTable::stateOf(true, true, true), DownAndSelected);
    EXPECT_EQ(SkinTable::stateOf(false, true, true), DisabledAndSelected);
}

TEST(SliderSkin, takesValuesOnceASliderOfItsKindIsThere)
{
    SliderSkin& film = SliderSkin::speaker();
    film.setSliderValue(30);
    EXPECT_EQ(film.progress(), 0);
    film.measured();
    film.setSliderValue(30);
    film.setBufferSliderValue(120);
    EXPECT_EQ(film.progress(), 30);
    EXPECT_EQ(film.buffer(), 100);
    film.setSliderValue(0.0 / 0.0);
    EXPECT_EQ(film.progress(), 0);
    EXPECT_EQ(film.buffer(), 100);
}

TEST(SliderSkin, hasNoSecondBarForTheVolume)
{
    SliderSkin& volume = SliderSkin::volume();
    volume.measured();
    volume.setBufferSliderValue(50);
    EXPECT_EQ(volume.buffer(), 0);
}

} // namespace
