/*
 * Shows the chapters of one kind of expedition as painted lands in a single strip that scrolls
 * sideways, with a point for each listed expedition and a chest for each chapter. The constructor
 * builds the strip without pictures; followScrolling loads them as the strip moves. Opening the
 * map picks an expedition, whose row decides the kind and the chapter to turn to. dungeonType says
 * which kind is on show, and a change of it marks the window stale. Then refresh makes that kind's
 * points if need be and brings points and chests in line with the player's rules.
 */
#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "config/design_config.h"
#include "engine/draw/pictures.h"
#include "engine/node/action.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/scroll_view.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/reward/vip.h"
#include "sound/sound_manager.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/energy_offer.h"
#include "ui/expedition/expedition_looks.h"
#include "ui/expedition/map_points.h"
#include "ui/expedition/pages.h"

namespace {

constexpr Color eliteDusk{235, 160, 165};
constexpr float turnSeconds = 0.45f, cloudsClearWithin = 120;
constexpr double untilHeroSteps = 1.4;  // the new stars come first

std::string paintingOf(int chapter) { return fmt::format("res/ui/painted/chapter_{}.jpg", chapter); }

int chapters() { return g_DesignConfig.expedition_normal_chapter_count; }

// All chapters of one kind of expeditions, side by side.
class DungeonMapUI : public Window {
public:
    explicit DungeonMapUI(const WindowSetup& setup);
    void opened(const ExpeditionPage& page);
    static std::vector<ExpeditionPage> examples(Game&) { return {{}, {304}, {1202}}; }

private:
    void refresh() override;
    // Without this, a refresh after closing would go on marking the expedition that the map was
    // opened for.
    void closed() override { special_id = 0; }
    void paintLands();
    void makePoints();
    void showPoints(const ExpeditionRules& rules);
    void greetHeroOf(int expedition);
    void setExpeditionState(bool elite);
    void jumpToSpecialDungeon(int id);
    void showChapterChestOpenEffect(int chapterId);
    void turnTo(int chapter, float seconds);
    void loadLand(ImageView& land, int chapter);
    void followScrolling();
    // Half a width is added because the view counts as one chapter wide: the chapter under its
    // middle is in sight, so title and arrows change halfway through a turn.
    int chapterInSight() const { return chapterAt(map_.scrolled() + chapterWidth / 2); }

    int dungeonType = DungeonType::Normal;
    int special_id = 0;  // the map was opened for this expedition
    bool wasOpened_ = false;

    ScrollView& map_ = bind("ScrollView_map");
    CheckBox& isElite_ = bind("CheckBox_isNormal");
    // Plain pointers to images in the map's content. Chapter n has its land at index n - 1, while
    // clouds_ is one shorter, as the first chapter has no join on its left.
    std::vector<ImageView*> lands_, clouds_;
    std::map<int, Node*> layers_;              // by kind, once it has been shown
    std::map<int, ExpeditionPointUI> points_;  // by expedition
    std::vector<ChapterChest> chests_;
};

DungeonMapUI::DungeonMapUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/dungeon_map.json") {
    closeWith({"Button_close"});
    nameForGuide("CloseFBLaunch", bind.widget("Button_close"));
    bind.widget("Button_add_energy").onTap = [this] { buyEnergyMessageBox(game); };
    bind.widget("Button_previous").onTap = [this] { turnTo(chapterInSight() - 1, turnSeconds); };
    bind.widget("Button_next").onTap = [this] { turnTo(chapterInSight() + 1, turnSeconds); };
    // The panel around the box takes the tap instead, so the box is checked by setExpeditionState
    // alone, together with the kind, the title and the tint.
    isElite_.pauseTouches(true);
    bind.widget("Panel_isNormal").onTap = [this] {
        game.sounds->PlayEffect_UI(EnumSoundEffectUI::btnClick);
        // Once the player switches the kind by hand, the expedition asked for at opening loses its
        // mark.
        special_id = 0;
        setExpeditionState(!isElite_.checked());
    };

    paintLands();
    for (int number = 1; number <= chapters(); ++number) {
        map_.content().addChild(bind.widget(numbered("Panel_chapter_", number)).removeFromParent());
        chests_.emplace_back(game, bind, number);
    }
    // A loop of its own, after the one that fills chests_: emplace_back may move the chests, and
    // an address captured earlier would then dangle. For the same reason nothing may be added to
    // chests_ later.
    for (ChapterChest& chest : chests_)
        chest.button().onTap = [this, &chest] { windows.openPage(dungeon_section_award_ui, {chest.chapterId()}); };

    // Vip is among the topics because the energy limit that refresh shows depends on the VIP
    // level.
    follow({Topic::Expeditions, Topic::Vip, Topic::Account});
    hear<LevelRose>([this](const auto&) { markStale(); });
    hear<ChestTaken>([this](const ChestTaken& taken) { showChapterChestOpenEffect(taken.chapterId); });
    RequireDungeonInfo(player());
}

// Lands are placed by their middle: chapter 3 starts at 2 widths and sits at 2.5. They stay
// without a picture here, which is how followScrolling knows that they are still to be loaded.
void DungeonMapUI::paintLands() {
    const float height = map_.size().height;
    map_.setAcross(true);
    map_.setBounces(false);
    map_.setContentSize({chapterWidth * static_cast<float>(chapters()), height});
    for (int i = 0; i < chapters(); ++i) {
        const float left = chapterWidth * static_cast<float>(i);
        ImageView& land = map_.content().add(std::make_shared<ImageView>(ui()), -2);
        land.setSize({chapterWidth, height});
        land.setStretched(true);
        land.setPosition({left + chapterWidth / 2, height / 2});
        lands_.push_back(&land);
        if (i == 0) continue;
        ImageView& clouds = map_.content().add(std::make_shared<ImageView>(ui()), -1);
        clouds.setPicture("res/ui/painted/chapter_clouds.png");
        clouds.setPosition({left, height / 2});
        clouds_.push_back(&clouds);
    }
    // Catches movement by finger as well as by turnTo. drawn keeps the position last handled, so a
    // map at rest costs one comparison a frame. It starts at -1, which no resting position equals,
    // so the first frame always counts as a move.
    map_.eachFrame([this, drawn = -1.0f](double) mutable {
        if (std::exchange(drawn, map_.scrolled()) != map_.scrolled()) followScrolling();
    });
}

// Loads the painting of a chapter. The pictures of its villages are decoded beside the main thread.
void DungeonMapUI::loadLand(ImageView& land, int chapter) {
    // points_ may hold both kinds, and the villages of either are decoded if they belong to this
    // chapter. Points that aren't made yet are missed, so makePoints has to run before a land is
    // loaded.
    for (const auto& [id, point] : points_) {
        const ExpeditionRow& row = *getDungeonCSVConfig(id);
        if (chapterOf(row) != chapter) continue;
        if (const auto village = game.host.pictures.texture(largePictureOf(row))) village->decodeAhead();
    }
    land.setPicture(paintingOf(chapter));
}

// A land is loaded when it comes into sight. The clouds over a join clear as it nears the edge of the screen.
void DungeonMapUI::followScrolling() {
    // While the map moves, its two edges can lie in different chapters, and both are needed. The 1
    // taken off the right edge keeps a map that rests exactly on a chapter from loading the next
    // one too.
    for (const float edge : {map_.scrolled(), map_.scrolled() + chapterWidth - 1}) {
        const int chapter = chapterAt(edge);
        ImageView& land = *lands_[static_cast<std::size_t>(chapter - 1)];
        if (land.picture().empty()) loadLand(land, chapter);
    }
    for (ImageView* clouds : clouds_) {
        // x is the distance of the join from the left edge of the view, and the smaller of x and
        // chapterWidth - x its distance from the nearer edge. At 60 the opacity is 60 / 120 = 0.5,
        // from 120 on it is full. At rest a join lies on an edge or outside, which gives 0 or
        // less, so the clouds are gone.
        const float x = clouds->position().x - map_.scrolled();
        clouds->setOpacity(std::clamp(std::min(x, chapterWidth - x) / cloudsClearWithin, 0.0f, 1.0f));
    }
    const int chapter = chapterInSight();
    bind.label("Label_chapter_title").setText(chapterTitle(chapter));
    bind.widget("Button_previous").setVisible(chapter > 1);
    bind.widget("Button_next").setVisible(chapter < chapters());
}

// Chapters out of range are clamped, so callers may pass the one in sight plus or minus 1
// unchecked. This needs at least one chapter, since std::clamp requires ordered bounds.
// followScrolling is called at once instead of waiting for the next frame.
void DungeonMapUI::turnTo(int chapter, float seconds) {
    map_.scrollTo(chapterWidth * static_cast<float>(std::clamp(chapter, 1, chapters()) - 1), seconds);
    followScrolling();
}

void DungeonMapUI::opened(const ExpeditionPage& page) {
    // The flag is set even when the page names an expedition. A later opening without one then
    // leaves the map where it was; just a first opening without one goes to the expedition the
    // player has reached.
    const bool isFirst = !std::exchange(wasOpened_, true);
    special_id = page.expedition;
    if (page.expedition)
        jumpToSpecialDungeon(page.expedition);
    else if (isFirst)
        jumpToSpecialDungeon(expeditions(player()).getCurCanEnterDungeonId(dungeonType).id);
}

// Turns the map to the expedition's chapter. An expedition that isn't on the map leaves the map as it is.
void DungeonMapUI::jumpToSpecialDungeon(int id) {
    const ExpeditionRow* row = getDungeonCSVConfig(id);
    if (!row || !isOnTheMap(*row)) return;
    const auto land = game.host.pictures.texture(paintingOf(chapterOf(*row)));
    if (land) land->decodeAhead();  // while the points are made
    setExpeditionState(row->type == DungeonType::Elite);
    // The order matters: makePoints reads the dungeonType set above, and turnTo may load the land,
    // which looks through points_ for the villages to decode.
    makePoints();
    turnTo(chapterOf(*row), 0);
}

void DungeonMapUI::setExpeditionState(bool elite) {
    dungeonType = elite ? DungeonType::Elite : DungeonType::Normal;
    isElite_.setChecked(elite);
    isElite_.setTitle(elite ? "精英" : "普通");
    // The box slides between the ends of its parent, placed by its middle: with a parent 200 wide
    // and a box 80 wide it goes to 40 for normal and to 160 for elite.
    const float track = isElite_.parent()->size().width, half = isElite_.size().width / 2;
    isElite_.run(moveXTo(0.15f, elite ? track - half : half), "slide");
    for (ImageView* land : lands_) land->run(tintTo(0.3f, elite ? eliteDusk : Color{}), "light");
    markStale();
}

void DungeonMapUI::refresh() {
    const ExpeditionRules rules = expeditions(player());
    bind.label("Label_energy_value")
        .setText(fmt::format("{}/{}", rules.state.curEnergy, maxEnergy(player().of<Vip>().vipLevel)));
    // Must come before showPoints, which looks up every listed expedition with at() and would
    // throw for one without a point.
    makePoints();
    for (const auto& [kind, layer] : layers_) layer->setVisible(kind == dungeonType);
    showPoints(rules);
    int number = 0;
    for (ChapterChest& chest : chests_) chest.show(rules, expeditionPageOf(dungeonType, ++number));
}

void DungeonMapUI::makePoints() {
    // Points are made once for each kind and then kept. Switching back merely changes which layer
    // is visible.
    if (layers_.contains(dungeonType)) return;
    Node& layer = map_.content().make<Node>();
    layers_[dungeonType] = &layer;
    const auto entries = expeditions(player()).getShowDungeonListByType(dungeonType);
    for (std::size_t i = 0; i < entries.size(); ++i) {
        const ExpeditionRow& row = *entries[i].config;
        // A chapter's first point has no predecessor, and its last is the chief. If entries 0 and
        // 3 of five are marked isFirst, those two get no `from`, and entries 2 and 4 are chiefs.
        const ExpeditionRow* from = entries[i].isFirst || i == 0 ? nullptr : entries[i - 1].config;
        const bool isChief = i + 1 == entries.size() || entries[i + 1].isFirst;
        Button& button = points_.try_emplace(row.id, game, layer, row, from, isChief).first->second.button();
        button.onTap = [this, id = row.id] { windows.openPage(expedition_launch_ui, {id}); };
        game.g_GuideLine->setKeyNode(expeditionPointKey(row.id), points_.at(row.id).target());
    }
}

// A lock is explained at the start of a chapter, and where the player's way ends.
void DungeonMapUI::showPoints(const ExpeditionRules& rules) {
    const int current = rules.getCurCanEnterDungeonId(dungeonType).id;
    // Stays true up to and including the first expedition without stars. With stars 3, 1, 0, 0 it
    // holds for the first three and is false for the fourth. This relies on the list being in the
    // order in which expeditions are won.
    bool isNext = true;  // nothing before it is left to win
    for (const auto& [row, isUnlocked, stars, isFirst] : rules.getShowDungeonListByType(dungeonType)) {
        ExpeditionPointUI& point = points_.at(row->id);
        // The point still shows the previous refresh here, so a victory is noticed as the
        // difference between it and the rules. The check has to stay above setStarCount, or the
        // difference would be gone.
        if (point.showsNoVictory() && stars > 0) {
            greetHeroOf(row->id);
            if (special_id == row->id) special_id = 0;
        }
        point.setLock(isUnlocked);
        point.setMarked((row->id == current && !stars) || row->id == special_id);
        point.setStarCount(stars);
        const bool lacksTownHall = row->require_halltown > player().buildModel.townHallLevel();
        const bool isExplained = (isFirst && lacksTownHall) || isNext || row->id == special_id;
        point.setRequirement(!isUnlocked && isExplained ? whyLocked(rules, *row) : "");
        point.refresh(rules);
        // Comes last in the loop, so that the first expedition without stars still has its own
        // lock explained.
        isNext &= stars > 0;
    }
}

void DungeonMapUI::greetHeroOf(int expedition) {
    const HeroRow* hero = heroWonAt(expedition);
    if (!hero) return;
    // By the time the delay is over the map may have been closed, or no such hero may have
    // arrived. Hence the window opens only if the map is open and the player has a hero of this
    // type still marked as new.
    root().after(untilHeroSteps, [this, type = hero->id] {
        const auto isHe = [type](const auto& entry) { return entry.second.isNew && entry.second.type_id == type; };
        if (isOpen() && std::ranges::any_of(player().heroes, isHe)) windows.openPage(hero_joins_ui, {type});
    });
}

void DungeonMapUI::showChapterChestOpenEffect(int chapterId) {
    for (ChapterChest& chest : chests_)
        if (chest.chapterId() == chapterId) chest.showOpening();
}

}  // namespace

void registerMapWindow(WindowRegistry& windows) { windows.add<DungeonMapUI>(dungeon_map_ui); }
