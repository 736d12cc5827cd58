#include "tutorials/tutorial_types.h"

#include "engine/assets/asset_kinds.h"
#include "engine/scene/component_types.h"
#include "model/rules/quests/tutorial_set.h"
#include "tutorials/hud_tutorials.h"
#include "tutorials/tutorial_launcher_script.h"
#include "tutorials/tutorial_menu.h"
#include "tutorials/tutorial_signs.h"

namespace quav {

void registerTutorialTypes(ComponentTypes& types) {
  types.add<HudTutorials>();
  types.add<TutorialHand>();
  types.add<TutorialLauncherScript>();
  types.add<TutorialMenu>();
  types.add<TutorialPointer>();
}

void registerTutorialKinds(AssetKinds& kinds) { kinds.addDescribed<TutorialSet>("tutorial"); }

}  // namespace quav
