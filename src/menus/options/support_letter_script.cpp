#include "menus/options/support_letter_script.h"

#include "base/text.h"
#include "client/game_server_state.h"
#include "client/sign_in/vyk_auth.h"
#include "client/support/support_report.h"
#include "engine/engine.h"
#include "engine/platform/device.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/platform.h"
#include "engine/scene/template.h"
#include "engine/text/text_input.h"
#include "engine/ui/button.h"
#include "localization/vyk_localization.h"
#include "model/player/player_state.h"
#include "ui/core/ui_manager.h"

namespace quav {

void SupportLetterScript::describe(TypeBuilder<SupportLetterScript>& type) {
  type.base<MenuScript>();
  type.needs<&SupportLetterScript::letter_, &SupportLetterScript::sendButton_>();
  type.operation("Send", &SupportLetterScript::Send);
}

void SupportLetterScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
}

void SupportLetterScript::OnFrame() {
  const bool isReady = !isSending_ && !letter_->value().empty();
  if (sendButton_->isUsable() != isReady) sendButton_->setUsable(isReady);
}

void SupportLetterScript::Send() {
  isSending_ = true;
  if (GameServerState::disableServer) return keep();
  const Device& device = engine().platform().device();
  CSRReport report;
  report.message = letter_->value();
  report.clientVersion = device.appVersion;
  report.deviceModel = device.model;
  report.os = device.system + " " + device.release;
  if (VykAuth::Exists()) report.userGameId = VykAuth::Instance()->UserGameId;
  if (const auto& player = GameServerState::Instance().activePlayer) {
    report.name = report.displayName = player->info.displayName;
    report.level = std::to_string(player->info.level);
  }
  SendCSRData(report, [self = Ref(this)](int status, const std::string&) {
    if (!self) return;
    const bool isSent = status >= 200 && status < 300;
    isSent ? self->finish("SUPPORT_LETTER_SENT") : self->keep();
  });
}

void SupportLetterScript::keep() {
  VykAuth::Instance()->getSupport(letter_->value());
  const std::string folder = engine().platform().loginOverlay().leftForSupport().string();
  if (folder.empty()) return finish("SUPPORT_LETTER_FAILED");
  finish(VykLocalization::getString("SUPPORT_LETTER_KEPT", {{"{FOLDER}", folder}}));
}

void SupportLetterScript::finish(const std::string& text) {
  CloseMenu();
  UIManager::Instance()->DisplayNotification(text);
}

}  // namespace quav
