/*
 * Copies message structs into Protocol Buffers messages and back, using descriptors that are known
 * only at run time. encode gets an empty message from emptyMessage, and write goes through the
 * struct with M::each, handing each member with its WireField to put; decode parses first and then
 * does the same with read and get. The overloads of put and get tell plain members, optionals and
 * vectors apart, while putOne and getOne handle a single value and call write or read again for a
 * nested record. Without a message from emptyMessage, encode gives an empty string and decode
 * false.
 */
#pragma once

#include <google/protobuf/message.h>

#include <algorithm>
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "net/codec.h"

// Walks a message struct beside the message of the descriptor set that it is tied to. For the codec and the generated
// list of messages only: it brings the whole Protocol Buffers library.

struct WireRecord;

struct WireField {
    const google::protobuf::FieldDescriptor* descriptor = nullptr;    // none: the set lacks the field
    // Must be set whenever such a field has a descriptor, as putOne and getOne dereference it
    // unchecked.
    const WireRecord* record = nullptr;                               // of a field that holds records
};

struct WireRecord {
    const google::protobuf::Message* prototype = nullptr;
    // One for every member that M::each visits, also for those the set lacks: write and read step
    // through both side by side and check no bounds.
    std::vector<WireField> fields;                                    // in the order of the struct
};

template <class M> inline const WireRecord* wireRecord = nullptr;     // none: not registered, or the sets lack it

template <class T> concept IsRecord = requires { T::messageName; };

// A repeated field gets one more value. Numbers, flags, enums and texts are turned into whatever the set asks for.
void putNumber(google::protobuf::Message& to, const google::protobuf::FieldDescriptor& field, std::int64_t value);
void putText(google::protobuf::Message& to, const google::protobuf::FieldDescriptor& field, const std::string& value);
google::protobuf::Message& addRecord(google::protobuf::Message& to, const google::protobuf::FieldDescriptor& field);

// The index counts in repeated fields only.
std::int64_t numberOf(const google::protobuf::Message& from, const google::protobuf::FieldDescriptor& field, int index);
std::string textOf(const google::protobuf::Message& from, const google::protobuf::FieldDescriptor& field, int index);
const google::protobuf::Message& recordOf(const google::protobuf::Message& from, const google::protobuf::FieldDescriptor& field, int index);
bool has(const google::protobuf::Message& from, const google::protobuf::FieldDescriptor& field);
int countOf(const google::protobuf::Message& from, const google::protobuf::FieldDescriptor& field);

template <class M> void write(google::protobuf::Message& to, const WireRecord& record, const M& from);
template <class M> void read(const google::protobuf::Message& from, const WireRecord& record, M& to);

template <class T> void putOne(google::protobuf::Message& to, const WireField& field, const T& value) {
    if constexpr (IsRecord<T>) write(addRecord(to, *field.descriptor), *field.record, value);
    else if constexpr (std::is_same_v<T, std::string>) putText(to, *field.descriptor, value);
    else putNumber(to, *field.descriptor, value);
}
// A plain 0, false or empty text is left out unless the set requires the field. A record is
// written even when all its members are defaults.
template <class T> void put(google::protobuf::Message& to, const WireField& field, const T& value) {
    if constexpr (!IsRecord<T>)
        if (value == T{} && !field.descriptor->is_required()) return;
    putOne(to, field, value);
}
// Here presence counts, not the value: an optional that holds 0 is sent, an empty one isn't.
template <class T> void put(google::protobuf::Message& to, const WireField& field, const std::optional<T>& value) {
    if (value) putOne(to, field, *value);
}
// Zeros and empty texts are kept, as leaving one out would shift the values after it.
template <class T> void put(google::protobuf::Message& to, const WireField& field, const std::vector<T>& values) {
    for (const T& value : values) putOne(to, field, value);
}

template <class T> void getOne(const google::protobuf::Message& from, const WireField& field, int index, T& value) {
    // Numbers are clamped to the member's type instead of wrapping: 5000000000 read into a 32-bit
    // signed member becomes 2147483647.
    if constexpr (IsRecord<T>) read(recordOf(from, *field.descriptor, index), *field.record, value);
    else if constexpr (std::is_same_v<T, std::string>) value = textOf(from, *field.descriptor, index);
    else value = static_cast<T>(std::clamp<std::int64_t>(numberOf(from, *field.descriptor, index), std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}
template <class T> void get(const google::protobuf::Message& from, const WireField& field, T& value) {
    getOne(from, field, 0, value);
}
// An absent field leaves the optional as it was, which is empty after decode's reset.
template <class T> void get(const google::protobuf::Message& from, const WireField& field, std::optional<T>& value) {
    if (has(from, *field.descriptor)) getOne(from, field, 0, value.emplace());
}
template <class T> void get(const google::protobuf::Message& from, const WireField& field, std::vector<T>& values) {
    values.resize(countOf(from, *field.descriptor));
    for (int i = 0; i < static_cast<int>(values.size()); ++i) getOne(from, field, i, values[i]);
}

template <class M> void write(google::protobuf::Message& to, const WireRecord& record, const M& from) {
    auto field = record.fields.begin();
    M::each(from, [&](const char*, const auto& value) {
        // The step to the next field comes even when this one is skipped; otherwise all later
        // members would go into the wrong fields.
        if (field->descriptor) put(to, *field, value);
        ++field;
    });
}
template <class M> void read(const google::protobuf::Message& from, const WireRecord& record, M& to) {
    auto field = record.fields.begin();
    M::each(to, [&](const char*, auto& value) {
        if (field->descriptor) get(from, *field, value);
        ++field;
    });
}

// Has to give null for a null record, since encode and decode dereference the record as soon as
// they have a message.
std::unique_ptr<google::protobuf::Message> emptyMessage(const WireRecord* record, const char* name);

template <class M> std::string encode(const M& message) {
    const auto wire = emptyMessage(wireRecord<M>, M::messageName);
    if (!wire) return {};
    write(*wire, *wireRecord<M>, message);
    // Partial: a required field that the struct couldn't fill doesn't make this fail.
    return wire->SerializePartialAsString();
}
template <class M> bool decode(std::string_view bytes, M& message) {
    const auto wire = emptyMessage(wireRecord<M>, M::messageName);
    if (!wire || !wire->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size()))) return false;
    // Reset only after parsing has succeeded, so a failure leaves the caller's message alone and a
    // success keeps nothing old.
    message = M{};
    read(*wire, *wireRecord<M>, message);
    return true;
}
