#include "island/island_types.h"

#include "engine/scene/component_types.h"
#include "island/camera_scroller.h"
#include "island/entities/entity_selection_icon.h"
#include "island/entities/highlight_on_unlock.h"
#include "island/entities/plain_view.h"
#include "island/entities/ui_entity_touchable.h"
#include "island/entities/ui_fog.h"
#include "island/entities/ui_hidden_object.h"
#include "island/entities/ui_loading_entity.h"
#include "island/entities/ui_monster.h"
#include "island/entities/ui_obstacle.h"
#include "island/entities/ui_placeholder.h"
#include "island/grid/draggable_to_grid.h"
#include "island/grid/fog_handler.h"
#include "island/grid/grid.h"
#include "island/grid/ocean_handler.h"
#include "island/island_greeting.h"
#include "island/island_scene.h"
#include "island/landmarks/ui_bullitin_board.h"
#include "island/landmarks/ui_costume_trunk.h"
#include "island/landmarks/ui_mailbox.h"
#include "island/landmarks/ui_market.h"
#include "island/landmarks/ui_observatory.h"
#include "island/landmarks/ui_piggybank.h"
#include "island/landmarks/ui_teleporter.h"
#include "island/overlay/monster_display_widget.h"
#include "island/overlay/scene_object_follow_anim_node.h"
#include "island/scene_effects.h"
#include "island/scene_object_selection.h"
#include "island/structures/item_result_slot.h"
#include "island/structures/ui_airship.h"
#include "island/structures/ui_breeding_ground.h"
#include "island/structures/ui_castle.h"
#include "island/structures/ui_cave.h"
#include "island/structures/ui_chromatic_rift.h"
#include "island/structures/ui_crystal_spawner.h"
#include "island/structures/ui_hatchery.h"
#include "island/structures/ui_hotel.h"
#include "island/structures/ui_mission_structure.h"
#include "island/structures/ui_structure.h"
#include "island/structures/ui_structure_constructor.h"
#include "island/structures/ui_vault.h"

namespace quav {

void registerIslandTypes(ComponentTypes& types) {
  types.add<CameraFocalPoint>();
  types.add<CameraLensEffect>();
  types.add<CameraScroller>();
  types.add<Brindlewump::CameraSettings>();
  types.add<CaveMonsterDisplayWidget>();
  types.add<DevelopmentOnly>();
  types.add<DraggableToGrid>();
  types.add<EntitySelectionIcon>();
  types.add<FogHandler>();
  types.add<Grid>();
  types.add<GridChunk>();
  types.add<HighlightOnUnlock>();
  types.add<IslandGreeting>();
  types.add<IslandScene>();
  types.add<ItemResultSlot>();
  types.add<MonsterDisplayWidget>();
  types.add<OceanHandler>();
  types.add<PlainView>();
  types.add<PlayParticleSystem>();
  types.add<SceneObjectFollowAnimNode>();
  types.add<SceneObjectSelectionRelay>();
  types.add<UIAirship>();
  types.add<UIBreedingGround>();
  types.add<UIBullitinBoard>();
  types.add<UICastle>();
  types.add<UICave>();
  types.add<UICavePlaceholder>();
  types.add<UIChromaticRift>();
  types.add<UICostumeTrunk>();
  types.add<UICrystalSpawner>();
  types.add<UIEntityTouchable>();
  types.add<UIFog>();
  types.add<UIGameEntity>();
  types.add<UIHatchery>();
  types.add<UIHiddenObject>();
  types.add<UIHotel>();
  types.add<UILoadingEntity>();
  types.add<UILoadingZodiacMonster>();
  types.add<UIMailbox>();
  types.add<UIMarket>();
  types.add<UIMeshRendererTouchable>();
  types.add<UIMissionStructure>();
  types.add<UIMonster>();
  types.add<UIObservatory>();
  types.add<UIObstacle>();
  types.add<UIPiggybank>();
  types.add<UIPlaceholder>();
  types.add<UIStructure>();
  types.add<UIStructureConstructor>();
  types.add<UITeleporter>();
  types.add<UIVault>();
  types.add<WishingWellCoinDisplayWidget>();
}

}  // namespace quav
