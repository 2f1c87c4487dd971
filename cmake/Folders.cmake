# cpack runs this before it packs. Folders take the umask of whoever makes the package, and a tablet that lacks one of them,
# such as that of all icons, would get it so that only root can enter.
file(CHMOD_RECURSE "${CPACK_TEMPORARY_INSTALL_DIRECTORY}" DIRECTORY_PERMISSIONS
    OWNER_READ OWNER_WRITE OWNER_EXECUTE GROUP_READ GROUP_EXECUTE WORLD_READ WORLD_EXECUTE)
