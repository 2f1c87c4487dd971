Lesson {
    prepare: board => {
        board.lesson()
        board.window.tools.openPalette()
    }
}
