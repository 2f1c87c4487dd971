import QtQuick
import Classroom.Skins
import "qrc:/"

// The buttons of the light screens, in all their states.
Item {
    SkinSheet {
        anchors { fill: parent; margins: Theme.gapLarge; topMargin: Theme.gapSmall }
        skins: ["CancelButtonSkin", "SignOutButtonSkin", "SlideListButtonSkin", "BtnClassLink", "ClassLinkButtonSkin",
            "SendChatBtnSkin", "Back2VCButtonSkin", "BtnGuestLogin", "PrivateChatButtonSkin", "RefreshButtonSkin",
            "SeeMoreBtnSkin", "ChatDisableEnableBtnSkin", "CBRaisehandOrAttendeeListSkin"]
    }
}
