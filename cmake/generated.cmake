# What Python writes into build/.../gen: the wire records, the tables and the texts.
set(GEN ${PROJECT_BINARY_DIR}/gen)
file(MAKE_DIRECTORY ${GEN})
set(SCHEMA ${PROJECT_SOURCE_DIR}/common/protocolConst/protocol.schema)
add_custom_command(OUTPUT ${GEN}/Protocol.h ${GEN}/Protocol.cpp ${GEN}/ProtocolConst.h
  COMMAND ${Python3_EXECUTABLE} ${PROJECT_SOURCE_DIR}/tools/protocol.py ${SCHEMA} ${GEN}
  DEPENDS ${SCHEMA} ${PROJECT_SOURCE_DIR}/tools/protocol.py)

# The rows of the data tables and the texts, typed after the files as they are now.
file(GLOB TABLES CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/res/bin/*.csv)
add_custom_command(OUTPUT ${GEN}/Tables.h ${GEN}/TableList.h ${GEN}/Texts.h
  COMMAND ${Python3_EXECUTABLE} ${PROJECT_SOURCE_DIR}/tools/tables.py ${GEN} ${TABLES}
  DEPENDS ${TABLES} ${PROJECT_SOURCE_DIR}/tools/tables.py)

add_custom_target(generated DEPENDS ${GEN}/Protocol.h ${GEN}/Tables.h)
