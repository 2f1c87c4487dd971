#pragma once

// What several subsystems tell each other. The events carry nothing: a listener reads what it needs from the
// object that raised the event.

// Raised on the session state (GlobalInfo).
struct WrittingPermission // at every store of HasWrittingControl, also of the same value
{
    static constexpr auto name = "writtingPermission";
};
struct SilentDisconnection // the main connection was lost. ClassSession passes it on: connectionLost()
{
    static constexpr auto name = "silentDisconnection";
};
struct SessionStarts // the class begins on this client
{
    static constexpr auto name = "sessionStarts";
};
struct UpBwIsGot // the upload measurement is final
{
    static constexpr auto name = "upBwIsGot";
};
struct DirectionChange // WritingDirection
{
    static constexpr auto name = "directionChange";
};
struct LanguageChange // the texts of the bundle are in another language now; nobody listens yet
{
    static constexpr auto name = "languageChange";
};

// Raised on the peer-to-peer connection.
struct P2pClosed
{
    static constexpr auto name = "p2pClosed";
};

// Raised on the application.
struct TryReconnect // the user asks for another try
{
    static constexpr auto name = "TryReconnect";
};

// Raised by the tab bar of the whiteboard. Its objSelectedTab says which tab.
struct TabClick // a tab is shown, by choice or in place of a removed one
{
    static constexpr auto name = "tabClick";
};
struct TabCrossClick // a tab was removed: deleteTabUniqueId, deleteTabLabel
{
    static constexpr auto name = "tabCrossClick";
};
struct TabColorChange
{
    static constexpr auto name = "tabColorChange";
};
struct TabRenamed
{
    static constexpr auto name = "tabRenamed";
};
struct ForceUploadCompletion // the content of a tab that had none has arrived
{
    static constexpr auto name = "forceUploadCompletion";
};

// Raised by the drawing toolbar and, the others, by the property panel of shapes (propertycontainer.h).
struct SelectedToolEvent
{
    static constexpr auto name = "selectedToolEvent";
};
struct NumericStepTextChange
{
    static constexpr auto name = "numericStepTextChange";
};
struct FillColorChange
{
    static constexpr auto name = "fillColorChange";
};
struct LineColorChange
{
    static constexpr auto name = "lineColorChange";
};
struct ShowLineColors
{
    static constexpr auto name = "showLineColors";
};
struct ShowFillColors
{
    static constexpr auto name = "showFillColors";
};
struct ChangeWeight
{
    static constexpr auto name = "changeWeight";
};
struct ChangeItalic
{
    static constexpr auto name = "changeItalic";
};
struct ChangeUnderLine
{
    static constexpr auto name = "changeUnderLine";
};
struct ChangeBaseLine
{
    static constexpr auto name = "changeBaseLine";
};
struct HighlightText
{
    static constexpr auto name = "highlightText";
};
