Question {
    prepare: poll => poll.share("Which of these animals would you most like to write about in your project next week?",
        ["Red fox", "Barn owl", "Hedgehog, because it is the only one that sleeps through the whole winter in our garden", "Grey seal", "Stag beetle", "Otter"], [14, 9, 11, 0, 3, 21], 60)
}
