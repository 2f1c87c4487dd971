import Classroom.Skins

Lesson {
    prepare: board => {
        board.lesson()
        board.addTabs()
        board.window.title.clickTabList(Theme.rightToLeft ? board.frame.rectangle.width - 417 : 417)
    }
}
