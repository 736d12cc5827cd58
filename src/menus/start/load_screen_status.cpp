#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "foundation/files/vfs.h"
#include "localization/vyk_localization.h"
#include "menus/connection/dlc_error_menu_script.h"
#include "menus/start/game_start_load_screen.h"
#include "model/player/player_state.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/notification_script.h"

namespace quav {

// --- what the player reads

void GameStartLoadScreen::DoStatusUpdate(const GlobalLookupManager::StatusUpdate& update) {
  std::string text = update.status.empty() ? "" : VykLocalization::getString(update.status);
  if (update.denominator > 0) {
    const double part = static_cast<double>(update.numerator) / static_cast<double>(update.denominator);
    text = fmt::format("{}: {:.1f}%", text, roundHalfEven(part * 100, 1));
  }
  if (text == labelString_) return;
  if (LoadGameUIStatusLabel_) {
    labelString_ = text;
    LoadGameUIStatusLabel_->setText(text);
  }
  if (std::exchange(loadscreenStatus_, update.status) != update.status) {
    GameServerState::Instance().SendMetricEvent("loadScreen_event", {{"value", update.status}});
  }
}

Routine<> GameStartLoadScreen::askForDownload(std::string size) {
  const std::string question = VykLocalization::getString("DLC_LARGE_DOWNLOAD", {{"{0}", size}});
  const bool accepted = co_await confirm(question);
  GlobalLookupManager::Instance()->SetLargeDownloadResponse(accepted);
}

// --- failures

void GameStartLoadScreen::OnDLCError(GlobalLookupManager::DLCError error, const std::string& description,
                                     const std::string& debug) {
  Log::error("Content error {} in {}", static_cast<int>(error), scene().name());
  Log::error("Error: {}", description);
  Log::error("WWW error message: {}", debug.empty() ? "null" : debug);
  start_.stop();
  offerToTryAgain();
}

void GameStartLoadScreen::offerToTryAgain() {
  DoStatusUpdate({"LOADING_DLC_ERROR"});
  if (!failure_.running()) failure_ = startRoutine(askToTryAgain());
}

// Whoever has a menu open finishes there first, and until then the game goes on.
Routine<> GameStartLoadScreen::askToTryAgain() {
  const auto menus = UIManager::Instance();
  co_await until([menus] { return !menus || (menus->ActiveMenus() == 0 && !menus->HasQueued()); });
  if (!menus) co_return;
  runningRoutine_ = false;
  SceneObject* menu = menus->HasMenu("menu_dlc_errorchoice")
                          ? menus->PushMenu("menu_dlc_errorchoice", menus->frontPopupRoot.get())
                          : nullptr;
  if (auto* choice = menu ? menu->get<DLCErrorMenuScript>() : nullptr) {
    choice->Init();
    choice->DLCErrorMenuSubmitted.subscribe(
        this, [this](DLCErrorMenuScript&, bool reset) { OnDLCErrorMenuSubmitted(reset); });
  } else if (NotificationScript* notice = menus->DisplayNotification("DLC_ERROR_REMOTEBUNDLE_2")) {
    // In the midst of the game, when the menus of the start are gone.
    notice->NotificationDismissed.subscribe(this,
                                            [this](NotificationScript&) { OnDLCErrorMenuSubmitted(true); });
  }
}

void GameStartLoadScreen::OnDLCErrorMenuSubmitted(bool reset) {
  DoStatusUpdate({"LOADING_DLC_ERROR"});
  const auto content = GlobalLookupManager::Instance();
  content->setError(GlobalLookupManager::DLCError::None, "", "");
  content->OnError.unsubscribeAll(this);
  if (reset) GameServerState::Instance().resetState();
}

// Whatever the player did now would be lost.
void GameStartLoadScreen::OnLowSpace(std::int64_t megabytes) {
  VFS::OnLowSpace().unsubscribeAll(this);
  const auto menus = UIManager::Instance();
  if (!menus) return;
  menus->PopAll();
  std::string reason = "ERROR_INSUFFICIENT_DISK_SPACE";
  if (megabytes >= reservedMegabytes) {  // the folder may belong to somebody else
    const std::string folder = engine().platform().storage().saves().parent_path();
    reason = VykLocalization::getString("ERROR_CANNOT_SAVE", {{"{FOLDER}", folder}});
  }
  if (NotificationScript* notice = menus->DisplayNotification(reason)) {
    notice->NotificationDismissed.subscribe(this, [this](NotificationScript&) { engine().quit(); });
  }
  menus->setEnabled(false);
}

void GameStartLoadScreen::showError(const std::string& message) {
  const auto menus = UIManager::Instance();
  auto* notice =
      menus ? menus->PushMenu<NotificationScript>("menu_login_notification", menus->frontPopupRoot.get())
            : nullptr;
  DoStatusUpdate({""});
  if (!notice) return showLoginButton(true);
  notice->Init(message);
  notice->NotificationDismissed.subscribe(this, [this](NotificationScript&) { showLoginButton(true); });
}

void GameStartLoadScreen::offerToBeginAnew() {
  showLoginButton(true);
  DoStatusUpdate({""});
  const auto menus = UIManager::Instance();
  auto* choice =
      menus ? menus->PushMenu<DLCErrorMenuScript>("menu_login_account_damaged", menus->frontPopupRoot.get())
            : nullptr;
  if (!choice) return;
  choice->Init();
  choice->DLCErrorMenuSubmitted.subscribe(this, [this](DLCErrorMenuScript&, bool beginsAnew) {
    if (beginsAnew && VykAuth::Instance()->Plugin->BeginAnew()) login();
  });
}

Routine<> GameStartLoadScreen::compareAccount(std::string userGameId) {
  GameServerState& game = GameServerState::Instance();
  co_await until([&game] { return game.ready(); });
  const std::string& player = game.activePlayer->info.userGameId;
  if (player != userGameId) {
    Log::error("UserGameId for ReliableLogin doesn't match player: {} | {}", userGameId, player);
  }
}

// --- for as long as the game runs

void GameStartLoadScreen::tellVolume() {
  lastVolume_ = engine().audio().volume();
  GameServerState::Instance().SendMetricEvent("audio_settings", {{"volume", fmt::format("{}", lastVolume_)}});
}

void GameStartLoadScreen::OnLateFrame() {
  if (engine().audio().volume() != lastVolume_) tellVolume();
  if (!runningRoutine_) return;
  try {
    GameServerState::Instance().update();
  } catch (const std::exception& failure) {
    Log::error("GameServerState Exception:\n{}", failure.what());
  }
}

// The next start tells from it how long the player played.
void GameStartLoadScreen::OnAppPaused(bool paused) {
  if (paused && serverStateReady_) GameServerState::Instance().OnAppPause();
}
void GameStartLoadScreen::OnAppQuitting() { OnAppPaused(true); }

}  // namespace quav
