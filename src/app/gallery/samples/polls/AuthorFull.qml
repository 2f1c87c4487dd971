Author {
    prepare: poll => {
        poll.edit("Is x² always greater than x? Think of 0, of ½ and of −3 before you answer.\nOne example is enough to show that something is not always true.",
            ["Yes", "No: for every number between 0 and 1 the square is smaller than the number itself, & for 0 and 1 it is the same", "ربما", "", "Only on Mondays", "I don't know yet 🤔"]);
        poll.author.publishPoll();
    }
}
