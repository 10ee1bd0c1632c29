#pragma once

// The numbers of the texts in constants_texts.cpp, where the words stand under these names.

// Titles and texts of dialogs: showMBox(popupText::hint, popupText::noGems).
namespace popupText {
constexpr int hint = 1;
constexpr int attackEndsShield = 2;
constexpr int leaveClan = 3;
constexpr int joinClan = 4;
constexpr int replaceLayout = 5;
constexpr int leaveBattleTitle = 6;
constexpr int leaveWithoutVictory = 7;
constexpr int leaveBeforeTheEnd = 8;
constexpr int cancelUpgradeTitle = 9;
constexpr int halfComesBack = 10;
constexpr int noBuilder = 11;
constexpr int finishShortestJob = 12;
constexpr int boostWillEnd = 13;
constexpr int overflowTitle = 14;
constexpr int takeDespiteOverflow = 15;
constexpr int removeFriend = 16;
constexpr int removeFriendTitle = 17;
constexpr int cannotAffordClan = 49;
constexpr int stopWarSearch = 50;
constexpr int heroGarrisonTitle = 69;
constexpr int heroGrowthTitle = 70;
constexpr int topColor = 71;
constexpr int topStars = 72;
constexpr int topAptitude = 73;
constexpr int fightForMaterials = 74;
constexpr int fightForHero = 75;
constexpr int acceptAptitudeSplit = 76;
constexpr int aptitudeSplitPending = 77;
constexpr int costsGems = 78;
constexpr int quitWithOpenTasks = 100;
constexpr int tooManyFriends = 102;
constexpr int noResource = 151;
constexpr int noGold = 152;
constexpr int noWater = 153;
constexpr int noOil = 154;
constexpr int noGems = 155;
constexpr int noArmy = 156;
constexpr int storagesFull = 157;
constexpr int noClan = 158;
constexpr int finishActiveLayout = 159;
constexpr int layoutUnfinished = 160;
constexpr int layoutUnderObstacle = 161;
constexpr int layoutUnderTombstone = 162;
constexpr int forbiddenWords = 163;
constexpr int allBuilt = 164;
constexpr int noVassalPlace = 165;
constexpr int townHallLimitsVassals = 166;
constexpr int townHallTooLow = 167;
constexpr int opensAtTownHall3 = 168;
constexpr int noSuchPlayerId = 169;
constexpr int noPlaceForBuilding = 170;
}  // namespace popupText

// Passing tips: showTips(tipText::topLevel).
namespace tipText {
constexpr int ownWords = 0;  // the caller brings the text
constexpr int dropAtTheEdge = 1;
constexpr int villageRazed = 2;
constexpr int topLevel = 3;
constexpr int buildingFinished = 4;
constexpr int buildingCancelled = 5;
constexpr int unanswered = 19;
constexpr int castleInRuins = 30;
constexpr int tooManyFriends = 53;
constexpr int messageEmpty = 54;
constexpr int rescueNeedsTownHall3 = 55;
constexpr int messageTooLong = 56;
constexpr int energyGivenStart = 151;
constexpr int energyGivenEnd = 152;
constexpr int barracksBoostOpen = 201;
constexpr int darkBarracksBoostOpen = 202;
constexpr int spellFactoryBoostOpen = 203;
constexpr int goldMineBoostOpen = 204;
constexpr int oilDrillBoostOpen = 205;
}  // namespace tipText

// Words of the friends window: jq_friend_text(friendText::list).
namespace friendText {
constexpr int list = 1;
constexpr int viewProfile = 2;
constexpr int viewClan = 3;
constexpr int remove = 4;
constexpr int alreadyFriends = 5;
constexpr int me = 6;
constexpr int search = 7;
constexpr int newMessage = 8;
constexpr int tooManyFound = 9;
constexpr int noneFound = 10;
constexpr int friendHasNoClan = 11;
constexpr int rescue = 12;
constexpr int callForRescue = 13;
}  // namespace friendText
