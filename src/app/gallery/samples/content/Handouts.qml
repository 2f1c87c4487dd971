// A folder of several pages.
Library {
    prepare: logic => {
        logic.tapFolders([0, 3])
        logic.library.list.tapFile(2)
        logic.library.add()
        logic.library.list.tapFile(5)
    }
}
