#include "world/world_types.h"

#include "engine/scene/component_types.h"
#include "views/entities/entity_selection_icon.h"
#include "views/entities/item_result_slot.h"
#include "views/entities/plain_view.h"
#include "views/entities/ui_airship.h"
#include "views/entities/ui_breeding_ground.h"
#include "views/entities/ui_castle.h"
#include "views/entities/ui_cave.h"
#include "views/entities/ui_chromatic_rift.h"
#include "views/entities/ui_crystal_spawner.h"
#include "views/entities/ui_entity_touchable.h"
#include "views/entities/ui_fog.h"
#include "views/entities/ui_hatchery.h"
#include "views/entities/ui_hidden_object.h"
#include "views/entities/ui_hotel.h"
#include "views/entities/ui_loading_entity.h"
#include "views/entities/ui_mission_structure.h"
#include "views/entities/ui_monster.h"
#include "views/entities/ui_obstacle.h"
#include "views/entities/ui_placeholder.h"
#include "views/entities/ui_structure.h"
#include "views/entities/ui_structure_constructor.h"
#include "views/entities/ui_vault.h"
#include "views/landmarks/ui_bullitin_board.h"
#include "views/landmarks/ui_costume_trunk.h"
#include "views/landmarks/ui_mailbox.h"
#include "views/landmarks/ui_market.h"
#include "views/landmarks/ui_observatory.h"
#include "views/landmarks/ui_piggybank.h"
#include "views/landmarks/ui_teleporter.h"
#include "world/camera_scroller.h"
#include "world/draggable_to_grid.h"
#include "world/fog_handler.h"
#include "world/grid.h"
#include "world/island_scene.h"
#include "world/ocean_handler.h"
#include "world/scene_effects.h"
#include "world/scene_object_selection.h"
#include "world/start/game_start_load_screen.h"
#include "world/start/loading_screen.h"

namespace quav {

void registerWorldTypes(ComponentTypes& types) {
  types.add<CameraLensEffect>();
  types.add<CameraScroller>();
  types.add<DevelopmentOnly>();
  types.add<DraggableToGrid>();
  types.add<EntitySelectionIcon>();
  types.add<FogHandler>();
  types.add<GameStartLoadScreen>();
  types.add<Grid>();
  types.add<GridChunk>();
  types.add<IslandScene>();
  types.add<ItemResultSlot>();
  types.add<LoadingScreen>();
  types.add<LoadingScreenLoadbar>();
  types.add<LoadingScreenResizeRatioCorrect>();
  types.add<OceanHandler>();
  types.add<PlainView>();
  types.add<PlayParticleSystem>();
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
}

}  // namespace quav
