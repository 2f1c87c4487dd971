PastBoard {
    prepare: past => {
        past.lose("/library/Triangles-slide6_960,720.jpg");
        past.openLesson(150);
    }
}
