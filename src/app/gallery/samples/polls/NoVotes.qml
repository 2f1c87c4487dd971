import Classroom.Polls

Question {
    prepare: poll => {
        poll.share("Yes?", ["Yes", "No"], [], 1);
        poll.window.results.view = TabViewer.Pie;
    }
}
