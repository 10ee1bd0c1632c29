#include "net/codec.h"

#include <gmock/gmock.h>
#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <set>

#include "core/io/files.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "core/type_layout.h"
#include "messages/all.h"
#include "net/message_table.h"

namespace {
// Gives every field of a message, however deep, a value of its own.
void fill(const TypeLayout& type, void* value) {
    static std::int64_t count = 0;
    ++count;
    for (const FieldLayout& field : type.fields) fill(*field.type, static_cast<std::byte*>(value) + field.offset);
    for (int i = 0; type.item && i < (type.kind == TypeLayout::List ? 2 : 1); ++i) fill(*type.item, type.add(value, i));
    if (type.kind == TypeLayout::Text)
        *static_cast<std::string*>(value) = "文" + std::to_string(count);
    else
        setInteger(type, value, type.kind == TypeLayout::Int64 ? (std::int64_t{1} << 40) + count : count);
}

std::string textOf(const TypeLayout& type, const void* value) {
    std::string text;
    for (const FieldLayout& field : type.fields)
        text += std::string(field.name) + '=' +
                textOf(*field.type, static_cast<const std::byte*>(value) + field.offset) + ' ';
    if (type.item)
        type.visit(value, [&](std::int64_t, const void* item) { text += '[' + textOf(*type.item, item) + ']'; });
    if (type.kind == TypeLayout::Text) return *static_cast<const std::string*>(value);
    return type.isInteger() ? std::to_string(integerAt(type, value)) : text;
}

void expectArrival(const char* name, const TypeLayout& type, void* sent, void* received) {
    fill(type, sent);
    ASSERT_TRUE(decodeRecord(name, encodeRecord(name, sent), received)) << name;
    ASSERT_EQ(textOf(type, sent), textOf(type, received)) << name;
}

std::string file(const std::string& name) { return Files(ScratchFolder().path).read(name).value(); }
}  // namespace

class CodecTest : public testing::Test {
protected:
    ScratchFolder scratch;
    Files files{scratch.path};
};

TEST_F(CodecTest, EveryMessageArrivesAsItWasSent) {
    EXPECT_THAT(RegisterPBFile(files), testing::IsEmpty());
    everyMessage([]<class M>() {
        M sent, received;
        expectArrival(M::messageName, layoutOf<M>(), &sent, &received);
    });
}

TEST_F(CodecTest, TheTableAndTheSchemaNameTheSameMessages) {
    std::set<std::string> inTable{"message", "s2c_local_chat_msg"}, inSchema;
    for (const MessageEntry& entry : msgTable()) {
        if (entry.fromClient()) inTable.insert("c2s_" + std::string(entry.key));
        if (entry.fromServer()) inTable.insert("s2c_" + std::string(entry.key));
    }
    everyMessage([&]<class M>() {
        if (!std::string_view(M::messageName).starts_with("p_")) inSchema.insert(M::messageName);
    });
    std::vector<std::string> inOneOnly;
    std::ranges::set_symmetric_difference(inTable, inSchema, std::back_inserter(inOneOnly));
    EXPECT_THAT(inOneOnly, testing::IsEmpty());
    EXPECT_EQ(findMessage("role_info")->form, MessageForm::Push);
    EXPECT_EQ(findMessage("role_infos"), nullptr);
}

// Another server numbers its fields its own way, sends enums where we have texts, and lacks what it doesn't know.
TEST_F(CodecTest, FollowsTheRegisteredSets) {
    google::protobuf::FileDescriptorSet set;
    ASSERT_TRUE(set.ParseFromString(file("res/pb/building.pb")));
    for (auto& message : *set.mutable_file(0)->mutable_message_type()) {
        if (message.name() != "c2s_operate_building") continue;
        message.mutable_field(0)->set_number(9);
        message.mutable_field(0)->set_type(google::protobuf::FieldDescriptorProto::TYPE_ENUM);
        message.mutable_field(0)->set_type_name("operation");
        message.mutable_field()->RemoveLast();
    }
    auto& operation = *set.mutable_file(0)->add_enum_type();
    operation.set_name("operation");
    for (const char* name : {"none", "operate_building_upgrade"}) {
        operation.add_value()->set_name(name);
        operation.mutable_value()->rbegin()->set_number(operation.value_size() - 1);
    }
    ASSERT_TRUE(files.writeWhole("res/pb/building.pb", set.SerializeAsString()));

    EXPECT_THAT(RegisterPBFile(files), testing::ElementsAre("c2s_operate_building.operate"));
    const c2s_operate_building sent{.type = "operate_building_upgrade", .index = {7}, .operate = 2};
    EXPECT_EQ(encode(sent), std::string("\x12\x01\x07\x48\x01", 5));
    c2s_operate_building received;
    ASSERT_TRUE(decode(encode(sent), received));
    EXPECT_EQ(received, (c2s_operate_building{.type = "operate_building_upgrade", .index = {7}}));
}

TEST_F(CodecTest, RefusesWhatIsNoMessageAndLogsBrokenTextsOnce) {
    RegisterPBFile(files);
    s2c_role_change_name name{.name = "old"};
    EXPECT_FALSE(decode("\x0a\x7f short", name));
    EXPECT_EQ(name.name, "old");

    const LogCapture log;
    for (int i = 0; i < 100; ++i) EXPECT_FALSE(decode("\x0a\x02\xff\xfe", name));
    EXPECT_EQ(log.lines().size(), 1u);
}
