#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "engine/platform/service_desk.h"

namespace quav {

class SecureStore;

// Signs the player in and shows the pages of the account. Here it has no pages: whoever asks is signed in
// with an anonymous account, which this device keeps and nobody else knows. What happens is told to the
// receiver, a scene object, by calling operations on it by name with one text, whose fields stand between
// commas:
//
//   OnLogin          token, game id of the user, name, type of login, bindable, user changed, new account
//   OnBind           game id of the user, name, type of login
//   OnError          code, message
//   OnNativeLogout   name, type of login
//   OnLoginCancel, OnBindCancel, OnCloudUserChange, OnOverlayLogout, OnOverlayFinished, OnShowComplete
class LoginOverlay {
 public:
  struct Message {
    std::string name;
    std::string text{};
  };

  LoginOverlay(ServiceDesk& desk, SecureStore& secrets, std::filesystem::path supportFolder)
      : desk_(desk), secrets_(secrets), supportFolder_(std::move(supportFolder)) {}

  void setReceiver(std::string objectName) { receiver_ = std::move(objectName); }
  // The logins that older versions kept, as JSON. The one used last goes on here, unless there is an account.
  void adopt(const std::string& legacyAccounts);

  void login();
  void silentLogin();  // only with a saved login
  void bind();
  // What the player has typed already, for whoever binds by e-mail.
  void suggestEmail(std::string address) { email_ = std::move(address); }
  const std::string& suggestedEmail() const { return email_; }
  void showAccount();
  void showSupport();  // leaves what has been attached in a folder, for the player to send
  // Empty when it was not possible.
  const std::filesystem::path& leftForSupport() const { return leftForSupport_; }
  void logout();  // the account stays, for the next login

  bool isLoggedOut() const;
  bool hasSavedLogin() const { return lastLogin().has_value(); }
  bool beginAnew();         // in place of an account that cannot be read, whose file is kept
  void forgetSavedLogin();  // and the account with its letters: the next login makes another
  void forgetCloudLogin();  // the copy that other devices find; there is no such place here
  // JSON with "userGameId" and "consentAge".
  std::optional<std::string> lastLogin() const;

  void setFaqAddress(const std::string& address);
  void setUsers(std::string json) { users_ = std::move(json); }  // what the account page says of each game
  const std::string& users() const { return users_; }
  // What goes with a request for support, by path.
  void attach(const std::string& path, std::string content) { attached_[path] = std::move(content); }
  void clearAttached() { attached_.clear(); }
  const std::map<std::string, std::string>& attached() const { return attached_; }

  // For tests: how the next login or binding ends, who it is, and what the player does on the pages.
  Script<Message> answers;
  int consentAge = 18;
  void tell(Message message, Delivery delivery = {});

 private:
  Message loginAsKept();
  bool keepAccount(const std::string& userGameId);
  void finish(Message usual);
  void leaveForSupport();
  void remember(const Message& login);

  ServiceDesk& desk_;
  SecureStore& secrets_;
  std::filesystem::path supportFolder_, leftForSupport_;
  std::string receiver_;
  std::string users_, email_;
  std::map<std::string, std::string> attached_;
};

}  // namespace quav
