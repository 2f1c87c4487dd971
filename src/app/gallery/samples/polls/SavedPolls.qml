Author {
    prepare: poll => poll.list(["How many sides does a hexagon have?",
        "Which of these animals would you most like to write about in your project next week, and why did you choose it and not one of the others that we have met in the forest?",
        "كم عدد أضلاع الشكل السداسي؟", "Shall we read on?"])
}
