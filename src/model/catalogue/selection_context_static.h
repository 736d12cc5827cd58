#pragma once

#include <string>
#include <vector>

#include "model/catalogue/entities/entity_static.h"

namespace quav {

// What a player can touch on an island in one situation. The lists of views hold the names of their classes;
// only exactly those are meant.
class SelectionContextStatic : public Asset {
 public:
  static void describe(TypeBuilder<SelectionContextStatic>& type);

  std::string Name;
  std::vector<std::string> WhiteList, BlackList;                    // views
  std::vector<EntityStaticDbRef> WhiteListEntity, BlackListEntity;  // entries
  bool BlackListAll = false;
};

}  // namespace quav
