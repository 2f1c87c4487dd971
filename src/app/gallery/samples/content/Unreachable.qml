Library {
    prepare: logic => logic.breakDown()
}
