Question {
    prepare: poll => {
        poll.ask("How many sides does a hexagon have?", ["Five", "Six", "Eight"]);
        poll.window.form.choose(2);
        poll.window.form.submit();
    }
}
