Lesson {
    prepare: board => board.openFile("Mental arithmetic")
}
