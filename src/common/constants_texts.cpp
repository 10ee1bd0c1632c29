/*
 * Turns the numbers by which windows, dialogs and server refusals name a text into the Chinese
 * wording that the player sees, and reads longer lists of lines from files. Each of the four
 * lookups has a constant table of its own, so a number has a meaning only together with its
 * lookup. The pointers lead to string literals: they stay valid for the whole run and nobody frees
 * them.
 */
#include "common/constants_texts.h"

#include "core/io/files.h"
#include "core/log.h"
#include "core/text.h"

const char* jq_popup_text(int id) {
    // static constexpr builds the table once, at compile time, instead of on every call. The
    // wording names resources differently from the ids: noGold speaks of 黑铁, noWater of 金币 and
    // noOil of 魔金. Go by the id, not by the word in the text, when an entry changes.
    static constexpr auto texts = byId<const char*>({
        {popupText::hint, "提示"},
        {popupText::attackEndsShield, "进攻其他玩家会导致护盾消失，确定要开始进攻吗？"},
        {popupText::leaveClan, "确定退出当前联盟？"},
        {popupText::joinClan, "确认加入此联盟？"},
        {popupText::replaceLayout, "是否替换现有阵型?"},
        {popupText::leaveBattleTitle, "退出战斗"},
        {popupText::leaveWithoutVictory, "您还没有获得战斗胜利，现在退出将无法获得奖励，确定退出吗？"},
        {popupText::leaveBeforeTheEnd, "当前战斗还没有结束，继续战斗可能获得更好的奖励，确定退出吗？"},
        {popupText::cancelUpgradeTitle, "取消升级"},
        {popupText::halfComesBack, "是否取消建造，若取消建造只会退还建造费用的一半?"},
        {popupText::noBuilder, "工人不足"},
        {popupText::finishShortestJob, "是否立即完成一个加速时间最少的建筑？"},
        {popupText::boostWillEnd, "升级建筑会取消当前加速状态，是否继续?"},
        {popupText::overflowTitle, "资源已满"},
        {popupText::takeDespiteOverflow, "继续领取会损失多余资源,是否领取?"},
        {popupText::removeFriend, "确定删除好友吗？删除后将清空与好友之间的所有切磋和聊天信息。"},
        {popupText::removeFriendTitle, "删除好友"},
        {popupText::cannotAffordClan, "创建联盟所需金钱不足！"},
        {popupText::stopWarSearch, "停止搜索联盟战？"},
        {popupText::heroGarrisonTitle, "英雄驻守"},
        {popupText::heroGrowthTitle, "英雄培养"},
        {popupText::topColor, "已经达到最高品级，无需再次进阶！"},
        {popupText::topStars, "已经达到最高星级，无需再次升星！"},
        {popupText::topAptitude, "已经达到最高资质，无需再次喂养！"},
        {popupText::fightForMaterials, "所需的材料不足，是否征战副本来获得材料？"},
        {popupText::fightForHero, "该英雄未获得，需征战副本方可获得！"},
        {popupText::acceptAptitudeSplit, "是否要接受新的资质分配方式，一旦接受将无法撤销。"},
        {popupText::aptitudeSplitPending, "您新分配的资质点数尚未接受无法生效，继续关闭界面将不会变更资质。"},
        {popupText::costsGems, "需要消耗宝石。"},
        {popupText::quitWithOpenTasks, "您今天还有未完成的任务\n您确定要离开游戏？"},
        {popupText::tooManyFriends, "您的好友数量已达上限，请清理后再添加。"},
        {popupText::noResource, "资源不足"},
        {popupText::noGold, "黑铁不足"},
        {popupText::noWater, "金币不足"},
        {popupText::noOil, "魔金不足"},
        {popupText::noGems, "宝石不足"},
        {popupText::noArmy, "请先训练军队或设置上阵英雄"},
        {popupText::storagesFull, "资源已满"},
        {popupText::noClan, "尚未加入联盟"},
        {popupText::finishActiveLayout, "当前阵型为启用阵型,请先完成阵型!"},
        {popupText::layoutUnfinished, "还有未放置的建筑,请先完成阵型!"},
        {popupText::layoutUnderObstacle, "还有未放置的建筑,请先完成阵型!(被新的障碍点 遮挡)"},
        {popupText::layoutUnderTombstone, "还有未放置的建筑,请先完成阵型!(被墓碑 遮挡)"},
        {popupText::forbiddenWords, "输入的字符串存在非法字符!"},
        {popupText::allBuilt, "此建筑数量已经达到上限"},
        {popupText::noVassalPlace, "奴隶位置不足"},
        {popupText::townHallLimitsVassals, "大本等级不足，无法在继续奴隶其他人!"},
        {popupText::townHallTooLow, "大本等级不足"},
        {popupText::opensAtTownHall3, "大本等级3级时开放"},
        {popupText::noSuchPlayerId, "该ID不存在，请输入正确的玩家ID。（查看玩家信息时可查询对方的ID）"},
        {popupText::noPlaceForBuilding, "没有位置摆放此建筑"},
    });
    // An id without an entry gives null, so a caller that may hold such an id has to check before
    // it makes a string of the result.
    return texts[id];
}

const char* jq_tipsTest(int id) {
    // energyGivenStart and energyGivenEnd are the two halves of one sentence, with room for a name
    // between them: 你向, the name, 赠送了体力！ Neither can be reworded without the other.
    static constexpr auto texts = byId<const char*>({
        {tipText::dropAtTheEdge, "请在边界外的空地上投放部队！"},
        {tipText::villageRazed, "敌方村庄已被夷为平地，大获全胜！"},
        {tipText::topLevel, "已经达到最高等级！"},
        {tipText::buildingFinished, "完工了！"},
        {tipText::buildingCancelled, "已取消，返还一半费用。"},
        {tipText::unanswered, "上一步还没有收到服务器的答复，请稍候。"},
        {tipText::castleInRuins, "联盟城堡还是一片废墟，先重建它吧！"},
        {tipText::tooManyFriends, "好友已满"},
        {tipText::messageEmpty, "说点什么吧，信息不能为空！"},
        {tipText::rescueNeedsTownHall3, "大本营达到3级后才能出手相救。"},
        {tipText::messageTooLong, "信息太长了，请精简一些。"},
        {tipText::energyGivenStart, "你向"},
        {tipText::energyGivenEnd, "赠送了体力！"},
        {tipText::barracksBoostOpen, "训练营加速特惠开启，练兵趁现在！"},
        {tipText::darkBarracksBoostOpen, "异界传送门加速特惠开启！"},
        {tipText::spellFactoryBoostOpen, "巫术小屋加速特惠开启！"},
        {tipText::goldMineBoostOpen, "黑铁矿洞加速特惠开启！"},
        {tipText::oilDrillBoostOpen, "魔金钻机加速特惠开启！"},
    });
    return texts[id];
}

const char* errorTest(int errcode) {
    // The keys are bare numbers that have to agree with ErrorCode in the header. The compiler
    // doesn't compare the two, so a code that is added or renumbered there must be changed here by
    // hand.
    static constexpr auto texts = byId<const char*>({
        {1, "这个请求服务器听不懂，请更新客户端。"},
        {2, "目标已经不存在了。"},
        {3, "资源不足。"},
        {4, "宝石不足。"},
        {5, "所需物品不足。"},
        {6, "等级不足。"},
        {7, "次数或数量已达上限。"},
        {8, "没有空闲的工人。"},
        {9, "它正忙着呢，请稍后再来。"},
        {10, "没有足够的空间。"},
        {11, "冷却中，请稍后再试。"},
        {12, "奖励已经领取过了。"},
        {14, "体力不足。"},
        {15, "尚未解锁。"},
        {16, "这个名字不能使用，换一个吧。"},
        {17, "你的权限不足。"},
        {18, "你还没有加入联盟。"},
        {19, "你已经有联盟了。"},
        {20, "联盟人数已满。"},
        {21, "找不到这位玩家。"},
        {22, "附近没有合适的对手，请稍后再试。"},
        {23, "对方正处于护盾保护中。"},
        {24, "现在没有开放。"},
        {25, "没有这个礼包码，请检查一下。"},
        {26, "进阶失败了，材料和费用都已用掉，再试一次吧！"},
        {27, "对方正在线上，等他离开再来吧。"},
        {28, "对方正在遭受别人的攻击，请稍后再来。"},
        {29, "对方的好友已满，暂时加不了他。"},
        {30, "对方今天收到的体力已满，明天再送吧。"},
        {31, "不能攻打自己联盟的成员。"},
        {32, "这场战斗的录像已经过期，不能回放了。"},
        {40, "你的奖杯数还达不到这个联盟的要求。"},
        {41, "这个联盟暂不接收新成员。"},
        {42, "你已经申请过了，请等待联盟的答复。"},
        {43, "请先重建联盟城堡。"},
        {50, "不能征服自己的主人、自己的奴隶和大本营不到3级的玩家。"},
        {60, "联盟至少要有5名成员才能开战。"},
        {61, "联盟已经在寻找对手或正在交战。"},
        {62, "你不在这场联盟战的名单上。"},
        {63, "这个据点已经有两次进攻了，换一个吧。"},
        {999, "服务器开了小差，请稍后再试。"},
    });
    // There is no fallback at this point. Codes 13 and 114 are in the enum but not in the table,
    // so they give null like an unknown code, and not the text of 999. A caller that wants the
    // general text has to ask for 999 itself.
    return texts[errcode];
}

const char* jq_friend_text(int id) {
    // callForRescue is a format string with one %s, for the name of the player who holds the
    // sender. A new wording must keep exactly one %s. The other entries have no placeholder and
    // can be shown as they are.
    static constexpr auto texts = byId<const char*>({
        {friendText::list, "好友列表"},
        {friendText::viewProfile, "查看信息"},
        {friendText::viewClan, "查看联盟"},
        {friendText::remove, "删除好友"},
        {friendText::alreadyFriends, "已是好友"},
        {friendText::me, "我"},
        {friendText::search, "查找玩家"},
        {friendText::newMessage, "新消息"},
        {friendText::tooManyFound, "符合的玩家太多了，请输入更完整的名字。"},
        {friendText::noneFound, "没有找到这位玩家。"},
        {friendText::friendHasNoClan, "这位好友还没有加入联盟。"},
        {friendText::rescue, "解救好友"},
        {friendText::callForRescue, "我被%s奴役了，快来救救我！"},
    });
    return texts[id];
}

std::vector<std::string> readTextLines(const Files& files, const char* name) {
    const std::optional<std::string> text = files.read(name);
    // A missing file isn't fatal: it is logged, and from here on it is treated like an empty one.
    if (!text) logOnce(name, "{} is missing", name);
    // The empty string_view makes both branches a view, so the lines are cut from the buffer in
    // text without a copy of it.
    const auto lines = split(text ? *text : std::string_view(), "\r\n");
    // The result holds strings of its own, because text and its buffer end with this function.
    return {lines.begin(), lines.end()};
}
