#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class Label;
class Layout;
class Sprite;
class SpriteWidget;
class Template;

// One thing for sale.
struct ShopOffer {
  static void describe(TypeBuilder<ShopOffer>& type);

  std::string name;
  std::shared_ptr<Sprite> icon;
  int price = 0;
};

class ShopOfferRow : public Component {
 public:
  static void describe(TypeBuilder<ShopOfferRow>& type);
  void Init(const ShopOffer& offer);

  Ref<Button> buy_;

 private:
  Ref<SpriteWidget> icon_;
  Ref<Label> title_, price_;
};

// The gallery's shop, and the example that docs/menus.md explains.
class ShopMenu : public MenuScript {
 public:
  static void describe(TypeBuilder<ShopMenu>& type);
  void Init() override;

 private:
  Routine<> buy(ShopOffer offer);

  std::vector<ShopOffer> offers_;
  std::shared_ptr<Template> row_;
  Ref<Layout> list_;
  Ref<Label> purse_;
  int coins_ = 500;
};

// Opens menus by the names of its buttons.
class MenuOpener : public Component {
 public:
  static void describe(TypeBuilder<MenuOpener>& type);
  void open(std::string menuName);
};

}  // namespace quav
