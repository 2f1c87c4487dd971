import Classroom.Frame
import Classroom.Shell

// A window of a past class. It looks as it did in the live one.
WindowBoxFrame {
    radius: box.topBarHeight > 0 && !windowBox.isPoppedIn ? 2 : 0
    minimizeText: Texts.minimize
    maximizeText: Texts.maximize
    restoreText: Texts.restore
    closeText: Texts.TmrClose
    loadingText: Texts.recLoading
    failedText: Texts.recNotLoaded
    tryAgainText: Texts.tryLabel
    popInText: Texts.popIn
    popOutText: Texts.popOut
}
