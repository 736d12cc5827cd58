#pragma once

#include <string>

#include "engine/scene/component.h"

namespace quav {

class EntityStatic;
class Label;
class SpriteWidget;
struct GameEntityBuy;

// What something costs in the shop, or why there is no price.
class ShopPrice final : public Component {
 public:
  static void describe(TypeBuilder<ShopPrice>& type);

  void Show(const EntityStatic& entry, GameEntityBuy& command);  // or how many the player has in store
  void Refuse(const std::string& why);

 private:
  enum class Style { good, bad };
  void write(const std::string& text, Style style);

  Ref<SpriteWidget> currencySprite_;
  Ref<Label> currencyLabel_;
};

}  // namespace quav
