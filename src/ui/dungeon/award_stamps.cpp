/*
 * Fills a list with award cells step by step: each step appends a cell, scrolls to it and stamps
 * it with a sound, while revealOneByOne() drives the steps.
 */
#include "ui/dungeon/award_stamps.h"

#include "engine/widget/list_view.h"
#include "game.h"
#include "item/award_cell.h"
#include "sound/sound_manager.h"
#include "ui/common/pieces/one_by_one.h"

void showAwardItemOneByOne(Game& game, ListView& list, AwardStamps stamps) {
    list.clear();
    // The steps may run after this function has returned, so the lambda owns a copy of `stamps`.
    // The game and the list are held by reference and must outlive the steps.
    const auto reveal = [&game, &list, stamps](std::size_t i) {
        const CardAward& award = stamps.awards[i];
        Widget& cell = list.append(makeAwardCell(game.host.ui));
        setInfo(game, cell, {award.id, award.num, award.isHero}, AWARD_ITEM_COLOR_LEVEL::GREEN);
        list.scrollToRow(i, 0.15f);
        showAsSeal(cell, cell.position(), stamps.landed);
        game.sounds->PlayEffect_UI(EnumSoundEffectUI::btnClick);
    };
    revealOneByOne(list, {.count = stamps.awards.size(), .reveal = reveal, .done = stamps.done});
}
