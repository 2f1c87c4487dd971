Author {
    prepare: poll => {
        poll.list(["How many sides does a hexagon have?", "Shall we read on?"]);
        poll.author.deleteSaved(1);
    }
}
