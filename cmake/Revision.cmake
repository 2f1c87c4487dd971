# Each package has to be newer than the one before, without anybody thinking of it: what distinguishes two of them
# is when the newest of their sources was committed, or changed since then. Run at each build; writes FILE.cpp for
# the program and FILE.cmake for cpack.

set(newest "")
function(consider files)
    foreach(file IN LISTS files)
        if(EXISTS ${SOURCE}/${file})
            file(TIMESTAMP ${SOURCE}/${file} changed "%Y%m%d%H%M%S" UTC)
            if(changed STRGREATER newest)
                set(newest ${changed})
            endif()
        endif()
    endforeach()
    set(newest ${newest} PARENT_SCOPE)
endfunction()

find_program(GIT git)
set(status 1)
if(GIT)
    set(ENV{TZ} UTC)
    execute_process(COMMAND ${GIT} -C ${SOURCE} log -1 --format=%cd --date=format-local:%Y%m%d%H%M%S
        RESULT_VARIABLE status OUTPUT_VARIABLE newest ERROR_QUIET OUTPUT_STRIP_TRAILING_WHITESPACE)
    execute_process(COMMAND ${GIT} -C ${SOURCE} ls-files --modified --others --exclude-standard
        OUTPUT_VARIABLE changed ERROR_QUIET)
    string(REPLACE "\n" ";" changed "${changed}")
    consider("${changed}")
endif()
if(NOT status EQUAL 0) # the sources came without their history
    file(GLOB_RECURSE all RELATIVE ${SOURCE} ${SOURCE}/src/* ${SOURCE}/cmake/* ${SOURCE}/scripts/*)
    consider("${all}")
endif()

file(CONFIGURE OUTPUT ${FILE}.cpp CONTENT "extern const char* const revision;\nconst char* const revision = \"${newest}\";\n")
file(CONFIGURE OUTPUT ${FILE}.cmake CONTENT "set(CPACK_DEBIAN_PACKAGE_RELEASE ${newest})\n")
