# proto/*.proto -> descriptor sets in <build>/res/pb, which client and server read at start,
# and plain structs in <build>/generated/messages, which are part of the target model.
file(GLOB protos CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/proto/*.proto)

find_program(PROTOC protoc REQUIRED)
set(pb_folder ${CMAKE_BINARY_DIR}/res/pb)
set(generated ${CMAKE_BINARY_DIR}/generated)
file(MAKE_DIRECTORY ${pb_folder})
set(descriptor_sets)
set(message_headers ${generated}/messages/all.h)
foreach(proto ${protos})
    get_filename_component(name ${proto} NAME_WE)
    list(APPEND message_headers ${generated}/messages/${name}.h)
    set(descriptor_set ${pb_folder}/${name}.pb)
    list(APPEND descriptor_sets ${descriptor_set})
    add_custom_command(OUTPUT ${descriptor_set}
        COMMAND ${PROTOC} -I${CMAKE_SOURCE_DIR}/proto --descriptor_set_out=${descriptor_set} ${name}.proto
        DEPENDS ${protos})
endforeach()

add_executable(make_messages tools/make_messages.cpp)
target_link_libraries(make_messages PRIVATE protobuf::libprotobuf)
add_custom_command(OUTPUT ${message_headers}
    COMMAND make_messages ${generated} ${descriptor_sets}
    DEPENDS make_messages ${descriptor_sets})

target_sources(model PRIVATE ${message_headers})
target_include_directories(model PUBLIC ${generated})
