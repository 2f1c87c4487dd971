Lesson {
    prepare: board => board.openFile("Missing slide", 1)
}
