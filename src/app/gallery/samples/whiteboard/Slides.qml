Lesson {
    prepare: board => {
        board.openFile("Triangles", 4)
        board.window.board.slides.toggleList()
    }
}
