# The tables of assets beside the client's code, and the sandbox's catalogue.

file(GLOB_RECURSE ASSET_TABLES CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}
    Source/*Assets.txt Sandbox/*Assets.txt Tests/*Assets.txt)
file(GLOB_RECURSE sources CONFIGURE_DEPENDS Source/*.form Sandbox/*.form Tests/*.form Sandbox/Content/Photos/*.jpg
    Sandbox/Content/Ui/*.cpp Sandbox/Content/Ui/*.h)
list(TRANSFORM ASSET_TABLES REPLACE "^(Source/)?(.*)txt$" "${GENERATED}/\\2h" OUTPUT_VARIABLE headers)
add_custom_command(OUTPUT ${GENERATED}/AssetTables.cpp ${GENERATED}/AssetPhotos.cpp ${headers}
    DEPENDS Tools/Assets.py ${ASSET_TABLES} ${sources}
    COMMAND python3 Tools/Assets.py ${GENERATED} ${ASSET_TABLES}
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM COMMENT "Reading the tables of assets")
add_custom_target(Assets DEPENDS ${GENERATED}/AssetTables.cpp)

# content_area(Sandbox/Content/AREA ...) is a folder() that has files for the catalogue: it defines
# void AREAListFiles(CCatalog&).
function(content_area path)
    folder(${path} USES Sandbox/Content/Catalog ${ARGN})
    set_property(GLOBAL APPEND PROPERTY CONTENT_AREAS ${path})
endfunction()

# window_painters(Sandbox/Content/Ui USES ...): each folder below it that has sources is a library, which makes the
# pictures and sounds of the window whose code has the same path below Source/Vq. None may use another's, so
# Assets.py can tell what a file is made from, and only a changed window's files are made anew.
function(window_painters path)
    file(GLOB_RECURSE folders CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${path}/*.cpp)
    list(TRANSFORM folders REPLACE "/[^/]+$" "")
    list(REMOVE_DUPLICATES folders)
    foreach(folder ${folders})
        folder(${folder} ${ARGN})
    endforeach()
    folder(${path} USES ${folders})
endfunction()

# Behind the last area: the library Sandbox.Content, which has them all.
function(content_catalog)
    get_property(areas GLOBAL PROPERTY CONTENT_AREAS)
    folder(Sandbox/Content USES ${areas})
    foreach(area ${areas})
        get_property(stamps GLOBAL PROPERTY REACH_${area})
        list(FILTER stamps EXCLUDE REGEX "^Sandbox/Content/Ui")
        list(TRANSFORM stamps REPLACE / .)
        # A subfolder's sources are in the stamp of its library.
        foreach(stamp ${stamps})
            if(NOT TARGET ${stamp})
                list(REMOVE_ITEM stamps ${stamp})
            endif()
        endforeach()
        list(TRANSFORM stamps REPLACE "(.+)" "Includes/\\1.stamp")
        list(APPEND all_stamps ${stamps})
        list(JOIN stamps , stamps)
        get_filename_component(name ${area} NAME)
        list(APPEND arguments ${name}:${stamps})
    endforeach()
    list(TRANSFORM all_stamps PREPEND ${CMAKE_BINARY_DIR}/)
    add_custom_command(OUTPUT ${GENERATED}/Areas.cpp DEPENDS Tools/ListAreas.sh ${all_stamps}
        COMMAND ${CMAKE_SOURCE_DIR}/Tools/ListAreas.sh ${GENERATED}/Areas.cpp ${arguments}
        VERBATIM COMMENT "Listing the content areas")
    target_sources(Sandbox.Content PRIVATE ${GENERATED}/Areas.cpp)
    target_sources(Sandbox.Content.Assets PRIVATE ${GENERATED}/AssetTables.cpp)
    target_sources(Sandbox.Content.Photos PRIVATE ${GENERATED}/AssetPhotos.cpp)
endfunction()
