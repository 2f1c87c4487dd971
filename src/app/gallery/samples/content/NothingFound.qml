Library {
    prepare: logic => logic.search("dinosaurs")
}
