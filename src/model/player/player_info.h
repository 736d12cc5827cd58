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
  void loadPreset(const JsonObject& json);

  // --- account
  const std::string& getUserId() const { return userId; }
  void setUserId(std::string id) { userId = std::move(id); }
  const std::string& getFriendCode() const { return friendCode; }  // by which others find this player
  const std::string& getUserGameId() const { return userGameId; }
  void setUserGameId(std::string id) { userGameId = std::move(id); }
  const std::string& getDeletedUserGameId() const { return deletedUserGameId; }
  void setDeletedUserGameId(std::string id) { deletedUserGameId = std::move(id); }
  const std::string& getFacebookId() const { return facebookId; }
  void setFacebookId(std::string id) { facebookId = std::move(id); }
  const std::string& getGameCenterId() const { return gamecenterId; }
  void setGameCenterId(std::string id) { gamecenterId = std::move(id); }

  // --- profile
  const std::string& getDisplayName() const { return displayName; }
  void setDisplayName(std::string name) { displayName = std::move(name); }
  const std::string& getDisplayImage() const { return displayImage; }
  void setDisplayImage(std::string image) { displayImage = std::move(image); }
  const std::string& getDisplayMessage() const { return displayMessage; }
  void setDisplayMessage(std::string message) { displayMessage = std::move(message); }
  std::int32_t getLevel() const { return level; }
  void setLevel(std::int32_t newLevel) { level = newLevel; }
  bool getTutorialComplete() const { return tutorialComplete; }
  void setTutorialComplete(bool complete) { tutorialComplete = complete; }

  // --- times, as the server keeps them
  ServerTime getDateCreated() const { return dateCreated; }
  ServerTime getLastLogin() const { return lastLogin; }
  ServerTime getLastSave() const { return lastSave; }
  ServerTime getLastBatch() const { return lastBatch; }  // of the latest command
  void setLastBatch(ServerTime time) { lastBatch = time; }

  // --- what last brought the save up to date
  std::int32_t getStaticDataVersion() const { return staticDataVersion; }
  std::int32_t setStaticDataVersion(std::int32_t version) { return staticDataVersion = version; }
  std::int32_t getClientVersion() const { return clientVersion; }
  std::int32_t setClientVersion(std::int32_t version) { return clientVersion = version; }
  const std::string& getClientHash() const { return clientHash; }
  const std::string& setClientHash(std::string hash) { return clientHash = std::move(hash); }

  // --- airship tickets, which leaderboards count
  std::int64_t getAirshipShippingTickets() const { return airshipShippingTickets; }
  std::int64_t getAirshipAssistTickets() const { return airshipAssistTickets; }
  std::int64_t getMonthlyShippingTickets() const { return monthlyShippingTickets; }
  std::int64_t getMonthlyAssistTickets() const { return monthlyAssistTickets; }
  void setAirshipShippingTickets(std::int64_t count) { airshipShippingTickets = count; }
  void setAirshipAssistTickets(std::int64_t count) { airshipAssistTickets = count; }
  void setMonthlyShippingTickets(std::int64_t count) { monthlyShippingTickets = count; }
  void setMonthlyAssistTickets(std::int64_t count) { monthlyAssistTickets = count; }

  // --- the pair last bred in each structure, so that the same one can be offered again
  const LastBreedingCombinations* getLastBreedingCombination(
      std::int32_t structureId) const;  // none without one
  void setLastBreedingCombination(std::int32_t structureId, std::int32_t monsterId1, std::int32_t monsterId2);
  // Forgets a pair that is no longer together on the core island.
  void RefreshLastBreedingCombination(std::int32_t structureId);

  // The last batch of commands that this state includes, and what the server keeps beside it.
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

  std::string userId;
  std::string friendCode;
  std::string userGameId;
  std::string deletedUserGameId;  // never saved
  std::string facebookId;
  std::string gamecenterId;
  std::string displayName;
  std::string displayImage;
  std::string displayMessage;
  bool tutorialComplete = false;
  std::int32_t level = 1;
  ServerTime dateCreated, lastLogin, lastBatch, lastSave;
  std::int64_t airshipShippingTickets = 0;
  std::int64_t airshipAssistTickets = 0;
  std::int64_t monthlyShippingTickets = 0;
  std::int64_t monthlyAssistTickets = 0;
  std::map<std::int32_t, LastBreedingCombinations> lastBreedingCombinations;  // by structure
  std::int32_t staticDataVersion = 0;
  std::int32_t clientVersion = 0;
  std::string clientHash;
};

}  // namespace quav
