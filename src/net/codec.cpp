/*
 * Turns message structs into protobuf bytes and back without generated classes. RegisterPBFile
 * loads the descriptor sets and ties each struct's fields to wire fields of the same name;
 * encodeRecord and decodeRecord then follow these ties, reaching into the struct by offsets. Both
 * use one registered schema, so registration must come first: without it, encoding gives an empty
 * string and decoding false.
 */
#include "net/codec.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/stubs/logging.h>

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>

#include "core/io/files.h"
#include "core/log.h"
#include "core/type_layout.h"
#include "messages/all.h"
#include "net/wire_value.h"

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {
struct WireRecord;

// The descriptor and the inner record belong to the schema and end with it.
struct WireField {
    const FieldLayout* field;
    const FieldDescriptor* descriptor;
    const WireRecord* record;  // of a field that holds records
};

// A struct and the message of the sets that it is tied to. Fields that one of them lacks are left out.
struct WireRecord {
    // Owned by the schema's factory; New makes the empty messages that are filled or parsed.
    const Message* prototype;
    std::vector<WireField> fields;
};

struct Schema {
    google::protobuf::DescriptorPool pool;
    google::protobuf::DynamicMessageFactory factory{&pool};  // ends before its pool
    // A deque, because adding at its end doesn't move the records already there. Ties keep
    // pointers to them, and tie holds a reference while it adds inner ones.
    std::deque<WireRecord> records;
    // The transparent comparison lets a string_view be looked up without building a string.
    std::map<std::string, const WireRecord*, std::less<>> messages;
    std::set<std::string> lacking;
};

// Null until the first registration has succeeded.
std::unique_ptr<Schema>& registeredSchema() {
    static std::unique_ptr<Schema> schema;
    return schema;
}

// Broken texts from outside bring a complaint for every field of every message, so each complaint is logged once.
void logLibraryMessage(google::protobuf::LogLevel, const char*, int, const std::string& text) {
    logOnce(text, "messages: {}", text);
}

void addSet(Schema& schema, const Files& files, const char* name) {
    google::protobuf::FileDescriptorSet set;
    const auto bytes = files.read(name);
    // A set without files counts as damaged, which also guarantees the first file that is logged
    // below.
    if (!bytes || !set.ParseFromString(*bytes) || set.file().empty())
        throw std::runtime_error(std::string(name) + ": missing or damaged");
    // A file can be built only after the files that it imports, so the order within a set and
    // between sets matters.
    for (const auto& file : set.file())
        if (!schema.pool.BuildFile(file))
            throw std::runtime_error(std::string(name) + ": does not fit the sets before it");
    routineLog("register proto file name: {}", set.file(0).name());
}

const TypeLayout& valueOf(const TypeLayout& type) { return type.item ? *type.item : type; }

// A repeated field fits only a list, and a message field only a record or a list of records. A
// field that the set lacks fits nothing.
bool fits(const FieldDescriptor* wire, const TypeLayout& type) {
    return wire && wire->is_repeated() == (type.kind == TypeLayout::List) &&
           (wire->message_type() != nullptr) == (valueOf(type).kind == TypeLayout::Record);
}

// A record inside a message is tied through the field that holds it, whatever its type is called in the set.
const WireRecord* tie(Schema& schema, const TypeLayout& type, const Descriptor& descriptor) {
    // Added before its fields are tied, so the reference must survive the records that the
    // recursion adds.
    WireRecord& record = schema.records.emplace_back(WireRecord{schema.factory.GetPrototype(&descriptor), {}});
    for (const FieldLayout& field : type.fields) {
        const FieldDescriptor* wire = descriptor.FindFieldByName(field.name);
        if (!fits(wire, *field.type)) {
            schema.lacking.insert(descriptor.full_name() + "." + field.name);
            continue;
        }
        // Every use of a record type gets ties of its own, all the way down, so a type must not
        // hold itself.
        const WireRecord* inner =
            wire->message_type() ? tie(schema, valueOf(*field.type), *wire->message_type()) : nullptr;
        record.fields.push_back({&field, wire, inner});
    }
    return &record;
}

void tieMessage(Schema& schema, const char* name, const TypeLayout& type) {
    // A missing message is listed as lacking unless its name begins with "p_".
    const Descriptor* descriptor = schema.pool.FindMessageTypeByName(name);
    if (descriptor)
        schema.messages[name] = tie(schema, type, *descriptor);
    else if (!std::string_view(name).starts_with("p_"))
        schema.lacking.insert(name);
}

const WireRecord* wireRecord(const char* name) {
    if (const Schema* schema = registeredSchema().get())
        if (const auto found = schema->messages.find(std::string_view(name)); found != schema->messages.end())
            return found->second;
    logOnce(name, "no registered descriptor set has the message {}", name);
    return nullptr;
}

// Declared ahead, because records hold values and values can be records: each pair of functions
// calls the other.
void write(Message& to, const WireRecord& record, const void* from);
void read(const Message& from, const WireRecord& record, void* to);

// The pointer must be to the very struct that the layout describes, as nothing here can check it.
void* at(void* record, const FieldLayout& field) { return static_cast<std::byte*>(record) + field.offset; }
const void* at(const void* record, const FieldLayout& field) {
    return static_cast<const std::byte*>(record) + field.offset;
}

void writeValue(Message& to, const WireField& field, const TypeLayout& type, const void* value) {
    if (field.record)
        write(addRecord(to, *field.descriptor), *field.record, value);
    else if (type.kind == TypeLayout::Text)
        putText(to, *field.descriptor, *static_cast<const std::string*>(value));
    else
        putNumber(to, *field.descriptor, integerAt(type, value));
}

// Only empty texts and integers of zero count as defaults. A single record is therefore written
// even when all it holds is zero.
bool isDefault(const TypeLayout& type, const void* value) {
    return type.kind == TypeLayout::Text ? static_cast<const std::string*>(value)->empty()
                                         : type.isInteger() && !integerAt(type, value);
}

void write(Message& to, const WireRecord& record, const void* from) {
    for (const WireField& field : record.fields) {
        const TypeLayout& type = *field.field->type;
        const void* value = at(from, *field.field);
        // Items of a list are written whatever their value, so that {0, 5} arrives as two items. A
        // single value is skipped when it is a default, unless the wire field is required.
        if (type.item)
            type.visit(value, [&](std::int64_t, const void* item) { writeValue(to, field, *type.item, item); });
        else if (field.descriptor->is_required() || !isDefault(type, value))
            writeValue(to, field, type, value);
    }
}

void readValue(const Message& from, const WireField& field, int index, const TypeLayout& type, void* value) {
    if (field.record)
        read(recordOf(from, *field.descriptor, index), *field.record, value);
    else if (type.kind == TypeLayout::Text)
        *static_cast<std::string*>(value) = textOf(from, *field.descriptor, index);
    else
        setInteger(type, value, numberOf(from, *field.descriptor, index));
}

void read(const Message& from, const WireRecord& record, void* to) {
    for (const WireField& field : record.fields) {
        const TypeLayout& type = *field.field->type;
        void* value = at(to, *field.field);
        // A list gets one item for each in the message. A single field is read at index 0 whether
        // the bytes held it or not.
        const int count = type.item ? countOf(from, *field.descriptor) : 0;
        for (int i = 0; i < count; ++i) readValue(from, field, i, *type.item, type.add(value, i));
        if (!type.item) readValue(from, field, 0, type, value);
    }
}
}  // namespace

std::vector<std::string> RegisterPBFile(const Files& files) {
    // Set before the first set is parsed, so that complaints about damaged sets reach the log too.
    google::protobuf::SetLogHandler(logLibraryMessage);
    // Built aside and registered only at the end: when a set is missing or damaged, the exception
    // leaves the earlier schema in use.
    auto schema = std::make_unique<Schema>();
    for (const char* name : pbFileList) addSet(*schema, files, name);
    everyMessage([&]<class M>() { tieMessage(*schema, M::messageName, layoutOf<M>()); });
    for (const std::string& name : schema->lacking) devLog("the descriptor sets lack {}", name);
    // Copied before the schema is moved away.
    std::vector<std::string> lacking(schema->lacking.begin(), schema->lacking.end());
    registeredSchema() = std::move(schema);
    return lacking;
}

std::string encodeRecord(const char* messageName, const void* message) {
    // The same empty string can come from a message that has nothing but defaults.
    const WireRecord* record = wireRecord(messageName);
    if (!record) return {};
    const std::unique_ptr<Message> wire(record->prototype->New());
    write(*wire, *record, message);
    // The partial form doesn't insist on required fields, so one that the struct lacks is simply
    // left out.
    return wire->SerializePartialAsString();
}

bool decodeRecord(const char* messageName, std::string_view bytes, void* emptyMessage) {
    const WireRecord* record = wireRecord(messageName);
    if (!record) return false;
    const std::unique_ptr<Message> wire(record->prototype->New());
    // Parsed in full before anything is read, so damaged bytes leave the caller's message
    // untouched.
    if (!wire->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size()))) return false;
    read(*wire, *record, emptyMessage);
    return true;
}
