#include <algorithm>
#include <array>

#include "config/design_config.h"
#include "engine/node/action.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "hero/hero_requests.h"
#include "item/item_icon.h"
#include "messages/hero.h"
#include "net/requests.h"
#include "player/player.h"
#include "sound/sound_manager.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/common/remedy.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"
#include "ui/hero/develop_panels.h"
#include "ui/hero/hero_motion.h"
#include "ui/hero/hero_parts.h"
#include "ui/hero/hero_sheet.h"
#include "ui/hero/pages.h"

namespace {

// A panel of the window, and the step of growth that it takes.
struct Operation {
    EnumHeroDevelopPanelType panel;
    EnumHeroDevelopType step;
    const char *button, *title, *caption;
    int atTheTop;  // what is said when the hero has nothing more to reach
};
constexpr std::array<Operation, 4> operations{{
    {EPT_Evolution, EDT_Evolution, "Button_Evolution", "英雄进阶", "升阶", popupText::topColor},
    {EPT_StarUp, EDT_StarUp, "Button_StarUp", "英雄升星", "升星", popupText::topStars},
    {EPT_AptitudeAdd, EDT_AptitudeAdd, "Button_Aptitude_Add", "资质喂养", "喂养", popupText::topAptitude},
    {EPT_AptitudeDis, EDT_AptitudeRnd, "Button_Aptitude_Dis", "资质分配", "随机分配", popupText::topAptitude},
}};

// What a press of the main button meant. It waits through questions and purchases, and holds only while the window
// still shows the same.
struct Order {
    std::int64_t hero = 0;
    EnumHeroDevelopPanelType panel = EPT_MainPanel;
    int feed = FEED_NORMAL;
    friend bool operator==(const Order&, const Order&) = default;
};

int expeditionThatDrops(int item) {
    const auto sources = GetPromptList(item);
    return sources.empty() ? 0 : sources.front()->dungeon_id;
}

// Where a hero gains colour, stars and aptitude.
class VynHeroUIPanel_Develop : public Window {
public:
    explicit VynHeroUIPanel_Develop(const WindowSetup& setup);
    void opened(const DevelopPage& page);
    static std::vector<DevelopPage> examples(Game& game);
    bool back() override;

private:
    const Hero* hero() const { return GetHeroData(player(), chosen_.id); }
    const Operation* operation() const;  // null in the main panel
    Prices prices() const;
    bool isAdvised(std::int64_t hero, EnumHeroDevelopType step) const;

    void choose(HeroLine line);
    void switchControlPanel(EnumHeroDevelopPanelType panel, Pace pace = Pace::Moving);
    void giveUpProposal(std::function<void()> then);

    void refresh() override;
    void refreshHeroInfo_Attributed();
    void showNextColor(const Hero& hero);
    void refreshHeroInfo_Material();

    Order order() const { return {chosen_.id, panel_, feedPanel_.feed()}; }
    std::function<void()> whileSame(std::function<void()> act);
    void ask(Question question, std::function<void()> confirmed);
    void Event_OperateHero();
    void helperFetchMaterial(Missing missing, std::function<void()> bought);
    void send();
    void askToAccept();

    void celebrateEvolution();
    void celebrateStar(int outcome);
    void noticeFeeding();

    HeroLine chosen_;
    EnumHeroDevelopPanelType panel_ = EPT_MainPanel;
    Hero drawn_;  // as he was shown last

    Widget& picture_ = bind("Panel_HeroImage");
    Button &main_ = bind("Button_Control1"), &accept_ = bind("Button_Control2");
    HeroList list_{game, bind("ListView_HeroList")};
    VynUIDevelop_StarUp starPanel_{ui(), bind("Panel_Zone")};
    VynUIDevelop_AptitudeAdd feedPanel_{ui(), bind("Panel_Zone"), [this] { markStale(); }};
    VynUIDevelop_AptitudeDis splitPanel_{ui(), bind("Panel_Zone")};
};

VynHeroUIPanel_Develop::VynHeroUIPanel_Develop(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/hero_develop.json") {
    for (const char* name : {"Button_Close", "Panel_close"})
        bind.widget(name).onTap = [this] { giveUpProposal([this] { leave(); }); };
    bind.button("Button_Back").onTap = [this] { back(); };
    for (const Operation& each : operations)
        bind.button(each.button).onTap = [this, &each] { switchControlPanel(each.panel); };
    for (std::size_t line = 0; line < costSlots; ++line)
        bind.widget(numbered("Panel_Cost", static_cast<int>(line) + 1)).onTap = [this, line] {
            if (const Prices all = prices(); line < all.size()) helperFetchMaterial(lacking(player(), all[line]), {});
        };
    main_.onTap = [this] { Event_OperateHero(); };
    accept_.onTap = [this] { askToAccept(); };
    nameForGuide("hero_develop_json_Button_Evolution", bind("Button_Evolution"));
    nameForGuide("hero_develop_json_Button_Control1", main_);
    for (const char* name : {"Panel_HeroInfo", "Panel_HeroImage"})
        bind.widget(name).setDepth(1);  // the picture swells over its neighbours

    list_.onChoose = [this](HeroLine line) { choose(line); };
    list_.onUnlocked = [this](std::int64_t id) { choose(lineOf(player(), id)); };
    list_.newsOf = [this](std::int64_t id) {
        const auto advised = [&](const Operation& each) { return isAdvised(id, each.step); };
        return static_cast<int>(std::ranges::count_if(operations, advised));
    };

    follow({Topic::Heroes, Topic::Equips, Topic::Items, Topic::Account});
    hear<HeroEvolved>([this](const HeroEvolved& news) {
        if (isOpen() && hero() && news.heroId == chosen_.id) celebrateEvolution();
    });
    hear<StarTried>([this](const StarTried& news) {
        if (isOpen() && hero() && news.heroId == chosen_.id) celebrateStar(news.outcome);
    });
}

void VynHeroUIPanel_Develop::opened(const DevelopPage& page) {
    if (page.heroId > 0) chosen_ = lineOf(player(), page.heroId);
    drawn_ = {};
    switchControlPanel(hero() ? page.panel : EPT_MainPanel, Pace::AtOnce);
}

std::vector<DevelopPage> VynHeroUIPanel_Develop::examples(Game& game) {
    const HeroDataMgr& heroes = game.MyPlayer->heroes;
    const std::int64_t first = heroes.empty() ? 0 : heroes.begin()->first;
    std::vector<DevelopPage> pages{{first}};
    for (const Operation& each : operations) pages.push_back({first, each.panel});
    return pages;
}

bool VynHeroUIPanel_Develop::back() {
    if (!operation()) return false;
    giveUpProposal([this] { switchControlPanel(EPT_MainPanel); });
    return true;
}

const Operation* VynHeroUIPanel_Develop::operation() const {
    const auto found = std::ranges::find(operations, panel_, &Operation::panel);
    return found == operations.end() ? nullptr : &*found;
}

Prices VynHeroUIPanel_Develop::prices() const {
    if (!hero() || !operation()) return {};
    return developPrices(*hero(), operation()->step, feedPanel_.feed()).value_or(Prices{});
}

bool VynHeroUIPanel_Develop::isAdvised(std::int64_t id, EnumHeroDevelopType step) const {
    return std::ranges::count(heroesToDevelop(player(), step), id) > 0;
}

void VynHeroUIPanel_Develop::choose(HeroLine line) {
    chosen_ = line;
    refresh();  // at once: the next press may come in the same frame
}

void VynHeroUIPanel_Develop::switchControlPanel(EnumHeroDevelopPanelType panel, Pace pace) {
    panel_ = panel;
    const bool isMain = !operation();
    bind.label("Label_WindowTitle").setText(isMain ? "英雄培养" : operation()->title);
    fadeZone(bind("Panel_Widget"), isMain || panel == EPT_Evolution, pace);
    fadeZone(bind("Panel_ControlButton"), isMain, pace);
    fadeZone(bind("Panel_NextColor"), panel == EPT_Evolution, pace);
    fadeZone(starPanel_.root, panel == EPT_StarUp, pace);
    fadeZone(feedPanel_.root, panel == EPT_AptitudeAdd, pace);
    fadeZone(splitPanel_.root, panel == EPT_AptitudeDis, pace);
    growButton(bind("Button_Back"), !isMain, pace);
    slideZone(bind("Panel_HeroList"), isMain, pace);
    slideZone(bind("Panel_Develop"), !isMain, pace);
    refresh();
}

// A proposal has been paid for: it is dropped only by the player's word.
void VynHeroUIPanel_Develop::giveUpProposal(std::function<void()> then) {
    if (panel_ != EPT_AptitudeDis || !hero() || !isAptutideChange(*hero())) return then();
    ask({popupText::heroGrowthTitle, popupText::aptitudeSplitPending, "确定关闭", "再看看"}, [this, then] {
        if (Hero* shown = GetHeroData(player(), chosen_.id)) shown->proposal.reset();
        then();
    });
}

void VynHeroUIPanel_Develop::refresh() {
    if (chosen_.id) chosen_ = lineOf(player(), chosen_.id);  // an evolution changes his type
    showHeroPicture(bind, player(), chosen_);
    list_.show(chosen_);
    refreshHeroInfo_Attributed();
    if (operation()) refreshHeroInfo_Material();
    noticeFeeding();
}

void VynHeroUIPanel_Develop::refreshHeroInfo_Attributed() {
    const Hero* shown = hero();
    HeroBars bars;
    if (shown) bars = (panel_ == EPT_Evolution ? evolutionBars : developBars)(player().equips, *shown);
    int number = 0;
    for (const FigureBar& bar : bars) showHeroBar(bind.below(numbered("Panel_infoBar", ++number)), bar);
    for (const Operation& each : operations) {
        setUsable(bind(each.button), shown != nullptr);
        showBadge(bind.below(each.button)("Image_35_0"), isAdvised(chosen_.id, each.step) ? "!" : "");
    }
    if (!shown) return;
    showNextColor(*shown);
    starPanel_.Update(*shown);
    feedPanel_.Update(*shown);
    splitPanel_.Update(player().equips, *shown);
}

void VynHeroUIPanel_Develop::showNextColor(const Hero& shown) {
    const Hero next = evolved(shown);
    const bool isTop = next.color == shown.color;
    showHero(bind("Panel_ColorNow"), heroLook(shown));
    showHero(bind("Panel_ColorNext"), heroLook(next));
    for (const char* name : {"Image_ToColor", "Panel_ColorNext"}) bind.widget(name).setVisible(!isTop);
    bind.widget("Label_TopColor").setVisible(isTop);
}

void VynHeroUIPanel_Develop::refreshHeroInfo_Material() {
    refreshMaterialPanel(bind, player(), prices());
    const bool splits = panel_ == EPT_AptitudeDis;
    main_.setTitle(operation()->caption);
    setUsable(main_, hero() && (!splits || hero()->potentials.total > 0));
    accept_.setVisible(splits);
    setUsable(accept_, hero() && isAptutideChange(*hero()));
}

std::function<void()> VynHeroUIPanel_Develop::whileSame(std::function<void()> act) {
    return whileAlive(life, [this, meant = order(), act = std::move(act)] {
        if (isOpen() && order() == meant) act();
    });
}

void VynHeroUIPanel_Develop::ask(Question question, std::function<void()> confirmed) {
    game.dialogs->showPopup(question, whileSame(std::move(confirmed)));
}

void VynHeroUIPanel_Develop::Event_OperateHero() {
    if (!hero() || !operation()) return;
    const Missing missing = canDevelop(player(), *hero(), operation()->step, feedPanel_.feed());
    if (missing.what == Missing::TopLevel)
        return game.dialogs->showPopup({popupText::heroGrowthTitle, operation()->atTheTop, "", "", true});
    if (missing) return helperFetchMaterial(missing, whileSame([this] { Event_OperateHero(); }));
    if (panel_ == EPT_AptitudeAdd && feedPanel_.feed() == FEED_GEM)
        return ask({popupText::heroGrowthTitle, popupText::costsGems}, [this] { send(); });
    send();
}

void VynHeroUIPanel_Develop::helperFetchMaterial(Missing missing, std::function<void()> bought) {
    if (missing.what == Missing::Item)
        return ask({.title = popupText::heroGrowthTitle,
                    .text = popupText::fightForMaterials,
                    .picture = getItemIcon(missing.kind)},
                   [this, item = missing.kind] { windows.openPage(dungeon_map_ui, {expeditionThatDrops(item)}); });
    if (missing.what != Missing::Resource) return remedy(game, missing, {});
    const int repeated = bought ? operation()->step : 0;
    const auto goOn = [bought = std::move(bought)] {
        if (bought) bought();
        return Missing{};
    };
    offerResource(game, "购买资源吗?", missing, {goOn, {TO_DEVELOP, missing.kind, repeated}});
}

void VynHeroUIPanel_Develop::send() {
    Missing missing;
    if (panel_ == EPT_Evolution) missing = request_hero_promote(player(), chosen_.id);
    if (panel_ == EPT_StarUp) missing = request_hero_promote_star(player(), chosen_.id);
    if (panel_ == EPT_AptitudeAdd) missing = request_hero_promote_potential(player(), chosen_.id, feedPanel_.feed());
    if (panel_ == EPT_AptitudeDis) missing = request_hero_wash_potential(player(), chosen_.id);
    if (missing) game.tips->showTips(reasonOf(missing));
}

void VynHeroUIPanel_Develop::askToAccept() {
    ask({popupText::heroGrowthTitle, popupText::acceptAptitudeSplit, "确认接受", "再考虑下"},
        [this] { remedy(game, request_hero_save_potential(player(), chosen_.id), {}); });
}

void VynHeroUIPanel_Develop::celebrateEvolution() {
    constexpr float turnSeconds = 0.8f, lightScale = 3;
    playOver(game, picture_, g_DesignConfig.ui_hero_effect_path_1, lightScale, -6000);
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    picture_.setRotation(0);
    picture_.run(sequence({together({scaleTo(turnSeconds, 1.3f).eased(Ease::BackOut),
                                     rotateBy(turnSeconds, 360).eased(Ease::ExpoOut)}),
                           call([this] { picture_.setRotation(0); }), scaleTo(0.3f, 1.0f).eased(Ease::BackOut)}),
                 "evolve");
}

void VynHeroUIPanel_Develop::celebrateStar(int outcome) {
    constexpr int byLuck = 1, byProgress = 2;
    if (outcome != byLuck && outcome != byProgress) return game.tips->showTips("升星进度增加。");
    game.tips->showTips(outcome == byLuck ? "大幸运，星级直接提升！" : "升星成功，星级提升！");
    game.sounds->PlayEffect_Game(FightSound::Star);
    playOver(game, picture_, g_DesignConfig.ui_hero_effect_path_2, 2);
    lightStar(bind("Panel_Star"), hero()->grade);
    starPanel_.stampStar(hero()->grade);
}

void VynHeroUIPanel_Develop::noticeFeeding() {
    const Hero before = std::exchange(drawn_, hero() ? *hero() : Hero{});
    const int gain = drawn_.potentials.total - before.potentials.total;
    if (before.id != drawn_.id || gain <= 0) return;
    game.tips->showTips("资质 +" + aptitudeText(gain));
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    feedPanel_.stampTotal();
}

}  // namespace

void registerDevelopWindow(WindowRegistry& windows) { windows.add<VynHeroUIPanel_Develop>(ui_HeroDevelop); }
