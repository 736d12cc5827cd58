#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/platform/service_desk.h"

namespace quav {

// Talks to the people who help players. There are no such pages here: it only notes which were asked for.
class Support {
 public:
  using Details = std::map<std::string, std::string>;  // about the player, for whoever answers

  explicit Support(ServiceDesk& desk) : desk_(desk) {}

  void login(std::string userId) { userId_ = std::move(userId); }
  void logout() { userId_.clear(); }
  const std::string& userId() const { return userId_; }

  void showConversation(Details details) { show("conversation", std::move(details)); }
  void showQuestions(Details details) { show("questions", std::move(details)); }
  void showSection(const std::string& id, Details details) { show("section " + id, std::move(details)); }
  void showQuestion(const std::string& id, Details details) { show("question " + id, std::move(details)); }
  const Details& details() const { return details_; }  // those given last

  // Answered only while the owner lives, if there is one.
  void countUnread(const Tracked* owner, std::function<void(int)> answered) {
    const auto [count, delivery] = unreadCounts.take(0);
    desk_.answer(owner, [count, answered = std::move(answered)] { answered(count); }, delivery);
  }

  Script<int> unreadCounts;

 private:
  void show(const std::string& page, Details details) {
    desk_.note("support.show " + page);
    details_ = std::move(details);
  }

  ServiceDesk& desk_;
  std::string userId_;
  Details details_;
};

}  // namespace quav
