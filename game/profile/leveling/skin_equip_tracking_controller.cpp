#include "game/profile/leveling/skin_equip_tracking_controller.h"

#include <algorithm>

#include "game/profile/profile_leveling_storage.h"
#include "game/skins/characters/skin_provider.h"
#include "game/state/events/event_machine.h"

namespace profile {

void SkinEquipTrackingController::AddListeners() {
  _eventMachine.OnSkinPutOn.Add(this, &SkinEquipTrackingController::OnSkinPutOn);
}
void SkinEquipTrackingController::RemoveListeners() {
  _eventMachine.OnSkinPutOn.Remove(this, &SkinEquipTrackingController::OnSkinPutOn);
}

void SkinEquipTrackingController::OnSkinPutOn(skins::ISkinData* skin) {
  std::vector<std::string>& known = _storage.GetData().EquippedSkins;
  const bool isFirstTime =
      !_skins.GetDefaultUnlockedSkins().GetOne(skin->ID()) && std::ranges::count(known, skin->ID()) == 0;
  _eventMachine.FireBeforeSkinPutOn(skin, isFirstTime);
  if (!isFirstTime) return;
  known.push_back(skin->ID());
  _storage.Flush();
}

}  // namespace profile
