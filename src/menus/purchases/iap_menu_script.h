#pragma once

#include <memory>
#include <string>

#include "engine/scene/routine.h"
#include "menus/purchases/iap_menu.h"

namespace quav {

class EntityStatic;
class Layout;
class ScrollView;
class SpriteWidget;
class Template;

// Sells Star Pearls and Shells, one after the other on a long shelf.
class IAPMenuScript final : public IAPMenu {
 public:
  static void describe(TypeBuilder<IAPMenuScript>& type);

  // Opens it, or turns the one that is open, to a currency, and perhaps to one product of it.
  static void open(const EntityStatic& currency, const std::string& focusIAP = "", bool deepLinked = false);
  void DisplayIAPFor(const EntityStatic& currency, const std::string& focusIAP, bool deepLinked);

  void OfferWallClicked();  // currency for looking at the offers of others

 private:
  Routine<> showOnceOpen(const EntityStatic& currency, std::string focusIAP, bool deepLinked);
  void scrollTo(const SceneObject& entry);
  void showPart(bool coins);

  std::shared_ptr<Template> iapPurchaseEntryTemplate_;
  Ref<Label> currencyName_, message_, practiceNote_;
  Ref<Layout> grid_;
  Ref<ScrollView> shelf_;
  Ref<SceneObject> offerWall_;
  Ref<SpriteWidget> offerWallSprite_;
  RoutineHandle opening_;
  std::string placement_;  // of the offers that fit what is in view
};

}  // namespace quav
