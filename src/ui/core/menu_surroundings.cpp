#include "ui/core/menu_surroundings.h"

#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

PerEngine<std::unique_ptr<MenuSurroundings>>& instance() {
  static auto& instance = *new PerEngine<std::unique_ptr<MenuSurroundings>>;
  return instance;
}

}  // namespace

MenuSurroundings& MenuSurroundings::current() {
  auto& current = *instance();
  if (!current) current = std::make_unique<MenuSurroundings>();
  return *current;
}

void MenuSurroundings::set(std::unique_ptr<MenuSurroundings> surroundings) {
  *instance() = std::move(surroundings);
}

}  // namespace quav
