// What the player owns lies in the vault.

#include "menus/inventory/vault_menu_script.h"
#include "tutorials/tutorial_steps.h"

namespace quav {
namespace {

// Leads to the vault.
struct TutorialVaultIntro : TutorialBase {
  Routine<> Teach() override {
    co_await leadTo(entity());
    co_await opened<VaultMenuScript>();
  }
};

// Tells about what is in it, while it stays open.
struct TutorialVault : TutorialBase {
  Routine<> Teach() override {
    auto* vault = openMenu<VaultMenuScript>();
    if (!vault) co_return goBack();
    locks().keepOpen(*vault);
    co_await sayAndWait();
  }
};

}  // namespace

void addVaultSteps(TutorialSteps& steps) { steps.add<TutorialVaultIntro, TutorialVault>(); }

}  // namespace quav
