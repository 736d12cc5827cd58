#include "island/landmarks/ui_piggybank.h"

namespace quav {

void UIPiggybank::DisplayMenu() { openMenu("menu_piggybank"); }

}  // namespace quav
