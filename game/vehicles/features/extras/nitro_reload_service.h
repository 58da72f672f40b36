#pragma once
// When the nitro of the player's vehicle is used up, its button gives way to one that sells a full tank.

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class PaycheckHandler;
}
namespace ui {
class ServiceAdOfferScreen;
}

namespace vehicles {

class IEnterableVehicle;
class INitroVehicle;
class NitroReloadWidget;

class NitroReloadService : public engine::Tracked {
 public:
  NitroReloadService(player::PlayerHandler& playerHandler, NitroReloadWidget& nitroReload,
                     engine::Node& nitro, const NitroServiceData& data, const core::Config& config,
                     scene::PaycheckHandler& paycheckHandler, state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();
  void Dispose();

 private:
  void OnPlayerVehicleEnter();
  void OnVehicleExit();
  void OnNitroChanged(float level);
  void UpdateState(bool isOffered);
  void OnNitroFillClicked();
  void OnShowConfirmDialog();
  void OnAdNitroFillClicked();
  void OnFreeNitroFillClicked();

  player::PlayerHandler& _playerHandler;
  engine::Ref<NitroReloadWidget> _nitroReload;
  engine::Ref<engine::Node> _nitro;  // the button
  engine::Ref<ui::ServiceAdOfferScreen> _reloadAdOfferScreen;
  const NitroServiceData& _data;
  const core::Config& _config;
  scene::PaycheckHandler& _paycheckHandler;
  state::EventMachine& _eventMachine;
  engine::Ref<IEnterableVehicle> _vehicle;  // both only while he drives one that has nitro
  engine::Ref<INitroVehicle> _nitroVehicle;
  bool _isReloadEnabled = false;
  core::Subscriptions _listening;
};

}  // namespace vehicles
