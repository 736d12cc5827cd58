#include "base/log.h"
#include "json/json_reader.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/catalogue/xp_table.h"
#include "model/rules/quests/quest_static.h"

namespace {

using namespace quav;

// What reads must be written, and read and be written the same again.
template <class T>
void read(const JsonObject& json) {
  const auto text = [](const T& definition) {
    if constexpr (requires { definition.toJson().ToString(); }) {
      return definition.toJson().ToString();
    } else {
      return recordBuilder(definition).build().ToString();
    }
  };
  const auto make = [](const JsonObject& from) {
    if constexpr (requires { T::Create(-1, from); }) {
      return T::Create(-1, from);
    } else {
      return createFromJson<T>(-1, from);
    }
  };
  std::string written;
  try {
    written = text(*make(json));
  } catch (const Error&) {
    return;
  }
  const std::string second = text(*make(JsonReader(written).readObject()));
  if (second != text(*make(JsonReader(second).readObject()))) std::abort();
}

}  // namespace

// The input is one definition, and every kind has to make something of it. The files of content/catalogue,
// cut into single definitions, are a good start.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  Log::setPrinted(false);
  JsonObject json;
  try {
    json = JsonReader(std::string(reinterpret_cast<const char*>(data), size)).readObject();
  } catch (const Error&) {
    return 0;
  }
  read<ChromaticFragmentStatic>(json);
  read<DailyQuestStaticState>(json);
  read<DecorationStatic>(json);
  read<IslandStatic>(json);
  read<LootBagStatic>(json);
  read<LootTableStatic>(json);
  read<MonsterGene>(json);
  read<MonsterStatic>(json);
  read<Offer>(json);
  read<PlayerStateStatic>(json);
  read<PortraitStatic>(json);
  read<QuestStatic>(json);
  read<RecipeStatic>(json);
  read<SpinnerBoardStatic>(json);
  read<StructureStatic>(json);
  read<TokenStatic>(json);
  read<XPTable>(json);
  return 0;
}
