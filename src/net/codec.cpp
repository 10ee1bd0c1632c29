#include "net/codec.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/stubs/logging.h>

#include <charconv>
#include <deque>
#include <set>
#include <stdexcept>

#include "core/files.h"
#include "core/log.h"
#include "messages/all.h"
#include "net/codec_fields.h"

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {
// The registered sets and how the structs are tied to them.
struct Schema {
    google::protobuf::DescriptorPool pool;
    google::protobuf::DynamicMessageFactory factory{&pool};    // ends before its pool
    std::deque<WireRecord> records;                            // pointed to by fields and by wireRecord
    std::set<std::string> lacking;
};

std::unique_ptr<Schema>& registeredSchema() {
    static std::unique_ptr<Schema> schema;
    return schema;
}

// Broken texts from outside are reported for every field of every message, so each kind of complaint counts once.
void logLibraryMessage(google::protobuf::LogLevel, const char*, int, const std::string& text) {
    logOnce(text, "messages: {}", text);
}

void addSet(Schema& schema, const Files& files, const char* name) {
    google::protobuf::FileDescriptorSet set;
    const auto bytes = files.read(name);
    if (!bytes || !set.ParseFromString(*bytes)) throw std::runtime_error(std::string(name) + ": missing or damaged");
    for (const auto& file : set.file())
        if (!schema.pool.BuildFile(file)) throw std::runtime_error(std::string(name) + ": does not fit the sets before it");
    if (set.file_size() > 0) devLog("register proto file name: {}", set.file(0).name());
}

template <class T> struct ValueOf { using type = T; static constexpr bool repeated = false; };
template <class T> struct ValueOf<std::optional<T>> : ValueOf<T> {};
template <class T> struct ValueOf<std::vector<T>> { using type = T; static constexpr bool repeated = true; };

template <class M> const WireRecord* tie(Schema& schema, const Descriptor& type);

template <class T> WireField tieField(Schema& schema, const Descriptor& type, const char* name) {
    using Value = typename ValueOf<T>::type;
    const FieldDescriptor* field = type.FindFieldByName(name);
    const bool fits = field && field->is_repeated() == ValueOf<T>::repeated && (field->message_type() != nullptr) == IsRecord<Value>;
    if (!fits) {
        schema.lacking.insert(type.full_name() + "." + name);
        return {};
    }
    if constexpr (IsRecord<Value>) return {field, tie<Value>(schema, *field->message_type())};
    else return {field, nullptr};
}

template <class M> const WireRecord* tie(Schema& schema, const Descriptor& type) {
    WireRecord& record = schema.records.emplace_back();
    record.prototype = schema.factory.GetPrototype(&type);
    const M fields{};
    M::each(fields, [&]<class T>(const char* name, const T&) { record.fields.push_back(tieField<T>(schema, type, name)); });
    return &record;
}

// Records of our own (p_...) need no type of the same name: they follow the fields that hold them.
bool travelsAlone(std::string_view name) { return !name.starts_with("p_"); }

void tieAll(Schema& schema) {
    everyMessage([&]<class M>() {
        const Descriptor* type = schema.pool.FindMessageTypeByName(M::messageName);
        if (!type && travelsAlone(M::messageName)) schema.lacking.insert(M::messageName);
        wireRecord<M> = type ? tie<M>(schema, *type) : nullptr;
    });
}

std::int64_t numberIn(const std::string& text) {
    std::int64_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}
}

std::vector<std::string> RegisterPBFile(const Files& files) {
    google::protobuf::SetLogHandler(logLibraryMessage);
    auto schema = std::make_unique<Schema>();
    for (const char* name : pbFileList) addSet(*schema, files, name);
    tieAll(*schema);
    for (const std::string& name : schema->lacking) devLog("the descriptor sets lack {}", name);
    registeredSchema() = std::move(schema);
    const auto& lacking = registeredSchema()->lacking;
    return {lacking.begin(), lacking.end()};
}

std::unique_ptr<Message> emptyMessage(const WireRecord* record, const char* name) {
    if (record) return std::unique_ptr<Message>(record->prototype->New());
    devLog("no descriptor set has the message {}", name);
    return nullptr;
}

void putNumber(Message& to, const FieldDescriptor& field, std::int64_t value) {
    const auto& access = *to.GetReflection();
    const auto set = [&](auto one, auto another, auto typed) {
        if (field.is_repeated()) (access.*another)(&to, &field, typed);
        else (access.*one)(&to, &field, typed);
    };
    using R = google::protobuf::Reflection;
    switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32: return set(&R::SetInt32, &R::AddInt32, static_cast<std::int32_t>(value));
    case FieldDescriptor::CPPTYPE_INT64: return set(&R::SetInt64, &R::AddInt64, value);
    case FieldDescriptor::CPPTYPE_UINT32: return set(&R::SetUInt32, &R::AddUInt32, static_cast<std::uint32_t>(value));
    case FieldDescriptor::CPPTYPE_UINT64: return set(&R::SetUInt64, &R::AddUInt64, static_cast<std::uint64_t>(value));
    case FieldDescriptor::CPPTYPE_BOOL: return set(&R::SetBool, &R::AddBool, value != 0);
    case FieldDescriptor::CPPTYPE_ENUM: return set(&R::SetEnumValue, &R::AddEnumValue, static_cast<int>(value));
    case FieldDescriptor::CPPTYPE_STRING: return putText(to, field, std::to_string(value));
    default: return;
    }
}

void putText(Message& to, const FieldDescriptor& field, const std::string& value) {
    const auto& access = *to.GetReflection();
    if (field.cpp_type() == FieldDescriptor::CPPTYPE_ENUM) {
        const auto* named = field.enum_type()->FindValueByName(value);
        return putNumber(to, field, named ? named->number() : 0);
    }
    if (field.cpp_type() != FieldDescriptor::CPPTYPE_STRING) return putNumber(to, field, numberIn(value));
    if (field.is_repeated()) access.AddString(&to, &field, value);
    else access.SetString(&to, &field, value);
}

Message& addRecord(Message& to, const FieldDescriptor& field) {
    const auto& access = *to.GetReflection();
    return field.is_repeated() ? *access.AddMessage(&to, &field) : *access.MutableMessage(&to, &field);
}

std::int64_t numberOf(const Message& from, const FieldDescriptor& field, int index) {
    const auto& access = *from.GetReflection();
    const auto get = [&](auto one, auto nth) {
        return static_cast<std::int64_t>(field.is_repeated() ? (access.*nth)(from, &field, index) : (access.*one)(from, &field));
    };
    using R = google::protobuf::Reflection;
    switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32: return get(&R::GetInt32, &R::GetRepeatedInt32);
    case FieldDescriptor::CPPTYPE_INT64: return get(&R::GetInt64, &R::GetRepeatedInt64);
    case FieldDescriptor::CPPTYPE_UINT32: return get(&R::GetUInt32, &R::GetRepeatedUInt32);
    case FieldDescriptor::CPPTYPE_UINT64: return get(&R::GetUInt64, &R::GetRepeatedUInt64);
    case FieldDescriptor::CPPTYPE_BOOL: return get(&R::GetBool, &R::GetRepeatedBool);
    case FieldDescriptor::CPPTYPE_ENUM: return get(&R::GetEnumValue, &R::GetRepeatedEnumValue);
    default: return numberIn(textOf(from, field, index));
    }
}

std::string textOf(const Message& from, const FieldDescriptor& field, int index) {
    const auto& access = *from.GetReflection();
    switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_STRING:
        return field.is_repeated() ? access.GetRepeatedString(from, &field, index) : access.GetString(from, &field);
    case FieldDescriptor::CPPTYPE_ENUM:
        return (field.is_repeated() ? access.GetRepeatedEnum(from, &field, index) : access.GetEnum(from, &field))->name();
    case FieldDescriptor::CPPTYPE_DOUBLE:
    case FieldDescriptor::CPPTYPE_FLOAT:
    case FieldDescriptor::CPPTYPE_MESSAGE: return {};
    default: return std::to_string(numberOf(from, field, index));
    }
}

const Message& recordOf(const Message& from, const FieldDescriptor& field, int index) {
    const auto& access = *from.GetReflection();
    return field.is_repeated() ? access.GetRepeatedMessage(from, &field, index) : access.GetMessage(from, &field);
}

bool has(const Message& from, const FieldDescriptor& field) { return from.GetReflection()->HasField(from, &field); }

int countOf(const Message& from, const FieldDescriptor& field) { return from.GetReflection()->FieldSize(from, &field); }
