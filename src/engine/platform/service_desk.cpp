#include "engine/platform/service_desk.h"

#include <vector>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace quav {

void ServiceDesk::note(std::string request) {
  if (requests_.size() == 1000) requests_.pop_front();
  requests_.push_back(std::move(request));
}

void ServiceDesk::answer(std::function<void()> call, Delivery delivery) {
  for (int i = 0; i < delivery.times; ++i) {
    answers_.emplace(time_ + delivery.delay, Answer{engine_.frameNumber(), call});
  }
}

void ServiceDesk::answer(const Tracked* owner, std::function<void()> call, Delivery delivery) {
  if (!owner) return answer(std::move(call), delivery);
  answer(
      [alive = owner->liveness(), call = std::move(call)] {
        if (alive.alive()) call();
      },
      delivery);
}

bool ServiceDesk::send(const std::string& receiver, const std::string& message, const std::string& text) {
  SceneObject* object = receiver.empty() ? nullptr : engine_.scene().find(receiver);
  return object && object->send(message, text) > 0;
}

void ServiceDesk::step() {
  time_ += engine_.unscaledDelta();
  std::vector<std::function<void()>> due;  // the calls may ask for more
  for (auto next = answers_.begin(); next != answers_.end() && next->first <= time_;) {
    if (next->second.asked == engine_.frameNumber()) {
      ++next;
    } else {
      due.push_back(std::move(next->second.call));
      next = answers_.erase(next);
    }
  }
  for (const auto& call : due) {
    try {
      call();
    } catch (...) {
      Log::currentException("an answer of the platform failed");
    }
  }
}

}  // namespace quav
