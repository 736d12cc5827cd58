#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/platform/links.h"
#include "engine/platform/service_desk.h"

namespace quav {

// The phone's own windows, which stand above the game. Here they are only noted, and a question for a text
// counts as cancelled unless a script answers it.
class Dialogs {
 public:
  Dialogs(ServiceDesk& desk, Links& links) : desk_(desk), links_(links) {}

  // Gives the text, or none when cancelled; only while the owner lives, if there is one.
  void askText(const std::string& message, const std::string& confirm, const std::string& cancel,
               const Tracked* owner, std::function<void(const std::optional<std::string>&)> answered) {
    desk_.note("dialogs.askText " + message + " [" + confirm + "] [" + cancel + "]");
    const auto [text, delivery] = texts.take(std::nullopt);
    desk_.answer(owner, [text, answered = std::move(answered)] { answered(text); }, delivery);
  }
  void showToast(const std::string& text) { desk_.note("dialogs.showToast " + text); }
  void showAlert(const std::string& title, const std::string& text) {
    desk_.note("dialogs.showAlert " + title + ": " + text);
  }
  // A web page above the game, which here is the browser's matter.
  void showPage(const std::string& address) { links_.open(address); }

  Script<std::optional<std::string>> texts;

 private:
  ServiceDesk& desk_;
  Links& links_;
};

}  // namespace quav
