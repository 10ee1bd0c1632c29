#pragma once
#include "config/tables.h"

// The one list of design tables: key, file in res/data/, rows and their index.
void eachTable(CSVConfig& rows, CSVHashConfig& index, auto&& table) {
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
    table("exp", "exp.csv", rows.exp, index.exp);
    table("newbiechat", "newbiechat.csv", rows.newbiechat, index.newbiechat);
    table("soundeffect", "soundfileeffect.csv", rows.soundeffect, index.soundeffect);
    table("soundmusic", "soundfilemusic.csv", rows.soundmusic, index.soundmusic);
    table("soundarmy", "soundindexarmy.csv", rows.soundarmy, index.soundarmy);
    table("soundbuild", "soundindexbuild.csv", rows.soundbuild, index.soundbuild);
    table("soundskill", "soundindexskill.csv", rows.soundskill, index.soundskill);
    table("soundscene", "soundscene.csv", rows.soundscene, index.soundscene);
}
