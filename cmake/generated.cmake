# What Python writes into build/.../gen: the wire records.
set(GEN ${PROJECT_BINARY_DIR}/gen)
file(MAKE_DIRECTORY ${GEN})
set(SCHEMA ${PROJECT_SOURCE_DIR}/src/app/protocolConst/protocol.schema)
add_custom_command(OUTPUT ${GEN}/Protocol.h
  COMMAND ${Python3_EXECUTABLE} ${PROJECT_SOURCE_DIR}/tools/protocol.py ${SCHEMA} ${GEN}/Protocol.h
  DEPENDS ${SCHEMA} ${PROJECT_SOURCE_DIR}/tools/protocol.py)
add_custom_target(generated DEPENDS ${GEN}/Protocol.h)
