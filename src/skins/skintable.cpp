/*
 * Tells how each skin looks in each state: which pictures lie on one another, how opaque they are
 * and whether they are lit, turned or busy. The table is written as chains of calls on Skin, which
 * fill one look for each state; it is built on first use and only read after that. The flags of a
 * control become a state in stateOf(), and look() takes that state with a skin or style name,
 * which skinOf() translates before the table is searched. callOut() has its own measures and
 * doesn't use the table.
 */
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

    // For skins without pictures, such as the painted faces: every look keeps its defaults until a
    // call changes it.
    Skin() = default;
    // Keeps the folder because show() and cover() take bare names. The picture given here goes
    // into all states, so a chain has to name only those that differ.
    Skin(const QString& sheet, const QString& picture) : m_sheet(sheet)
    {
        for (SkinLook& look : m_looks)
            look.pictures = {sheet + picture};
    }

    const SkinLook& in(SkinTable::State state) const { return m_looks[state]; }

    // Replaces the whole list of pictures, so whatever cover() added earlier for the same state is
    // lost; show() has to come first. Returns the skin itself, so that calls can be chained.
    Skin& show(const QString& picture, States states)
    {
        for (const auto state : states)
            m_looks[state].pictures = {m_sheet + picture};
        return *this;
    }
    // For the state Over, ShowHideButtonSkin ends up with two pictures, hideMyself and then
    // hideMyselfHover.
    Skin& cover(const QString& picture, States states) // with another one, over what is there
    {
        for (const auto state : states)
            m_looks[state].pictures.append(m_sheet + picture);
        return *this;
    }
    Skin& light(States states)
    {
        for (const auto state : states)
            m_looks[state].lit = true;
        return *this;
    }
    Skin& turn() // it points along the line of writing
    {
        for (SkinLook& look : m_looks)
            look.turns = true;
        return *this;
    }
    // Sets the opacity and doesn't multiply it, so a second call for the same state replaces the
    // first.
    Skin& fade(States states, double opacity = 0.5)
    {
        for (const auto state : states)
            m_looks[state].opacity = opacity;
        return *this;
    }
    // The table uses this for Disabled only: a button can look busy during the time in which it
    // can't be pressed.
    Skin& wait(States states)
    {
        for (const auto state : states)
            m_looks[state].busy = true;
        return *this;
    }

private:
    QString m_sheet;
    // The value of the state is the index, so DisabledAndSelected has to remain the last one of
    // the enum.
    std::array<SkinLook, SkinTable::DisabledAndSelected + 1> m_looks;
};

// The folder tells pictures of the same name apart: player() and media() are both used with
// mcSeekBtn.
Skin picture(const QString& name) { return Skin(u"ipad_icons/"_s, name); }
Skin player(const QString& name) { return Skin(u"VCRecIcons/"_s, name); }
Skin media(const QString& name) { return Skin(u"MediaPlayer/"_s, name); }

// At namespace scope the values behind such a list live as long as the program, so it can be
// passed on by value.
constexpr std::initializer_list<SkinTable::State> off{Disabled, DisabledAndSelected};
constexpr std::initializer_list<SkinTable::State> selected{UpAndSelected, OverAndSelected, DownAndSelected,
                                                           DisabledAndSelected};

// A tool of the board: lit while it is the current one. What can't be used lies beneath its faint copy.
Skin tool(const QString& name, const QString& current, const QString& faint = {})
{
    // Of the selected states only UpAndSelected changes; a current tool that is pressed shows its
    // ordinary picture. When disabled, mcPointer gets mcPointerDisable on top, while a tool
    // without a faint copy, such as mcDrag, looks the same as before.
    Skin skin = picture(name).show(current, {UpAndSelected}).light({UpAndSelected});
    return faint.isEmpty() ? skin : skin.cover(faint, {Disabled});
}

// Names are compared exactly, with case: SliderThumbSkin takes its pictures from VCRecIcons,
// SLiderThumbSkin from MediaPlayer. States that an entry doesn't mention keep its first picture:
// SignOutButtonSkin shows mcBtnSignOutHover in Down, but mcBtnSignOut in all others,
// DownAndSelected included.
const QMap<QString, Skin>& table()
{
    // A painted skin needs its name in both files. Without an entry here it would no longer fade
    // or look busy, and without its builder in skinface.cpp it would have no layers.
    static const QMap<QString, Skin> skins{
        // Faces with a label, which are painted: see skinface.cpp.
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
        {u"MultilineRadioButtonSkin"_s, Skin().fade(off)},
        {u"SparkRadioButtonSkin"_s, Skin().fade(off)},
        {u"PollButtonSkin"_s, Skin()},                         // nor does this one
        {u"ColorPeletteSkin"_s, Skin().fade({Disabled}, 0.4)}, // the colour that the pen has

        // Push buttons.
        {u"CancelButtonSkin"_s, picture(u"mcCancel"_s).show(u"mcCancelDisable"_s, {Disabled})},
        {u"SignOutButtonSkin"_s,
         picture(u"mcBtnSignOut"_s).show(u"mcBtnSignOutHover"_s, {Down}).wait({Disabled}).turn()},
        {u"SlideListButtonSkin"_s, picture(u"mcSlidesList"_s)
                                       .show(u"mcSlidesListPress"_s, {Down, UpAndSelected})
                                       .fade({Disabled})
                                       .turn()},
        {u"EndSessionButtonSkin"_s, picture(u"mcExitbtn"_s).show(u"mcExitbtnHover"_s, {Down}).turn()},
        {u"Add2VCButtonSkin"_s, picture(u"mcAdd2Class"_s).show(u"mcAdd2ClassDisable"_s, {Disabled})},
        {u"BtnClassLink"_s, picture(u"mcEnterClassLinkBtn"_s).show(u"mcEnterClassLinkBtnHover"_s, {Down})},
        {u"ClassLinkButtonSkin"_s,
         picture(u"mcClassLink"_s).show(u"mcClassLinkHover"_s, {Down}).wait({Disabled})},
        {u"SendChatBtnSkin"_s, picture(u"mcSendChat"_s)
                                   .show(u"mcSendChatOver"_s, {Over, Down})
                                   .show(u"mcSendChatDisable"_s, {Disabled})
                                   .turn()},
        {u"BackButtonSkin"_s,
         picture(u"mcBtnBackBlue"_s).show(u"mcBtnBackBlueHover"_s, {Down}).wait({Disabled}).turn()},
        {u"Back2VCButtonSkin"_s,
         picture(u"mcBtnBack2VCBlue"_s).show(u"mcBtnBack2VCBlueHover"_s, {Down}).turn()},
        {u"BtnSignIn"_s, picture(u"mcSignInBtn"_s).show(u"mcSignInBtnHover"_s, {Down})},
        {u"MPButtonSkin"_s, picture(u"mcMediaPlayer"_s).show(u"mcMediaPlayerDisable"_s, {Disabled})},
        {u"BtnTryAgnSkin"_s, picture(u"Tryagain"_s).show(u"TryagainHover"_s, {Down})},
        {u"BtnGuestLogin"_s, picture(u"mcGuest"_s).show(u"mcGuestHover"_s, {Down}).turn()},
        {u"PrivateChatButtonSkin"_s, picture(u"mcPrivatechat"_s)},
        {u"RefreshButtonSkin"_s, picture(u"refreshCL_btn"_s).show(u"refreshCL_btn_hover"_s, {Down})},
        {u"SeeMoreBtnSkin"_s, picture(u"seemore_btn"_s).show(u"seemore_btn_hover"_s, {Down})},
        {u"SessionTimeSkin"_s,
         picture(u"mcTimeBtn"_s).show(u"mcTimeBtnHover"_s, {Down}).light({UpAndSelected})},

        // Toggles. Selected means that the own camera is stopped, the microphone muted, the chat of the
        // others off.
        {u"TogBttnVideoSkin"_s, picture(u"mcVideoActive"_s)
                                    .show(u"mcVideoDisable"_s, {Disabled})
                                    .show(u"mcVideoPaused"_s, {UpAndSelected, DownAndSelected})
                                    .fade(off)},
        {u"TogBttnAudioSkin"_s, picture(u"mcAudioActive"_s)
                                    .show(u"mcAudio"_s, {Disabled})
                                    .show(u"mcAudioMute"_s, {UpAndSelected, DownAndSelected})
                                    .fade(off)},
        {u"TogBttnAttendeeListSkin"_s, picture(u"mcAttendeeBtn"_s)
                                           .show(u"mcAttendeeBtnHover"_s, {Down})
                                           .show(u"mcAttendeeBtnActive"_s, {UpAndSelected})
                                           .light({UpAndSelected})
                                           .fade(off)},
        {u"ChatDisableEnableBtnSkin"_s, picture(u"mcChatDisableAll"_s)
                                            .show(u"mcChatDisableAllOver"_s, {Down})
                                            .show(u"mcChatEnableAll"_s, {UpAndSelected})
                                            .show(u"mcChatEnableAllOver"_s, {DownAndSelected})
                                            .fade(off)},
        {u"CBRaisehandOrAttendeeListSkin"_s,
         picture(u"mcTopBarRaiseHand"_s).show(u"mcTopBarAttendeeList"_s, {UpAndSelected}).fade(off)},
        {u"RaisehandButtonSkin"_s,
         picture(u"mcRaisehand"_s)
             .show(u"mcRaisehandActive"_s, {Disabled, OverAndSelected, DownAndSelected, DisabledAndSelected})
             .light({UpAndSelected})},
        {u"ShowHideButtonSkin"_s, picture(u"hideMyself"_s)
                                      .cover(u"hideMyselfHover"_s, {Over})
                                      .show(u"showMyself"_s, selected)
                                      .cover(u"showMyselfHover"_s, {OverAndSelected})
                                      .fade(off)},

        // Tools of the board.
        {u"WBPointerSkin"_s, tool(u"mcPointer"_s, u"mcPointerHover"_s, u"mcPointerDisable"_s)},
        {u"WBHandStopSkin"_s, tool(u"mcHand"_s, u"mcHandHover"_s, u"mcHandDisable"_s)},
        {u"WBFreehandSkin"_s, tool(u"mcFreehand"_s, u"mcFreehandActive"_s, u"mcFreehandDisable"_s)},
        {u"WBSelectComponentSkin"_s, tool(u"mcDrag"_s, u"mcDragHover"_s)},
        {u"WBDelSelectedComponentSkin"_s, tool(u"mcDelete"_s, u"mcDeleteHover"_s)},

        // The player of past classes. Its pictures and those of the media player are drawn for a dark bar.
        {u"PlayPauseButtonSkin"_s, player(u"mcPlay"_s).show(u"mcPause"_s, selected).fade(off)},
        {u"MuteUnmuteButtonSkin"_s, player(u"mcAudio"_s).show(u"mcAudioMute"_s, selected).fade(off)},
        {u"ChatButtonSkin"_s, player(u"mcChatShown"_s).show(u"mcChatHidden"_s, selected).fade(off)},
        {u"VideoButtonSkin"_s, player(u"mcVideoShown"_s).show(u"mcVideoHidden"_s, selected).fade(off)},
        {u"ReplayButtonSkin"_s, player(u"mcReplayBtn"_s).fade(off)},
        {u"SliderThumbSkin"_s, player(u"mcSeekBtn"_s).show(u"mcSeekBtnDisable"_s, {Disabled})},

        {u"SLiderThumbSkin"_s, media(u"mcSeekBtn"_s).show(u"mcSeekBtnDisable"_s, {Disabled})},
        {u"MaxRestoreBttnSkin"_s, media(u"mcFullscreen"_s)
                                      .show(u"mcFullscreenHover"_s, {Down})
                                      .show(u"mcRestore"_s, {UpAndSelected})
                                      .show(u"mcRestoreHover"_s, {DownAndSelected})
                                      .fade(off)},
    };
    return skins;
}

// What the screens call the looks of their controls.
QString skinOf(const QString& style)
{
    // A name that isn't listed is taken for a skin and returned as it is. TabsCalloutSkin and
    // ColorPalleteSkin have no entry in table(), so look() gives them the default look; callOut()
    // recognises the palette by the second name. ColorPeletteSkin is spelled differently and is a
    // separate skin.
    static const QHash<QString, QString> styles{
        {u"btnSignInStyle"_s, u"BtnSignIn"_s},
        {u"btnEnterClassStyle"_s, u"BtnClassLink"_s},
        {u"viewGuestLgnBtn"_s, u"BtnGuestLogin"_s},
        {u"btnBlueStyle"_s, u"BtnBlueSkin"_s},
        {u"viewSessnEndBtn"_s, u"EndSessionButtonSkin"_s},
        {u"sendChatStyle"_s, u"SendChatBtnSkin"_s},
        {u"lblReceiverStyle"_s, u"PrivateChatButtonSkin"_s},
        {u"enaDisChatStyle"_s, u"ChatDisableEnableBtnSkin"_s},
        {u"raisehand_attendee_list_style"_s, u"CBRaisehandOrAttendeeListSkin"_s},
        {u"ytPlayBtn"_s, u"PlayPauseButtonSkin"_s},
        {u"callOutTabStyle"_s, u"TabsCalloutSkin"_s},
        {u"ColorPalleteStyle"_s, u"ColorPalleteSkin"_s},
        {u"viewChkBox"_s, u"ChkBoxSkin"_s},
        {u"styleCheckBox"_s, u"ChkBoxSkin"_s},
    };
    return styles.value(style, style);
}

} // namespace

// Disabled wins over down. Over and OverAndSelected never result, since no flag for them comes in.
SkinTable::State SkinTable::stateOf(bool enabled, bool down, bool selected)
{
    const State state = !enabled ? Disabled : down ? Down : Up;
    // The sum needs Up to be 0 and the selected states to follow the others in the same order;
    // only then is Down + UpAndSelected equal to DownAndSelected. A state added to just one half
    // of the enum would break this.
    return selected ? State(state + UpAndSelected) : state;
}

// Takes the name of a skin or of a style. An unknown one gives a default SkinLook and no error.
SkinLook SkinTable::look(const QString& skin, State state)
{
    const auto found = table().constFind(skinOf(skin));
    return found == table().cend() ? SkinLook() : found->in(state);
}

CallOutLook SkinTable::callOut(const QString& skin, int dpi)
{
    struct Dots
    {
        int density, arrowWidth, arrowHeight, frame;
    };
    static constexpr Dots tabs[]{{160, 22, 16, 6}, {240, 38, 24, 9}, {320, 36, 24, 7}};
    static constexpr Dots palette[]{{160, 20, 10, 5}, {240, 46, 23, 7}, {320, 72, 36, 9}};
    // Every other name, known or not, gets the measures of the tabs.
    const bool isPalette = skinOf(skin) == "ColorPalleteSkin"_L1;
    // The screen falls into one of three ranges: up to 199 dpi takes the first row, 200 to 280 the
    // second, and 281 or more the third.
    const Dots& dots = (isPalette ? palette : tabs)[dpi < 200 ? 0 : dpi <= 280 ? 1 : 2];
    // Divides by the density of the row, not by the real dpi: at 220 dpi the scale is 240 / 160.0
    // = 1.5, and a tab arrow of 38 by 24 dots becomes about 25.3 by 16 units with a frame of 6.
    // With whole numbers the scale would drop to 1.
    const double scale = dots.density / 160.0; // Qt draws a layout unit this large
    return {dots.arrowWidth / scale, dots.arrowHeight / scale, dots.frame / scale, isPalette};
}

// In the order of their names, because QMap sorts its keys. The style names that skinOf()
// translates are not among them.
QStringList SkinTable::skins() { return table().keys(); }
