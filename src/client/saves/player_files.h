#pragma once

#include <array>

#include "model/player/player_state.h"

namespace quav {

// The files of a save, and what stands in them. Packed, in the file system "playerState".

constexpr const char* playerStateAlias = "playerState";
constexpr const char* stateFile = "state.sav";  // the session, and what the server has not confirmed
constexpr const char* couponFile = "coupons.sav";
constexpr const char* textsFile = "mtf.sav";      // of the server
constexpr const char* asideFolder = "set aside";  // for saves that a version could not read, or not wholly
constexpr const char* monsterCollectionFile = "monsterCollection.sav";  // nobody writes it any more
constexpr const char* lastAccountFile = "lastAccount.sav";              // in no account's folder

constexpr const char* journalKey = "journal";  // in the state: the number of the first file that continues it

constexpr const char* aheadOfClockKey = "aheadOfClock";  // in the state: the game's time, in seconds

// A piece of the confirmed player, with its key in the whole.
struct PlayerFile {
  const char* name;
  const char* key;
  JsonObject (PlayerState::*write)() const;  // none for the islands, which IslandsWriter writes
  bool isRequired = false;
};
inline constexpr std::array playerFiles{
    PlayerFile{"market.sav", "market", &PlayerState::marketToJson},
    PlayerFile{"mailbox.sav", "mail", &PlayerState::mailboxToJson},
    PlayerFile{"tokenbox.sav", "tokenBox", &PlayerState::tokenBoxToJson},
    PlayerFile{"voterbox.sav", "voterBox", &PlayerState::voterBoxToJson},
    PlayerFile{"islands.sav", "islands", nullptr, true},
    PlayerFile{"tester.sav", "tester", &PlayerState::testerToJson, true},
    PlayerFile{"inventory.sav", "inventory", &PlayerState::inventoryToJson, true},
    PlayerFile{"spinners.sav", "spinners", &PlayerState::spinnersToJson},
    PlayerFile{"quests.sav", "quests", &PlayerState::questToJson, true},
    PlayerFile{"playerInfo.sav", "player_info", &PlayerState::playerInfoToJson, true},
    PlayerFile{"AdSegementData.sav", "ad_segment_data", &PlayerState::AdSegmentDataToJson},
};

}  // namespace quav
