#pragma once

#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class PlayerPortrait;

// On the way to somebody's island, until the server has answered. Who closes it before stays where they are.
class LoadingIslandMenu final : public MenuScript {
 public:
  static void describe(TypeBuilder<LoadingIslandMenu>& type);
  using MenuScript::Init;
  void Init(const std::string& displayName);
  void CloseMenu() override;  // by hand

 protected:
  void Pop() override;

 private:
  Ref<Label> friendName_;
};

// Says whose island it is, for as long as the player visits it. The back key is for the way home.
class VisitingIslandMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<VisitingIslandMenuScript>& type);
  void Init() override;
  void OnStarted() override { Show(); }
  void OnFrame() override;
  void Leave();  // nothing else closes it

 private:
  Ref<SceneObject> title_;
  Ref<Label> usernameLabel_;
  Ref<PlayerPortrait> playerPortrait_;
};

}  // namespace quav
