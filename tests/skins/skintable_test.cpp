#include "skins/ipadembededicon.h"
#include "skins/skinface.h"
#include "skins/skintable.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using enum SkinTable::State;

namespace {

constexpr SkinTable::State everyState[]{
    Up, Over, Down, Disabled, UpAndSelected, OverAndSelected, DownAndSelected, DisabledAndSelected};

// "mcPlay", "mcPlay 50%", "mcBtnSignOut busy": the pictures, how faint they are, and whether a wheel turns.
QString shown(const QString& skin, SkinTable::State state)
{
    const SkinLook look = SkinTable::look(skin, state);
    QStringList words;
    for (const QString& picture : look.pictures)
        words.append(picture.section(u'/', -1));
    if (look.opacity < 1)
        words.append(QString::number(100 * look.opacity) + u'%');
    if (look.busy)
        words.append(u"busy"_s);
    return words.join(u' ');
}

TEST(SkinTable, namesOnlyPicturesThatAreDrawn)
{
    EXPECT_FALSE(SkinTable::skins().isEmpty());
    for (const QString& skin : SkinTable::skins())
        for (const auto state : everyState) {
            const SkinLook look = SkinTable::look(skin, state);
            const bool isPainted =
                !SkinFace::of(skin, state).layers.isEmpty() || skin == "ColorPeletteSkin"_L1;
            EXPECT_EQ(look.pictures.isEmpty(), isPainted) << qPrintable(skin);
            for (const QString& picture : look.pictures)
                EXPECT_FALSE(IPadEmbededIcon::image(picture).isNull()) << qPrintable(picture);
        }
}

TEST(SkinTable, showsPushButtons)
{
    const struct
    {
        QString skin, up, over, down, disabled;
    } rows[] = {
        {u"CancelButtonSkin"_s, u"mcCancel"_s, u"mcCancel"_s, u"mcCancel"_s, u"mcCancelDisable"_s},
        {u"SignOutButtonSkin"_s, u"mcBtnSignOut"_s, u"mcBtnSignOut"_s, u"mcBtnSignOutHover"_s,
         u"mcBtnSignOut busy"_s},
        {u"SlideListButtonSkin"_s, u"mcSlidesList"_s, u"mcSlidesList"_s, u"mcSlidesListPress"_s,
         u"mcSlidesList 50%"_s},
        {u"sendChatStyle"_s, u"mcSendChat"_s, u"mcSendChatOver"_s, u"mcSendChatOver"_s,
         u"mcSendChatDisable"_s},
        {u"viewSessnEndBtn"_s, u"mcExitbtn"_s, u"mcExitbtn"_s, u"mcExitbtnHover"_s, u"mcExitbtn"_s},
        {u"PrivateChatButtonSkin"_s, u"mcPrivatechat"_s, u"mcPrivatechat"_s, u"mcPrivatechat"_s,
         u"mcPrivatechat"_s},
        {u"SessionTimeSkin"_s, u"mcTimeBtn"_s, u"mcTimeBtn"_s, u"mcTimeBtnHover"_s, u"mcTimeBtn"_s},
        {u"ReplayButtonSkin"_s, u"mcReplayBtn"_s, u"mcReplayBtn"_s, u"mcReplayBtn"_s, u"mcReplayBtn 50%"_s},
        {u"btnBlueStyle"_s, {}, {}, {}, u"50% busy"_s},
        {u"ColorPeletteSkin"_s, {}, {}, {}, u"40%"_s},
        {u"ChkBoxSkin"_s, {}, {}, {}, {}}, // not even disabled is it fainter
    };
    for (const auto& row : rows) {
        EXPECT_EQ(shown(row.skin, Up), row.up);
        EXPECT_EQ(shown(row.skin, Over), row.over);
        EXPECT_EQ(shown(row.skin, Down), row.down);
        EXPECT_EQ(shown(row.skin, Disabled), row.disabled);
    }
}

TEST(SkinTable, showsToggles)
{
    const struct
    {
        QString skin;
        QStringList pictures; // of everyState
    } rows[] = {
        {u"TogBttnVideoSkin"_s,
         {u"mcVideoActive"_s, u"mcVideoActive"_s, u"mcVideoActive"_s, u"mcVideoDisable 50%"_s,
          u"mcVideoPaused"_s, u"mcVideoActive"_s, u"mcVideoPaused"_s, u"mcVideoActive 50%"_s}},
        {u"TogBttnAudioSkin"_s,
         {u"mcAudioActive"_s, u"mcAudioActive"_s, u"mcAudioActive"_s, u"mcAudio 50%"_s, u"mcAudioMute"_s,
          u"mcAudioActive"_s, u"mcAudioMute"_s, u"mcAudioActive 50%"_s}},
        {u"TogBttnAttendeeListSkin"_s,
         {u"mcAttendeeBtn"_s, u"mcAttendeeBtn"_s, u"mcAttendeeBtnHover"_s, u"mcAttendeeBtn 50%"_s,
          u"mcAttendeeBtnActive"_s, u"mcAttendeeBtn"_s, u"mcAttendeeBtn"_s, u"mcAttendeeBtn 50%"_s}},
        {u"enaDisChatStyle"_s,
         {u"mcChatDisableAll"_s, u"mcChatDisableAll"_s, u"mcChatDisableAllOver"_s, u"mcChatDisableAll 50%"_s,
          u"mcChatEnableAll"_s, u"mcChatDisableAll"_s, u"mcChatEnableAllOver"_s, u"mcChatDisableAll 50%"_s}},
        {u"SlideListButtonSkin"_s,
         {u"mcSlidesList"_s, u"mcSlidesList"_s, u"mcSlidesListPress"_s, u"mcSlidesList 50%"_s,
          u"mcSlidesListPress"_s, u"mcSlidesList"_s, u"mcSlidesList"_s, u"mcSlidesList"_s}},
        {u"ShowHideButtonSkin"_s,
         {u"hideMyself"_s, u"hideMyself hideMyselfHover"_s, u"hideMyself"_s, u"hideMyself 50%"_s,
          u"showMyself"_s, u"showMyself showMyselfHover"_s, u"showMyself"_s, u"showMyself 50%"_s}},
        {u"WBPointerSkin"_s,
         {u"mcPointer"_s, u"mcPointer"_s, u"mcPointer"_s, u"mcPointer mcPointerDisable"_s,
          u"mcPointerHover"_s, u"mcPointer"_s, u"mcPointer"_s, u"mcPointer"_s}},
        {u"WBSelectComponentSkin"_s,
         {u"mcDrag"_s, u"mcDrag"_s, u"mcDrag"_s, u"mcDrag"_s, u"mcDragHover"_s, u"mcDrag"_s, u"mcDrag"_s,
          u"mcDrag"_s}},
        {u"PlayPauseButtonSkin"_s,
         {u"mcPlay"_s, u"mcPlay"_s, u"mcPlay"_s, u"mcPlay 50%"_s, u"mcPause"_s, u"mcPause"_s, u"mcPause"_s,
          u"mcPause 50%"_s}},
        {u"MaxRestoreBttnSkin"_s,
         {u"mcFullscreen"_s, u"mcFullscreen"_s, u"mcFullscreenHover"_s, u"mcFullscreen 50%"_s, u"mcRestore"_s,
          u"mcFullscreen"_s, u"mcRestoreHover"_s, u"mcFullscreen 50%"_s}},
    };
    for (const auto& row : rows)
        for (const auto state : everyState)
            EXPECT_EQ(shown(row.skin, state), row.pictures[state]) << qPrintable(row.skin) << " " << state;
}

TEST(SkinTable, knowsNoHover)
{
    EXPECT_EQ(SkinTable::stateOf(true, false, false), Up);
    EXPECT_EQ(SkinTable::stateOf(true, true, true), DownAndSelected);
    EXPECT_EQ(SkinTable::stateOf(false, true, true), DisabledAndSelected);
}

TEST(SkinTable, measuresCallOutsByTheDensityOfTheScreen)
{
    const auto dots = [](const QString& style, int dpi, int density) { // as the screen counts them
        const CallOutLook look = SkinTable::callOut(style, dpi);
        const double scale = density / 160.0;
        return QList<int>{qRound(look.arrowWidth * scale), qRound(look.arrowHeight * scale),
                          qRound(look.frame * scale)};
    };
    EXPECT_EQ(dots(u"callOutTabStyle"_s, 132, 160), (QList{22, 16, 6}));
    EXPECT_EQ(dots(u"callOutTabStyle"_s, 240, 240), (QList{38, 24, 9}));
    EXPECT_EQ(dots(u"ColorPalleteStyle"_s, 320, 320), (QList{72, 36, 9}));
    EXPECT_FALSE(SkinTable::callOut(u"callOutTabStyle"_s, 160).shadow);
    EXPECT_TRUE(SkinTable::callOut(u"ColorPalleteStyle"_s, 160).shadow);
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
