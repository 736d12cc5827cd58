#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace quav {

// Runs the feature now, or shows the notice of that key and runs it when the player has pressed its button.
// Adults never see one; see PermissionManager for the names.
void whenPermitted(std::string_view permissionName, const std::string& noticeKey,
                   std::function<void()> feature);

}  // namespace quav
