/*
 * Walks the design tables in a fixed order and hands each to a callback, which meets a different
 * row type from call to call and so must be generic. InitCSVRead passes the callback that loads
 * the file, replaces the rows and then builds the index over them. Nothing is loaded here; the
 * order matters for the converted text, which is passed along from table to table.
 */
#pragma once
#include "config/tables.h"

// The one list of design tables: key, file in res/data/, rows and their index.
void eachTable(CSVConfig& rows, CSVHashConfig& index, auto&& table) {
    // Rows and index must be the same member on both sides, because the index keeps a pointer into
    // the list it was built from. With ids of type x 10 + level, level 2 of type 3 is found as 32.
    table("achieve", "achievement.csv", rows.achieve, index.achieve);
    table("build", "build.csv", rows.build, index.build);
    table("shop", "shop.csv", rows.shop, index.shop);
    table("soldier", "army.csv", rows.soldier, index.soldier);
    table("image", "image.csv", rows.image, index.image);
    table("buildlimit", "buildlimit.csv", rows.buildlimit, index.buildlimit);
    table("spell", "spell.csv", rows.spell, index.spell);
    table("lab", "upgrade.csv", rows.lab, index.lab);
    table("soldierAction", "armyaction.csv", rows.soldierAction, index.soldierAction);
    table("cupicon", "cupicon.csv", rows.cupicon, index.cupicon);
    table("clanflag", "clanflag.csv", rows.clanflag, index.clanflag);
    table("clanlocation", "clanlocation.csv", rows.clanlocation, index.clanlocation);
    table("clanwarregulation", "clanwarregulation.csv", rows.clanwarregulation, index.clanwarregulation);
    table("clanwarposition", "clancastleposition.csv", rows.clanwarposition, index.clanwarposition);
    table("clanwartexture", "clancastletexture.csv", rows.clanwartexture, index.clanwartexture);
    table("buildoperationicon", "buildoperationicon.csv", rows.buildoperationicon, index.buildoperationicon);
    table("buildres", "buildres.csv", rows.buildres, index.buildres);
    table("buildposition", "build_position.csv", rows.buildposition, index.buildposition);
    // readStartVillage parses this file too, so a changed column in StartBuildingRow affects both
    // readers.
    table("startVillage", "start_village.csv", rows.startVillage, index.startVillage);
    table("cardField", "card_field.csv", rows.cardField, index.cardField);
    table("exp", "exp.csv", rows.exp, index.exp);
    // The place in the list matters here, not the id: a row left out as broken moves all later
    // lines up by one.
    table("newbiechat", "newbiechat.csv", rows.newbiechat, index.newbiechat);
    table("soundeffect", "soundfileeffect.csv", rows.soundeffect, index.soundeffect);
    table("soundmusic", "soundfilemusic.csv", rows.soundmusic, index.soundmusic);
    table("soundarmy", "soundindexarmy.csv", rows.soundarmy, index.soundarmy);
    table("soundbuild", "soundindexbuild.csv", rows.soundbuild, index.soundbuild);
    table("soundskill", "soundindexskill.csv", rows.soundskill, index.soundskill);
    table("soundscene", "soundscene.csv", rows.soundscene, index.soundscene);
    table("equip", "equip.csv", rows.equip, index.equip);
    table("equip_strengthen", "equip_strengthen.csv", rows.equip_strengthen, index.equip_strengthen);
    table("hero", "hero.csv", rows.hero, index.hero);
    // Hero type 50 at level 7 is row 50007.
    table("heroPro", "hero_property.csv", rows.heroPro, index.heroPro);
    table("heroColor", "hero_color.csv", rows.heroColor, index.heroColor);
    table("heroCombination", "hero_combination.csv", rows.heroCombination, index.heroCombination);
    table("heroUpgrade", "hero_upgrade.csv", rows.heroUpgrade, index.heroUpgrade);
    table("heroEvolution", "hero_evolution.csv", rows.heroEvolution, index.heroEvolution);
    table("heroStarUp", "hero_starup.csv", rows.heroStarUp, index.heroStarUp);
    table("heroAptAdd", "hero_aptitud.csv", rows.heroAptAdd, index.heroAptAdd);
    table("heroAptDis", "hero_aptituddis.csv", rows.heroAptDis, index.heroAptDis);
    // Hero type 50 with 3 stars is row 5003.
    table("hero_command", "hero_command.csv", rows.hero_command, index.hero_command);
    // The same file is loaded twice into separate lists, so a row found under one key has another
    // address than its twin under the other.
    table("skillvyn", "skill_vyn.csv", rows.skillvyn, index.skillvyn);
    table("heroSkill", "skill_vyn.csv", rows.heroSkill, index.heroSkill);
    table("heroMaterial", "hero_material.csv", rows.heroMaterial, index.heroMaterial);
    table("expedition", "expedition.csv", rows.expedition, index.expedition);
    table("expeditionPage", "expedition_page.csv", rows.expeditionPage, index.expeditionPage);
    table("reward", "reward.csv", rows.reward, index.reward);
    table("monsterDrop", "monster_drop.csv", rows.monsterDrop, index.monsterDrop);
}
