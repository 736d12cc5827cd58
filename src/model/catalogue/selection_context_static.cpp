#include "model/catalogue/selection_context_static.h"

namespace quav {

void SelectionContextStatic::describe(TypeBuilder<SelectionContextStatic>& type) {
  type.base<Asset>();
  type.field("Name", &SelectionContextStatic::Name);
  type.field("WhiteList", &SelectionContextStatic::WhiteList);
  type.field("BlackList", &SelectionContextStatic::BlackList);
  type.field("WhiteListEntity", &SelectionContextStatic::WhiteListEntity);
  type.field("BlackListEntity", &SelectionContextStatic::BlackListEntity);
  type.field("BlackListAll", &SelectionContextStatic::BlackListAll);
}

}  // namespace quav
