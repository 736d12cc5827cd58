#include "menus/start/loading_screen.h"

#include "base/log.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "engine/audio/audio_source.h"
#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/ui_root.h"
#include "foundation/content/obj_load_request.h"
#include "localization/vyk_localization.h"
#include "media/midi/midi_manager.h"
#include "menus/start/game_start_load_screen.h"
#include "model/catalogue/loading_screen_tips.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

constexpr int shownFrames = 30;    // a second; what draws less loads faster
constexpr float musicFade = 1.5f;  // seconds

std::string supportText(const std::string& userGameId) {
  if (userGameId.empty()) return "";
  return VykLocalization::getString("LOADING_SUPPORT_ID", {{"{SUPPORT_ID}", toUpper(userGameId)}});
}

}  // namespace

void LoadingScreen::describe(TypeBuilder<LoadingScreen>& type) {
  type.base<Component>();
  type.fields<&LoadingScreen::Music_, &LoadingScreen::loadingTips_>();
  type.needs<&LoadingScreen::loadingTipLabel_, &LoadingScreen::supportIdLabel_,
             &LoadingScreen::accountInfoButton_, &LoadingScreen::cancelLoginButton_>();
  type.operation("DisplayLastAccountInfo", &LoadingScreen::DisplayLastAccountInfo);
  type.operation("CancelLogin", &LoadingScreen::CancelLogin);
}

void LoadingScreen::OnStarted() {
  hurry_ = engine().graphics().hurry(shownFrames);
  source_ = object().add<AudioSource>();
  source_->clip = Music_;
  source_->loop = true;
  source_->volume = 0;
  if (Music_) source_->play();
  GameServerState::Instance().local->loginInfo.loginUpdate.subscribe(
      this,
      [this](const ReliableLoginInfo& info) { supportIdLabel_->setText(supportText(info.userGameId)); });
}

void LoadingScreen::OnFrame() {
  if (isLeaving_) return;
  source_->volume =
      volume_.step(source_->volume, MidiManager::Volume(), musicFade, static_cast<float>(engine().delta()));
}

Routine<> LoadingScreen::LoadTip() {
  if (const auto tips = co_await WaitForObjLoadRequest(loadingTips_)) {
    loadingTipLabel_->setText(VykLocalization::getString(tips->RandomTip()));
  }
}

void LoadingScreen::ShowAccountInfoButton() {
  accountInfoButton_->setActive(true);
  cancelLoginButton_->setActive(false);
}
void LoadingScreen::ShowCancelLoginButton() {
  accountInfoButton_->setActive(false);
  cancelLoginButton_->setActive(true);
}

void LoadingScreen::DisplayLastAccountInfo() {
  Log::info("Display Last Account Info");
  const auto menus = UIManager::Instance();
  if (menus) menus->PushMenu("menu_login_account_info", menus->frontPopupRoot.get());
}

void LoadingScreen::CancelLogin() {
  Log::info("Cancel Login");
  supportIdLabel_->setText("");
  loadingTipLabel_->setText("");
  if (auto* start = scene().first<GameStartLoadScreen>()) start->stopServer();
}

Routine<> LoadingScreen::DoTransitionOut() {
  constexpr float panelFade = 0.3f, musicFadeOut = 0.5f, clear = 1e-4f, silent = 0.01f;
  isLeaving_ = true;
  volume_.rest();
  Widget& panel = object().require<Widget>();
  for (Damped<float> alpha; panel.alpha() > clear || source_->volume > silent;) {
    co_await endOfFrame();
    const auto delta = static_cast<float>(engine().delta());
    panel.setAlpha(alpha.step(panel.alpha(), 0, panelFade, delta));
    source_->volume = volume_.step(source_->volume, 0, musicFadeOut, delta);
  }
  object().destroy();
  if (const auto menus = UIManager::Instance()) menus->ClearPreloadedTemplates();
}

void LoadingScreenLoadbar::OnFrame() {
  constexpr float perSecond = 0.5f;
  filled_ += perSecond * static_cast<float>(engine().delta());
  if (filled_ >= 1) filled_ -= 1;
  object().require<ProgressBar>().setValue(filled_);
}

void LoadingScreenResizeRatioCorrect::OnFrame() {
  const auto* root = object().getInParents<UiRoot>();
  const auto* picture = object().get<Widget>();
  if (!root || !picture) return;
  const Vec2 fit = Vec2(root->size()) / Vec2(picture->size());
  object().transform().setScale(Vec3(std::max(fit.x, fit.y)));
}

}  // namespace quav
