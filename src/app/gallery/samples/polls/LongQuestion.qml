Question {
    prepare: poll => poll.ask("Is x² always greater than x? Think of 0, of ½ and of −3 before you answer, and remember that <b>one</b> example is enough to show that something is not always true.",
        ["Yes: a number times itself can only grow, whatever the number is",
         "No: for every number between 0 and 1 the square is smaller than the number itself, & for 0 and 1 it is the same",
         "I don't know yet 🤔", "ربما: يعتمد ذلك على العدد", "<img src='https://example.org/x.png'>", "None of these"])
}
