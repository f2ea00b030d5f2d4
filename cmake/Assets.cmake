# Pictures, fonts and sounds are compiled in: a phone has no folder beside the program.
file(GLOB_RECURSE asset_files CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}
    assets/*.svg assets/*.png assets/*.jpg assets/*.ttf assets/*.wav assets/*.mp3)
set(qrc ${CMAKE_BINARY_DIR}/assets.qrc)
set(entries "")
foreach(file IN LISTS asset_files)
    string(APPEND entries "<file alias=\"${file}\">${CMAKE_SOURCE_DIR}/${file}</file>\n")
endforeach()
file(CONFIGURE OUTPUT ${qrc} CONTENT "<RCC><qresource prefix=\"/\">\n${entries}</qresource></RCC>\n" @ONLY)
qt6_add_resources(asset_sources ${qrc} OPTIONS --no-compress)
# Linked into each program as an object: a linker drops resources that lie in a static library.
add_library(assets OBJECT ${asset_sources})
target_link_libraries(assets PRIVATE Qt6::Core)
target_sources(messenger INTERFACE $<TARGET_OBJECTS:assets>)
set_source_files_properties(${asset_sources} PROPERTIES SKIP_LINTING ON)
