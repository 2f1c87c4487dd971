#include "skins/skintable.h"

#include <QMap>

#include <array>

using namespace Qt::StringLiterals;

namespace {

using enum SkinTable::State;

// A skin as the table below writes it: one picture for all states, then what some of them change.
class Skin
{
public:
    using States = std::initializer_list<SkinTable::State>;

    Skin() = default; // a face without pictures: see skinface.cpp
    Skin(const QString& sheet, const QString& picture) : m_sheet(sheet)
    {
        for (SkinLook& look : m_looks)
            look.pictures = {sheet + picture};
    }

    const SkinLook& in(SkinTable::State state) const { return m_looks[state]; }

    Skin& show(const QString& picture, States states)
    {
        for (const auto state : states)
            m_looks[state].pictures = {m_sheet + picture};
        return *this;
    }
    Skin& fade(States states)
    {
        for (const auto state : states)
            m_looks[state].opacity = 0.5;
        return *this;
    }
    Skin& wait(States states)
    {
        for (const auto state : states)
            m_looks[state].busy = true;
        return *this;
    }

private:
    QString m_sheet;
    std::array<SkinLook, DisabledAndSelected + 1> m_looks;
};

Skin player(const QString& picture)
{
    return Skin(u"VCRecIcons/"_s, picture).fade({Disabled, DisabledAndSelected});
}
Skin player(const QString& picture, const QString& whileSelected)
{
    return player(picture).show(whileSelected,
                                {UpAndSelected, OverAndSelected, DownAndSelected, DisabledAndSelected});
}
Skin media(const QString& picture) { return Skin(u"MediaPlayer/"_s, picture); }

const QMap<QString, Skin>& table()
{
    static const QMap<QString, Skin> skins{
        {u"BtnBlueSkin"_s, Skin().fade({Disabled}).wait({Disabled})},
        {u"BtnGreenSkin"_s, Skin().fade({Disabled}).wait({Disabled})},
        {u"BttnIpadAlertSkin"_s, Skin().fade({Disabled})},
        {u"BtnDefaultSkin"_s, Skin().fade({Disabled})},
        {u"ButtonSkin"_s, Skin().fade({Disabled})},
        {u"PreviousChatBtnSkin"_s, Skin().fade({Disabled})},
        {u"FirstBtnBarSkin"_s, Skin().fade({Disabled})},
        {u"MiddleBtnBarSkin"_s, Skin().fade({Disabled})},
        {u"LastBtnSkin"_s, Skin().fade({Disabled})},
        {u"ChkBoxSkin"_s, Skin()}, // looks the same while it is disabled

        // The player of past classes. Its pictures and those of the media player are drawn for a dark bar.
        {u"PlayPauseButtonSkin"_s, player(u"mcPlay"_s, u"mcPause"_s)},
        {u"MuteUnmuteButtonSkin"_s, player(u"mcAudio"_s, u"mcAudioMute"_s)},
        {u"ChatButtonSkin"_s, player(u"mcChatShown"_s, u"mcChatHidden"_s)},
        {u"VideoButtonSkin"_s, player(u"mcVideoShown"_s, u"mcVideoHidden"_s)},
        {u"ReplayButtonSkin"_s, player(u"mcReplayBtn"_s)},
        {u"SliderThumbSkin"_s,
         Skin(u"VCRecIcons/"_s, u"mcSeekBtn"_s).show(u"mcSeekBtnDisable"_s, {Disabled})},

        {u"SLiderThumbSkin"_s, media(u"mcSeekBtn"_s).show(u"mcSeekBtnDisable"_s, {Disabled})},
        {u"MaxRestoreBttnSkin"_s, media(u"mcFullscreen"_s)
                                      .show(u"mcFullscreenHover"_s, {Down})
                                      .show(u"mcRestore"_s, {UpAndSelected})
                                      .show(u"mcRestoreHover"_s, {DownAndSelected})
                                      .fade({Disabled, DisabledAndSelected})},
    };
    return skins;
}

} // namespace

SkinTable::State SkinTable::stateOf(bool enabled, bool down, bool selected)
{
    const State state = !enabled ? Disabled : down ? Down : Up;
    return selected ? State(state + UpAndSelected) : state;
}

SkinLook SkinTable::look(const QString& skin, State state)
{
    const auto found = table().constFind(skin);
    return found == table().cend() ? SkinLook() : found->in(state);
}

QStringList SkinTable::skins() { return table().keys(); }
