#pragma once

#include "engine/assets/asset.h"

namespace quav {

class Engine;

// Loads what the content holds.
class Assets final : public ContentContext {
 public:
  explicit Assets(Engine& engine) : engine_(engine) {}

  void step() {}

  std::shared_ptr<Asset> asset(const std::string& path, const Type&) override {
    throw NotFoundError("there is no asset " + path);
  }

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
