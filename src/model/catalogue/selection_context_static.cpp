#include "model/catalogue/selection_context_static.h"

namespace quav {

void SelectionContextStatic::describe(TypeBuilder<SelectionContextStatic>& type) {
  type.base<Asset>();
  type.fields<&SelectionContextStatic::Name, &SelectionContextStatic::WhiteList,
              &SelectionContextStatic::BlackList, &SelectionContextStatic::WhiteListEntity,
              &SelectionContextStatic::BlackListEntity, &SelectionContextStatic::BlackListAll>();
}

}  // namespace quav
