#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "foundation/content/global_lookup_manager.h"

namespace quav {

class AllData;
class Label;
class LoadingScreen;
class ReliableLoginInfo;

// Takes the player from the start of the program to their first island, and lets the game's state go on in
// every frame from then on. Its source files: `game_start_load_screen` is the way there, `load_screen_status`
// what the player reads on it and what becomes of failures.
class GameStartLoadScreen : public Component {
 public:
  static void describe(TypeBuilder<GameStartLoadScreen>& type);

  static Event<>& onIslandLoadComplete();         // the first island is there
  static Event<bool>& onGameStartLoadComplete();  // and everything that follows it has begun; always false

  // --- for the buttons
  void login();
  void stopServer();  // signs the player out, and begins again

  // --- what the player reads
  void DoStatusUpdate(const GlobalLookupManager::StatusUpdate& update);

  void OnStarted() override;
  void OnLateFrame() override;
  void OnAppPaused(bool paused) override;
  void OnAppQuitting() override;

 private:
  // --- the way to the island
  Routine<> InitializeGame();
  Routine<> startServer();
  Routine<> PerformLoadPlayerState(std::int32_t islandId);
  void listenToLogin();
  void stopListeningToLogin();
  void showLoginButton(bool visible);
  void LoadIsland(std::int32_t islandId);
  void LoadZodiacCharts();
  void giveWay();                    // nothing of the load screen can be seen any more
  void tellTime(const char* event);  // since the last such event

  void tellVolume();

  // --- failures
  void OnDLCError(GlobalLookupManager::DLCError error, const std::string& description,
                  const std::string& debug);
  // Waits for a part of the way, whatever it is, and lets the player try again when that fails.
  template <class Work>
  Routine<> orTryAgain(Work work);
  void offerToTryAgain();
  Routine<> askToTryAgain();
  void OnDLCErrorMenuSubmitted(bool reset);
  static constexpr std::int64_t reservedMegabytes = 10;
  void OnLowSpace(std::int64_t megabytes);  // or the disk refuses for another reason
  void showError(const std::string& message);
  void offerToBeginAnew();  // since the account cannot be read
  Routine<> askForDownload(std::string size);
  Routine<> compareAccount(std::string userGameId);

  // --- from the scene
  Ref<LoadingScreen> LoadGameUI_;
  Ref<SceneObject> LoadStatusObject_, LoginButton_;
  Ref<Label> LoadGameUIStatusLabel_;
  ObjectRef<AllData> allDataRef_;
  std::vector<TemplateRef> seenFirst_;  // whose pictures are read while all else loads

  RoutineHandle start_;          // until the first island
  RoutineHandle failure_;        // what the player is told in its place
  bool runningRoutine_ = false;  // the game's state goes on
  bool serverStateReady_ = false;
  std::int64_t gameStartTime_ = 0;  // of the part that is being timed
  float lastVolume_ = 1;
  std::string loadscreenStatus_, labelString_;
};

}  // namespace quav
