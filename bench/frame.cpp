// A frame of a busy scene, beside as many plain virtual calls on objects that were allocated one by one.
#include <memory>
#include <random>

#include "compare.h"
#include "engine/engine.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene.h"

using namespace quav;

// Outside the anonymous namespace and of two kinds, or the compiler sees through the virtual calls.
struct Plain {
  virtual ~Plain() = default;
  virtual void call() = 0;
};
struct PlainCounter : Plain {
  void call() override { ++count; }
  long count = 0;
};
struct OtherCounter : Plain {
  void call() override { --count; }
  long count = 0;
};

namespace {

constexpr int componentCount = 10'000;
constexpr int routineCount = 1'000;

struct Counter : Component {
  void OnFrame() override { ++count; }
  long count = 0;
};

Routine<> waitLong() { co_await seconds(1e9); }

}  // namespace

int main(int argc, char**) {
  Engine engine;
  SceneObject& host = engine.scene().create("host");
  for (int i = 0; i < componentCount; ++i) engine.scene().create("one", &host).add<Counter>();
  Counter& owner = host.add<Counter>();
  for (int i = 0; i < routineCount; ++i) owner.startRoutine(waitLong());
  engine.frame(0.01);

  std::vector<std::unique_ptr<Plain>> plain;
  for (int i = 0; i < componentCount + routineCount; ++i) {
    if (argc > 100) {
      plain.push_back(std::make_unique<OtherCounter>());
    } else {
      plain.push_back(std::make_unique<PlainCounter>());
    }
  }

  compare(
      "frame against plain calls", 301, [&] { engine.frame(0.01); },
      [&] {
        for (const auto& one : plain) one->call();
      });
}
