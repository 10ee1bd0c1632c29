#include "platform/channel.h"

#include <gmock/gmock.h>

#include "platform/platform_data.h"
#include "support/game_screen.h"
#include "ui/common/dialogs.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// A shop's login as the game meets it on a phone.
class Shop : public HelloHV {
public:
    void loginCallback(const std::string&) override { asked.push_back("login"); }
    void logoutCallback(const std::string&) override { asked.push_back("logout"); }
    void exitCallback(const std::string&) override { asked.push_back("exit"); }
    void sendRoleReport(const std::string& json) override { asked.push_back(json); }
    const Delegates& answers() const { return delegates_; }

    std::vector<std::string> asked;
};

class Phone : public Native {
public:
    HelloHV* channel() override { return &shop; }
    void raise(std::string_view event) override { raised.emplace_back(event); }
    Shop shop;
    std::vector<std::string> raised;
};

}  // namespace

class ChannelTest : public testing::Test, public GameScreen {
protected:
    Phone phone;
    int quits = 0, restarts = 0;
    Host phoneHost{.clock = clock,
                   .random = random,
                   .files = files,
                   .settings = settings,
                   .stage = stage,
                   .pictures = pictures,
                   .figures = figures,
                   .ui = ui,
                   .sounds = sounds,
                   .http = http,
                   .native = phone,
                   .environment = [](const char*) { return std::nullopt; },
                   .restart = [this] { ++restarts; },
                   .quit = [this] { ++quits; }};
    Game onPhone{phoneHost};
};

TEST_F(ChannelTest, LogsInOutAndLeaves) {
    PlatformData& platform = *onPhone.platform;
    platform.RequestLogin();
    phone.shop.answers().callbackLoginSuccess(R"({"userId": "u7", "token": "a\/b\"c", "channelId": 12})");
    EXPECT_EQ(platform.ChannelData.userId, "u7");
    EXPECT_EQ(platform.ChannelData.token, "a/b\"c");
    EXPECT_EQ(platform.ChannelData.channelId, "12");
    platform.SetChannelData(R"({"userId": "u7", "token": "a\pb"})");
    EXPECT_EQ(platform.ChannelData.token, "a\\pb") << "some shops don't escape theirs";

    platform.RequestLogout();
    phone.shop.answers().callbackLogout("");
    EXPECT_EQ(restarts, 1);

    platform.RequestExitGame();
    EXPECT_THAT(phone.shop.asked, ElementsAre("login", "logout", "exit"));
    onPhone.dialogs->showPopup({.title = "提示", .text = "还在问"});
    phone.shop.answers().callbackExitNoDialog("");
    EXPECT_TRUE(onPhone.dialogs->popupPanel()) << "the open question stays";
    step(0.5);
    tap("Button_Confirm");
    EXPECT_EQ(quits, 1);
    EXPECT_THAT(phone.raised, ElementsAre("RQ_EXIT"));
}

TEST(RoleReportText, NamesWhatIsNotKnownYet) {
    const std::string known = roleJson(RoleReport::levelUp, {.roleId = 12345678901, .roleName = "阿铁"}, "u7");
    EXPECT_THAT(known, HasSubstr(R"("roleId":"12345678901")"));
    EXPECT_THAT(known, HasSubstr(R"("partyName":"无帮派")"));
    const std::string unknown = roleJson(RoleReport::createRole, {}, "u7");
    EXPECT_THAT(unknown, HasSubstr(R"("roleId":"u7")"));
    EXPECT_THAT(unknown, HasSubstr(R"("roleName":"Ordavia+u7")"));
}
