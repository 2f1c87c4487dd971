Lesson {
    prepare: board => {
        board.lesson()
        board.texts()
    }
}
