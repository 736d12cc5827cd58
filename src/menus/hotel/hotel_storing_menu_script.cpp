#include "menus/hotel/hotel_storing_menu_script.h"

#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "island/structures/ui_hotel.h"
#include "localization/vyk_localization.h"
#include "menus/hotel/hotel_capacity_widget.h"
#include "ui/core/hud_port.h"

namespace quav {

void HotelStoringMenuScript::describe(TypeBuilder<HotelStoringMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&HotelStoringMenuScript::capacityWidget_, &HotelStoringMenuScript::label_,
             &HotelStoringMenuScript::warningIcon_>();
}

void HotelStoringMenuScript::Init() {
  MenuScript::Init();
  auto& hotel = target->require<UIHotel>();
  hotel.OnEntitySelectionUpdated.subscribe(this, &HotelStoringMenuScript::hotel_OnEntitySelectionUpdated);
  capacityWidget_->UpdateCapacity();
  warningIcon_->object().transform().setScale(Vec3(0));
  SetOverflowWarningVisible(capacityWidget_->isOverfull());
}

void HotelStoringMenuScript::hotel_OnEntitySelectionUpdated() {
  if (isClosing() || !target) return;
  capacityWidget_->SetNewStoringQuantity(target->require<UIHotel>().SelectedEntities());
  SetOverflowWarningVisible(capacityWidget_->isOverfull());
}

void HotelStoringMenuScript::SetOverflowWarningVisible(bool visible) {
  engine().tweens().to(scaleOf(warningIcon_->object()), Vec3(visible ? 1 : 0),
                       {.duration = 0.35, .curve = visible ? Ease::backOut : Ease::quadIn});
  label_->setText(Localize_Get(visible ? "NOTIFICATION_HOTEL_OVERFLOW" : "LABEL_HOTEL_CHECK_IN"));
  HudPort::current().SetButtonEnabled("ContextButton_Hotel_ConfirmStoring", !visible);
}

void HotelStoringMenuScript::CloseMenu() {
  auto* hotel = target ? target->get<UIHotel>() : nullptr;
  hotel && hotel->IsInStorageMode() ? hotel->CancelStoring() : MenuScript::CloseMenu();
}

}  // namespace quav
