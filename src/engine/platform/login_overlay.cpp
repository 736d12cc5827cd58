#include "engine/platform/login_overlay.h"

#include "engine/platform/secure_store.h"
#include "foundation/json/json_serializer.h"

namespace quav {
namespace {

const std::string savedName = "last login";

}  // namespace

LoginOverlay::LoginOverlay(ServiceDesk& desk, SecureStore& secrets, std::string deviceId)
    : desk_(desk), secrets_(secrets), userId_(std::move(deviceId)) {}

void LoginOverlay::login() {
  desk_.note("login.login");
  const char* isNew = hasSavedLogin() ? "False" : "True";
  finish({"OnLogin", "local," + userId_ + ",Player,guest,False,False," + isNew});
}

void LoginOverlay::silentLogin() {
  desk_.note("login.silentLogin");
  finish(hasSavedLogin() ? Message{"OnLogin", "local," + userId_ + ",Player,guest,False,False,False"}
                         : Message{"OnLoginCancel"});
}

void LoginOverlay::bind() {
  desk_.note("login.bind");
  finish({"OnBindCancel"});
}

void LoginOverlay::showAccount() {
  desk_.note("login.showAccount");
  tell({"OnOverlayFinished"});
}

void LoginOverlay::showSupport() {
  desk_.note("login.showSupport");
  tell({"OnOverlayFinished"});
}

void LoginOverlay::logout() {
  desk_.note("login.logout");
  forgetSavedLogin();
  isLoggedOut_ = true;
}

void LoginOverlay::forgetSavedLogin() { secrets_.remove(savedName); }

std::optional<std::string> LoginOverlay::lastLogin() const {
  const auto saved = secrets_.get(savedName);
  if (saved.state != SecureStore::State::found) return {};
  return saved.text;
}

void LoginOverlay::setFaqAddress(const std::string& address) { desk_.note("login.setFaqAddress " + address); }

void LoginOverlay::finish(Message usual) {
  const auto [message, delivery] = answers.take(std::move(usual));
  tell(message, delivery);
  tell({"OnOverlayFinished"}, {.delay = delivery.delay});
}

void LoginOverlay::tell(Message message, Delivery delivery) {
  desk_.answer(
      [this, message = std::move(message)] {
        if (message.name == "OnLogin") remember(message);
        desk_.send(receiver_, message.name, message.text);
      },
      delivery);
}

void LoginOverlay::remember(const Message& login) {
  const std::size_t start = login.text.find(',') + 1;  // behind the token, which is not kept
  Table saved;
  saved.add("userGameId", login.text.substr(start, login.text.find(',', start) - start));
  saved.add("consentAge", consentAge);
  secrets_.set(savedName, JsonSerializer::Encode(saved).value());
  isLoggedOut_ = false;
}

}  // namespace quav
