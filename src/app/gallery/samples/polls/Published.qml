Author {
    prepare: poll => {
        poll.edit("How many sides does a hexagon have?", ["Five", "Six", "Eight"]);
        poll.author.publishPoll();
        poll.author.createPreview();
    }
}
