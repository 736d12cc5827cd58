#include "engine/platform/login_overlay.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>
#include <span>

#include "base/error.h"
#include "base/log.h"
#include "engine/assets/files.h"
#include "engine/platform/secure_store.h"
#include "json/json_array.h"
#include "json/json_object.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

// In the secure store.
const std::string savedName = "last login", accountName = "anonymous account", loggedOutName = "logged out";

std::string newSecret() {
  std::random_device random;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

}  // namespace

bool LoginOverlay::keepAccount(const std::string& userGameId) {
  Table account;
  account.add("userGameId", userGameId);
  account.add("token", newSecret());
  return secrets_.set(accountName, JsonSerializer::Encode(account).value());
}

void LoginOverlay::adopt(const std::string& legacyAccounts) {
  if (legacyAccounts.empty() || secrets_.get(accountName).state != SecureStore::State::absent) return;
  const JsonObject legacy(JsonSerializer::Decode(legacyAccounts));
  for (const JsonObject& account : legacy.getJsonArray("accounts").objects()) {
    const List& logins = account.getJsonArray("loginIds").elements();
    const List& ids = account.getJsonArray("userGameIds").elements();
    const bool isLast = std::ranges::any_of(
        logins, [&](const Value& id) { return id.integer() == legacy.getInt("lastLoginId"); });
    if (isLast && !ids.empty() && !ids[0].text().empty()) {
      keepAccount(ids[0].text());
      return;
    }
  }
}

LoginOverlay::Message LoginOverlay::loginAsKept() {
  const bool isNew = secrets_.get(accountName).state == SecureStore::State::absent;
  if (isNew) keepAccount(newSecret());
  const auto kept = secrets_.get(accountName);
  const Value json = JsonSerializer::Decode(kept.text);
  const JsonObject account(json.isTable() ? json : Value(Table()));
  const std::string id = account.getString("userGameId").value_or(""),
                    token = account.getString("token").value_or("");
  // An account that cannot be read now may be readable in the next run, so that no new one takes its place.
  if (id.empty() || token.empty()) return {"OnError", "1,The account of this device cannot be read"};
  return {"OnLogin", token + "," + id + ",Player,anon,False,False," + (isNew ? "True" : "False")};
}

void LoginOverlay::login() {
  desk_.note("login.login");
  finish(loginAsKept());
}

void LoginOverlay::silentLogin() {
  desk_.note("login.silentLogin");
  finish(hasSavedLogin() && !isLoggedOut() ? loginAsKept() : Message{"OnLoginCancel"});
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
  leaveForSupport();
  tell({"OnOverlayFinished"});
}

void LoginOverlay::leaveForSupport() {
  leftForSupport_.clear();
  if (supportFolder_.empty()) return;
  try {
    std::filesystem::remove_all(supportFolder_);  // the letter before
    if (!makePrivateFolder(supportFolder_))
      throw Error(supportFolder_.string() + " cannot be closed to others");
    for (const auto& [path, content] : attached_) {
      std::filesystem::create_directories((supportFolder_ / path).parent_path());
      writeFile(supportFolder_ / path, std::as_bytes(std::span(content)));
    }
    leftForSupport_ = supportFolder_;
  } catch (...) {
    Log::currentException("a letter to the support");
  }
}

void LoginOverlay::logout() {
  desk_.note("login.logout");
  secrets_.set(loggedOutName, "yes");
}

bool LoginOverlay::isLoggedOut() const {
  return secrets_.get(loggedOutName).state == SecureStore::State::found;
}

bool LoginOverlay::beginAnew() { return secrets_.setAside(accountName); }

void LoginOverlay::forgetSavedLogin() {
  secrets_.remove(savedName);
  secrets_.remove(accountName);
  std::error_code ignored;
  if (!supportFolder_.empty()) std::filesystem::remove_all(supportFolder_, ignored);
}

void LoginOverlay::forgetCloudLogin() { desk_.note("login.forgetCloudLogin"); }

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
  secrets_.remove(loggedOutName);
}

}  // namespace quav
