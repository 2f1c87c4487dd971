import Classroom.Frame
import Classroom.Shell
import Classroom.Skins

// A window of a past class on the dark stage of its player.
WindowBoxFrame {
    radius: box.topBarHeight > 0 && !windowBox.isPoppedIn ? Theme.radiusSmall : 0
    onStage: true
    topBarColor: Theme.stageRaised
    borderColor: Theme.stageLine
    titleColor: Theme.inkOnStage
    minimizeText: Texts.minimize
    maximizeText: Texts.maximize
    restoreText: Texts.restore
    closeText: Texts.TmrClose
    popInText: Texts.popIn
    popOutText: Texts.popOut
}
