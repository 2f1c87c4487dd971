Lesson {
    prepare: board => {
        board.lesson()
        board.addTabs()
        board.frame.clickTabList()
    }
}
