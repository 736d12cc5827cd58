#pragma once

#include <functional>
#include <string_view>

#include "model/game/validation_code.h"

namespace quav {

class MenuScript;
class SceneObject;

// From one menu of the market to the next, which takes its place and is about the same view.
MenuScript* followWith(MenuScript& menu, std::string_view nextMenu);

// For `ActionOptions`: says what can be done when there is no room for something. Elsewhere than at home, and
// without the view of the market, all that can be said is that there is none.
std::function<bool(ValidationCode)> tellsFullVault(SceneObject* market);

}  // namespace quav
