# What Python writes into build/.../gen: the wire records, the tables and the texts. Each section of the schema, each
# table and each section of texts has a header of its own, which is written only when it changes.
set(GEN ${PROJECT_BINARY_DIR}/gen)
file(MAKE_DIRECTORY ${GEN})
set(SCHEMA ${PROJECT_SOURCE_DIR}/common/protocolConst/protocol.schema)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${SCHEMA})     # it may have a new section
file(STRINGS ${SCHEMA} sections REGEX "^section ")
list(TRANSFORM sections REPLACE "^section \\| ([^ ]+) .*" "${GEN}/protocol/\\1")
set(protocolHeaders ${sections})
list(TRANSFORM protocolHeaders APPEND .h)
set(GENERATED_SOURCES ${sections})
list(TRANSFORM GENERATED_SOURCES APPEND .cpp)
list(APPEND GENERATED_SOURCES ${GEN}/Protocol.cpp)
add_custom_command(OUTPUT ${GEN}/Protocol.h ${GEN}/ProtocolConst.h ${protocolHeaders} ${GENERATED_SOURCES}
  COMMAND ${Python3_EXECUTABLE} ${PROJECT_SOURCE_DIR}/tools/protocol.py ${SCHEMA} ${GEN}
  DEPENDS ${SCHEMA} ${PROJECT_SOURCE_DIR}/tools/protocol.py)

# The rows of the data tables and the texts, typed after the files as they are now.
file(GLOB TABLES CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/res/bin/*.csv)
set(tableHeaders ${TABLES})
list(TRANSFORM tableHeaders REPLACE ".*/(.+)\\.csv" "${GEN}/tables/\\1.h")
list(TRANSFORM tableHeaders REPLACE "tables/texts_(.+)" "texts/\\1")
add_custom_command(OUTPUT ${GEN}/Tables.h ${GEN}/TableList.h ${GEN}/Texts.h ${tableHeaders}
  COMMAND ${Python3_EXECUTABLE} ${PROJECT_SOURCE_DIR}/tools/tables.py ${GEN} ${TABLES}
  DEPENDS ${TABLES} ${PROJECT_SOURCE_DIR}/tools/tables.py)

add_custom_target(generated DEPENDS ${GEN}/Protocol.h ${GEN}/Tables.h)
