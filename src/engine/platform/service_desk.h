#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <utility>

#include "base/ref.h"

namespace quav {

class Engine;

// How an answer comes: some seconds after it was asked for, and how often. None at all is possible too.
struct Delivery {
  double delay = 0;
  int times = 1;
};

// What a test wants a service to answer. Each call takes the next answer; when none is left, the service
// answers as it usually does.
template <class Answer>
class Script {
 public:
  void next(Answer answer, Delivery delivery = {}) { answers_.emplace_back(std::move(answer), delivery); }

  std::pair<Answer, Delivery> take(Answer usual) {
    if (answers_.empty()) return {std::move(usual), {}};
    auto answer = std::move(answers_.front());
    answers_.pop_front();
    return answer;
  }

 private:
  std::deque<std::pair<Answer, Delivery>> answers_;
};

// What the platform's services share: they note here what was asked of them, and answer from here. An answer
// comes on the main thread and in a later frame than the call that asked for it. Not for other threads.
class ServiceDesk {
 public:
  explicit ServiceDesk(Engine& engine) : engine_(engine) {}

  // The last thousand requests that only a phone could really serve, such as "ads.show speed_up_video". Never
  // holds what is secret.
  const std::deque<std::string>& requests() const { return requests_; }
  void note(std::string request);

  void answer(std::function<void()> call, Delivery delivery = {});
  // Only while the owner lives, if there is one.
  void answer(const Tracked* owner, std::function<void()> call, Delivery delivery = {});

  // Calls an operation by name on the object of that name, as it then is. False when nobody took the text.
  bool send(const std::string& receiver, const std::string& message, const std::string& text);

  void step();

 private:
  struct Answer {
    long asked;  // the frame
    std::function<void()> call;
  };

  Engine& engine_;
  std::deque<std::string> requests_;
  std::multimap<double, Answer> answers_;  // by the time at which they are due
  double time_ = 0;                        // goes on while the game's is halted
};

}  // namespace quav
