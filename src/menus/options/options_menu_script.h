#pragma once

#include <string>

#include "menus/options/option_page_script.h"

namespace quav {

class Layout;

// The player's switches, and the doors to whatever takes more than a switch.
class OptionsMenuScript final : public OptionPageScript {
 public:
  static void describe(TypeBuilder<OptionsMenuScript>& type);

  void Open(const std::string& menuName);  // in its place
  void showAuth();                         // whose account this is
  void ShowCheats();                       // for who has found the developer view
  void Logout();

  void OnStarted() override;

 private:
  Ref<Layout> doors_;
  Ref<SceneObject> cheatButton_, bindButton_, logOutButton_;
};

// Tells the server that the player leaves. Its answer brings the load screen, where others may sign in.
void signOut();

}  // namespace quav
