// Writes a header with plain structs for each descriptor set: make_messages OUT_FOLDER base.pb account.pb ...
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/descriptor_database.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

namespace {
using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::FileDescriptor;

// A file that stays the same keeps its time, so that nothing that includes it is built again.
void writeChanged(const std::filesystem::path& path, const std::string& text) {
    // A missing file makes the stream false, so the text is written. Both sides are read and
    // written in binary, so the comparison is byte for byte with no change of line ends.
    std::ifstream old(path, std::ios::binary);
    if (old && std::string(std::istreambuf_iterator<char>(old), {}) == text) return;
    std::ofstream(path, std::ios::binary) << text;
}

// Only the stem of the name counts: "base.proto" gives "messages/base.h". The include lines and
// the written paths both come from here, so they agree, but two files with the same stem would
// share one header.
std::string headerName(const FileDescriptor& file) {
    return "messages/" + std::filesystem::path(file.name()).stem().string() + ".h";
}

// Names of the wire that C++ keeps for itself get an underscore.
std::string memberName(const std::string& wireName) {
    // Only the C++ name changes, "default" to "default_"; writeStruct still passes the wire name
    // to the visitor as text.
    static const std::set<std::string> keywords{"class",    "default", "delete", "new",
                                                "operator", "private", "public", "switch"};
    return keywords.contains(wireName) ? wireName + "_" : wireName;
}

// Gives the type of a single value; memberType wraps it for repeated and optional fields. A
// message gives its short name without the package, since the structs are written outside any
// namespace. Kinds that aren't listed, such as enums and floats, throw and end the run.
std::string valueType(const FieldDescriptor& field) {
    switch (field.type()) {
        case FieldDescriptor::TYPE_BOOL: return "bool";
        case FieldDescriptor::TYPE_INT32: return "std::int32_t";
        case FieldDescriptor::TYPE_INT64: return "std::int64_t";
        case FieldDescriptor::TYPE_UINT32: return "std::uint32_t";
        case FieldDescriptor::TYPE_STRING:
        case FieldDescriptor::TYPE_BYTES: return "std::string";
        case FieldDescriptor::TYPE_MESSAGE: return field.message_type()->name();
        default: throw std::runtime_error(field.full_name() + ": no plain type for this kind of field");
    }
}

std::string memberType(const FieldDescriptor& field) {
    if (field.is_repeated()) return "std::vector<" + valueType(field) + ">";
    if (field.has_optional_keyword()) return "std::optional<" + valueType(field) + ">";
    return valueType(field);
}

// The result is joined straight onto the member name, hence the leading space: a plain int32 field
// gets " = 0". Without this a number would start out indeterminate. Strings, records, vectors and
// optionals start empty with "{}".
std::string initialValue(const FieldDescriptor& field) {
    const bool isNumber =
        field.cpp_type() != FieldDescriptor::CPPTYPE_STRING && field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE;
    if (!isNumber || field.is_repeated() || field.has_optional_keyword()) return "{}";
    return field.type() == FieldDescriptor::TYPE_BOOL ? " = false" : " = 0";
}

// Pairs by name within one file: "c2s_login" drops its first 4 characters and looks for
// "s2c_login". An empty result means there is no reply, and writeStruct then leaves out Reply.
std::string replyTo(const Descriptor& request) {
    if (!request.name().starts_with("c2s_")) return {};
    const std::string name = "s2c_" + request.name().substr(4);
    return request.file()->FindMessageTypeByName(name) ? name : std::string();
}

void writeStruct(std::ostream& out, const Descriptor& message) {
    // Map fields end here too, because protobuf describes their entries as a nested type.
    if (message.nested_type_count() > 0)
        throw std::runtime_error(message.full_name() + ": records stand on their own, not inside others");
    out << "struct " << message.name() << " {\n"
        << "    static constexpr const char* messageName = \"" << message.name() << "\";\n";
    // The word "struct" in the alias also declares the reply, so its definition may come later in
    // the header.
    if (const std::string reply = replyTo(message); !reply.empty())
        out << "    using Reply = struct " << reply << ";\n";
    // Collects the body of each() while the members go straight to out, so one loop keeps both in
    // the order of the descriptor.
    std::string fields;
    for (int i = 0; i < message.field_count(); ++i) {
        const FieldDescriptor& field = *message.field(i);
        out << "    " << memberType(field) << ' ' << memberName(field.name()) << initialValue(field) << ";\n";
        fields += "        field(\"" + field.name() + "\", self." + memberName(field.name()) + ");\n";
    }
    // With no fields the body of each() is empty and neither parameter is used.
    const char* unused = fields.empty() ? "[[maybe_unused]] " : "";
    out << "    static void each(" << unused << "auto& self, " << unused << "auto&& field) {\n"
        << fields << "    }\n"
        << "    bool operator==(const " << message.name() << "&) const = default;\n"
        << "};\n\n";
}

// A struct can only hold what was declared before it.
void writeWithParts(std::ostream& out, const Descriptor& message, std::set<const Descriptor*>& written) {
    // The message is marked before its parts are visited, so messages that refer to each other
    // can't recurse forever.
    if (!written.insert(&message).second) return;
    // Parts from other files are skipped, as their headers are included at the top.
    for (int i = 0; i < message.field_count(); ++i)
        if (const Descriptor* part = message.field(i)->message_type(); part && part->file() == message.file())
            writeWithParts(out, *part, written);
    writeStruct(out, message);
}

void writeHeader(const std::filesystem::path& folder, const FileDescriptor& file) {
    // The whole header is built in memory first, because writeChanged compares it with the old
    // one.
    std::ostringstream out;
    out << "#pragma once\n// Made from proto/" << file.name() << ".\n\n"
        << "#include <cstdint>\n#include <optional>\n#include <string>\n#include <vector>\n\n";
    for (int i = 0; i < file.dependency_count(); ++i) out << "#include \"" << headerName(*file.dependency(i)) << "\"\n";
    out << '\n';
    std::set<const Descriptor*> written;
    for (int i = 0; i < file.message_type_count(); ++i) writeWithParts(out, *file.message_type(i), written);
    writeChanged(folder / headerName(file), out.str());
}

void writeList(const std::filesystem::path& folder, const std::vector<const FileDescriptor*>& files) {
    std::ostringstream all;
    all << "#pragma once\n\n";
    for (const FileDescriptor* file : files) all << "#include \"" << headerName(*file) << "\"\n";
    all << "\n// Calls visit.operator()<M>() for every message and record.\nvoid everyMessage(auto&& visit) {\n";
    for (const FileDescriptor* file : files)
        for (int i = 0; i < file->message_type_count(); ++i)
            all << "    visit.template operator()<" << file->message_type(i)->name() << ">();\n";
    all << "}\n\n// The descriptor sets in the order in which they build on each other.\ninline constexpr const char* "
           "pbFileList[] = {\n";
    for (const FileDescriptor* file : files)
        all << "    \"res/pb/" << std::filesystem::path(file->name()).stem().string() << ".pb\",\n";
    all << "};\n";
    writeChanged(folder / "messages/all.h", all.str());
}

google::protobuf::FileDescriptorProto readSet(const char* path) {
    google::protobuf::FileDescriptorSet set;
    std::ifstream in(path, std::ios::binary);
    // A file that can't be opened ends up here as well.
    if (!set.ParseFromIstream(&in) || set.file_size() != 1)
        throw std::runtime_error(std::string(path) + ": not a set of one file");
    return set.file(0);
}

// Puts imports first, depth first: if account imports base, the list is base, account, whichever
// was named first. A file already in the list is skipped, so shared imports appear once.
void addAfterImports(const FileDescriptor* file, std::vector<const FileDescriptor*>& files) {
    if (std::ranges::count(files, file)) return;
    for (int i = 0; i < file->dependency_count(); ++i) addAfterImports(file->dependency(i), files);
    files.push_back(file);
}
}  // namespace

int main(int count, char** arguments) try {
    if (count < 3 || arguments[1][0] == '-') {
        std::cerr << "usage: make_messages FOLDER SET...\n"
                     "Writes the structs of the messages in these descriptor sets (.pb) into FOLDER/messages.\n";
        return 2;
    }
    const std::filesystem::path folder = arguments[1];
    std::filesystem::create_directories(folder / "messages");
    // The pool keeps a pointer to this database and reads from it on demand, so it must be
    // declared first and outlive the pool.
    google::protobuf::SimpleDescriptorDatabase sets;
    std::vector<std::string> names;
    for (int i = 2; i < count; ++i) {
        const auto set = readSet(arguments[i]);
        sets.Add(set);
        names.push_back(set.name());
    }
    google::protobuf::DescriptorPool pool(&sets);
    std::vector<const FileDescriptor*> files;
    // Lookups start only after every set is added, so the order of the arguments doesn't matter. A
    // file whose import wasn't given comes back null.
    for (const std::string& name : names) {
        const FileDescriptor* file = pool.FindFileByName(name);
        if (!file) throw std::runtime_error(name + ": does not fit the others");
        addAfterImports(file, files);
    }
    // By now every file has been resolved, so a missing import stops the run before any header is
    // written.
    for (const FileDescriptor* file : files) writeHeader(folder, *file);
    writeList(folder, files);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
