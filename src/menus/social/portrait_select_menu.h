#pragma once

#include <cstdint>
#include <memory>

#include "model/catalogue/db_ref.h"
#include "ui/core/menu_script.h"

namespace quav {

class Friend;
class Layout;
class PlayerPortrait;
class PortraitEntry;
class PortraitStatic;
class ScrollView;
class Template;

// The player chooses the portrait that others see, among those of the monsters that the player has had.
class PortraitSelectMenu final : public MenuScript {
 public:
  static void describe(TypeBuilder<PortraitSelectMenu>& type);

  using MenuScript::Init;
  void Init(const Friend& player);
  void SelectEntry(PortraitEntry& entry);
  void Confirm();

  Event<const PortraitStatic&> PortraitChanged;

  // By the second word of their names: the shorter first, special ones last.
  static int PortraitSort(const PortraitStatic* a, const PortraitStatic* b);
  static bool isPortraitUnlocked(const PortraitStatic& portrait);

 protected:
  void Pop() override;

 private:
  void Populate();

  EntityStaticDbRef defaultPortrait_;   // which everybody has
  EntityStaticDbRef facebookPortrait_;  // stands for a picture from elsewhere, and cannot be chosen
  std::shared_ptr<Template> portraitEntryTemplate_;
  Ref<Label> playerName_;
  Ref<PlayerPortrait> playerPortrait_;
  Ref<ScrollView> scrollView_;
  Ref<Layout> grid_;
  Ref<PortraitEntry> selectedEntry_;
};

}  // namespace quav
