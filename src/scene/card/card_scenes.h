#pragma once

class Game;
class GameManager;

// What windows may ask of the card battle. It is entered with `runScene(card_battle_scene, {dungeon, cards})`.

int getCurrentDungeonId(Game& game);  // 0 outside a card dungeon
void closeResultPanel(Game& game);    // leaves a card dungeon for the town hub; its end sends "dungeon_exit"

void registerCardScenes(GameManager& manager);  // dungeon, arena and town hub
