#pragma once

#include <map>
#include <optional>
#include <string>

#include "model/player/last_breeding_combinations.h"
#include "model/player/server_time.h"
#include "model/rules/replies/auth_device.h"

namespace quav {

// A player's account and profile: who it is, what friends see of it, and how far the save has come.
class PlayerInfo {
 public:
  PlayerInfo() = default;
  PlayerInfo(int dataFormat, const JsonObject& json);

  // --- JSON: for the save, for a friend who visits, and for lists of players
  JsonObject toJson(bool includeResponse) const {
    return toJson(JsonObjectBuilder(), includeResponse).build();
  }
  JsonObjectBuilder toJson(JsonObjectBuilder builder, bool includeResponse) const;
  JsonObjectBuilder toVisitorJson(JsonObjectBuilder builder) const;
  JsonObject toBasicJson() const;
  void loadPreset(const JsonObject& json);  // how far somebody is whom developers have prepared

  // --- the pair last bred in each structure, so that the same one can be offered again
  // None without one.
  const LastBreedingCombinations* getLastBreedingCombination(std::int32_t structureId) const;
  void setLastBreedingCombination(std::int32_t structureId, std::int32_t monsterId1, std::int32_t monsterId2);
  // Forgets a pair that is no longer together on the core island.
  void RefreshLastBreedingCombination(std::int32_t structureId);

  // --- account
  std::string userId;
  std::string friendCode;  // by which others find this player
  std::string userGameId;
  std::string deletedUserGameId;  // never saved
  std::string facebookId;
  std::string gamecenterId;

  // --- profile
  std::string displayName;
  std::string displayImage;
  std::string displayMessage;
  std::int32_t level = 1;
  bool tutorialComplete = false;

  // --- times, as the server keeps them
  ServerTime dateCreated, lastLogin, lastSave;
  ServerTime lastBatch;  // of the latest command

  // --- what last brought the save up to date
  std::int32_t staticDataVersion = 0;
  std::int32_t clientVersion = 0;
  std::string clientHash;

  // --- airship tickets, which leaderboards count
  std::int64_t airshipShippingTickets = 0;
  std::int64_t airshipAssistTickets = 0;
  std::int64_t monthlyShippingTickets = 0;
  std::int64_t monthlyAssistTickets = 0;

  // --- the last batch of commands that this state includes, and what the server keeps beside it
  std::int32_t loadedSessionIndex = 0;
  std::int32_t loadedSequenceIndex = 0;
  std::string currentResponse;  // a JSON array as text
  std::string adminMailId = "0";
  std::optional<AuthDevice> sessionDevice;

 private:
  void basicKeys(JsonKeys& json);
  void visitorKeys(JsonKeys& json);
  void ownKeys(JsonKeys& json);  // those which only the player's own save has
  void sessionDeviceKey(JsonKeys& json);
  void breedingKey(JsonKeys& json);

  std::map<std::int32_t, LastBreedingCombinations> lastBreedingCombinations;  // by structure
};

}  // namespace quav
