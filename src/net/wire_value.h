#pragma once

#include <google/protobuf/message.h>

#include <cstdint>
#include <string>

// One value of a message that only its descriptor set knows. Numbers, flags, enums and texts are turned into whatever
// the set asks for.

// A repeated field gets one more value.
void putNumber(google::protobuf::Message& to, const google::protobuf::FieldDescriptor& field, std::int64_t value);
void putText(google::protobuf::Message& to, const google::protobuf::FieldDescriptor& field, const std::string& value);
google::protobuf::Message& addRecord(google::protobuf::Message& to, const google::protobuf::FieldDescriptor& field);

// The index counts in repeated fields only.
std::int64_t numberOf(const google::protobuf::Message& from, const google::protobuf::FieldDescriptor& field, int index);
std::string textOf(const google::protobuf::Message& from, const google::protobuf::FieldDescriptor& field, int index);
const google::protobuf::Message& recordOf(const google::protobuf::Message& from,
                                          const google::protobuf::FieldDescriptor& field, int index);
// 0 or 1 of a field that isn't repeated.
int countOf(const google::protobuf::Message& from, const google::protobuf::FieldDescriptor& field);
