/*
 * Reads and writes protobuf fields through reflection, converting between the caller's number or
 * text and the field's own type. The number and text functions hand over to each other for the
 * types they don't treat themselves. The caller passes a descriptor that belongs to the message's
 * type.
 */
#include "net/wire_value.h"

#include <google/protobuf/descriptor.h>

#include <charconv>

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {
// Reads up to the first character that is no digit: "12ab" gives 12. Text without a leading
// number, or with one too big for 64 bits, leaves 0.
std::int64_t numberIn(const std::string& text) {
    std::int64_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}
}  // namespace

void putNumber(Message& to, const FieldDescriptor& field, std::int64_t value) {
    const auto& access = *to.GetReflection();
    // Takes the setter, the adder and the value already cast to the type that both expect.
    const auto set = [&](auto one, auto another, auto typed) {
        if (field.is_repeated())
            (access.*another)(&to, &field, typed);
        else
            (access.*one)(&to, &field, typed);
    };
    using R = google::protobuf::Reflection;
    switch (field.cpp_type()) {
        // The cast keeps the low 32 bits, so 4294967301 is stored as 5.
        case FieldDescriptor::CPPTYPE_INT32: return set(&R::SetInt32, &R::AddInt32, static_cast<std::int32_t>(value));
        case FieldDescriptor::CPPTYPE_INT64: return set(&R::SetInt64, &R::AddInt64, value);
        case FieldDescriptor::CPPTYPE_UINT32:
            return set(&R::SetUInt32, &R::AddUInt32, static_cast<std::uint32_t>(value));
        case FieldDescriptor::CPPTYPE_UINT64:
            return set(&R::SetUInt64, &R::AddUInt64, static_cast<std::uint64_t>(value));
        case FieldDescriptor::CPPTYPE_BOOL: return set(&R::SetBool, &R::AddBool, value != 0);
        case FieldDescriptor::CPPTYPE_ENUM: return set(&R::SetEnumValue, &R::AddEnumValue, static_cast<int>(value));
        case FieldDescriptor::CPPTYPE_STRING: return putText(to, field, std::to_string(value));
        // Floating-point and record fields stay as they are.
        default: return;
    }
}

void putText(Message& to, const FieldDescriptor& field, const std::string& value) {
    const auto& access = *to.GetReflection();
    if (field.cpp_type() == FieldDescriptor::CPPTYPE_ENUM) {
        // A name that the enum doesn't have is stored as 0.
        const auto* named = field.enum_type()->FindValueByName(value);
        return putNumber(to, field, named ? named->number() : 0);
    }
    // Strings must not go on to `putNumber`, which sends them back here: the two would call each
    // other without end.
    if (field.cpp_type() != FieldDescriptor::CPPTYPE_STRING) return putNumber(to, field, numberIn(value));
    if (field.is_repeated())
        access.AddString(&to, &field, value);
    else
        access.SetString(&to, &field, value);
}

// The record belongs to `to`. A field that isn't repeated gives the same record at every call, and
// counts as set from the first.
Message& addRecord(Message& to, const FieldDescriptor& field) {
    const auto& access = *to.GetReflection();
    return field.is_repeated() ? *access.AddMessage(&to, &field) : *access.MutableMessage(&to, &field);
}

std::int64_t numberOf(const Message& from, const FieldDescriptor& field, int index) {
    const auto& access = *from.GetReflection();
    const auto get = [&](auto one, auto nth) {
        return static_cast<std::int64_t>(field.is_repeated() ? (access.*nth)(from, &field, index)
                                                             : (access.*one)(from, &field));
    };
    using R = google::protobuf::Reflection;
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32: return get(&R::GetInt32, &R::GetRepeatedInt32);
        case FieldDescriptor::CPPTYPE_INT64: return get(&R::GetInt64, &R::GetRepeatedInt64);
        case FieldDescriptor::CPPTYPE_UINT32: return get(&R::GetUInt32, &R::GetRepeatedUInt32);
        case FieldDescriptor::CPPTYPE_UINT64: return get(&R::GetUInt64, &R::GetRepeatedUInt64);
        case FieldDescriptor::CPPTYPE_BOOL: return get(&R::GetBool, &R::GetRepeatedBool);
        case FieldDescriptor::CPPTYPE_ENUM: return get(&R::GetEnumValue, &R::GetRepeatedEnumValue);
        // Only types without a case above come here. `textOf` answers those itself, so the two
        // don't call each other in a circle; a float or a record has empty text and thus gives 0.
        default: return numberIn(textOf(from, field, index));
    }
}

std::string textOf(const Message& from, const FieldDescriptor& field, int index) {
    const auto& access = *from.GetReflection();
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_STRING:
            return field.is_repeated() ? access.GetRepeatedString(from, &field, index) : access.GetString(from, &field);
        case FieldDescriptor::CPPTYPE_ENUM:
            return (field.is_repeated() ? access.GetRepeatedEnum(from, &field, index) : access.GetEnum(from, &field))
                ->name();
        case FieldDescriptor::CPPTYPE_DOUBLE:
        case FieldDescriptor::CPPTYPE_FLOAT:
        case FieldDescriptor::CPPTYPE_MESSAGE: return {};
        // Flags come out as "1" or "0", which `putText` can read back; the word "true" would be
        // read as 0.
        default: return std::to_string(numberOf(from, field, index));
    }
}

// The reference is good only as long as `from` lives and isn't changed. A single record that isn't
// set is read as one with default values.
const Message& recordOf(const Message& from, const FieldDescriptor& field, int index) {
    const auto& access = *from.GetReflection();
    return field.is_repeated() ? access.GetRepeatedMessage(from, &field, index) : access.GetMessage(from, &field);
}

// A single field without presence tracking, as plain proto3 numbers are, counts 0 while it holds
// its default value.
int countOf(const Message& from, const FieldDescriptor& field) {
    const auto& access = *from.GetReflection();
    return field.is_repeated() ? access.FieldSize(from, &field) : access.HasField(from, &field);
}
