#pragma once
// Everything that the player holds in his hands: switches between the items below its node, hides them with his
// arms, and sees to it that the shots in magazines are saved.
//
//   inventory.Show(item);                                   // the usual way to put something into his hand
//   game.PlayerWalkingCamera->ItemManager()->SetHidden(true);

#include <vector>

#include "engine/anim/curve.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class AudioSource;
}
namespace player {
class AimAssist;
class CameraLook;
class CameraRayCast;
class FieldOfView;
class InputManager;
class PlayerController;
class PlayerHandler;
class PlayerWalkingCamera;
class UIManager;
}  // namespace player
namespace scene {
class DamageHandler;
class EffectsHandler;
}  // namespace scene
namespace state {
class InventoryLoader;
struct InventoryData;
}  // namespace state

namespace weapons {

class FirstPersonItemHeadbob;
class FPItemInfoUI;
class HeldWeapon;
class ItemSettings;
class IWeaponStatus;
class PlayerUIControlsStateManager;

class IItemManager {
 public:
  virtual ~IItemManager() = default;
  virtual int GetCurrentItemId() const = 0;
  virtual const std::vector<IWeaponStatus*>& GetWeaponsStatuses() const = 0;
};

// The parts of the scene that weapons work with.
struct WeaponLinks {
  player::PlayerHandler& playerHandler;
  scene::DamageHandler& damageHandler;
  scene::EffectsHandler& effectsHandler;
  PlayerUIControlsStateManager& controlsStateManager;
};

class ItemManager : public engine::Component, public IItemManager {
 public:
  static constexpr int kNothing = 999999;  // the current id until something is held

  engine::Ref<engine::AudioSource> audioSource;
  engine::Curve itemSwitchAnimation;  // how deep the hands dip, 0 to 1, over the seconds of a switch
  float switchThreshhold = 0.5f;      // share of that time after which the new item is in them

  // For the weapons, from Init on.
  engine::Ref<player::AimAssist> AimAssist;
  engine::Ref<player::FieldOfView> FieldOfView;
  engine::Ref<player::CameraLook> CameraLook;
  engine::Ref<weapons::FirstPersonItemHeadbob> FirstPersonItemHeadbob;
  engine::Ref<player::CameraRayCast> CameraRayCast;
  engine::Ref<player::InputManager> InputManager;
  engine::Ref<player::UIManager> UIReference;
  engine::Ref<player::PlayerController> PlayerController;
  bool Switching = false;

  engine::Event<ItemSettings*> OnWeaponChangedEvent;  // what is held now
  engine::Event<> OnHiddenChangedEvent;

  void Init(player::PlayerWalkingCamera& camera, player::UIManager& uiManager, const WeaponLinks& links,
            state::InventoryObject& inventory, state::InventoryLoader& loader);
  void Subscribe();
  void Unsubscribe();
  void UpdateFrame();

  bool IsInitialized() const { return _initialized; }
  bool IsHidden() const { return _isHidden; }
  int GetCurrentItemId() const override { return _currentItemId; }
  int GetCurrentInventoryIndex() const;    // -1 when the held item has no slot
  state::ItemObject* GetWeapon() const;    // null likewise
  IWeaponStatus* GetWeaponStatus() const;  // null for what is no weapon
  const std::vector<IWeaponStatus*>& GetWeaponsStatuses() const override { return _weaponStatuses; }

  void RefreshIcon() const;  // on the display, when what he holds looks different now
  void SetHidden(bool hidden);
  void SwitchToItemID(int id);
  void SwitchByStep(int step);  // through the categories, round and round

  void PlaySound(const core::SoundReference& sound) const;
  engine::Vec3 GetAimPoint() const;  // what the crosshair rests on, or the end of its reach

 private:
  void OnShow(state::ItemObject* item);
  void OnRemoved(state::InventorySlot& slot);
  void OnNextWeapon() { SwitchByStep(1); }
  void OnPreviousWeapon() { SwitchByStep(-1); }
  void OnSerializeInventory(state::InventoryData& data);
  void OnDeserializeInventory(state::InventoryData& data);
  int ShotsOutsideInventory(const IWeaponStatus& status) const;
  void ReturnShotsToInventory();
  ItemSettings* CurrentItem() const;
  void ActivateItem(int id);
  void AttachArms();

  std::vector<engine::Ref<ItemSettings>> _items;
  std::vector<engine::Ref<HeldWeapon>> _weapons;
  std::vector<IWeaponStatus*> _weaponStatuses;
  state::InventoryObject* _inventoryObject = nullptr;
  engine::Ref<state::InventoryLoader> _inventoryLoader;
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<FPItemInfoUI> _fpItemFrame;
  engine::Ref<PlayerUIControlsStateManager> _controlsStateManager;
  float _switchRot = 0, _switchTimer = 0, _lerpTime = 0;  // degrees, seconds, seconds
  int _switchItemId = 0, _currentItemId = kNothing;
  bool _switched = false, _isHidden = false, _initialized = false;
  bool _magazinesLoaded = false;  // until then the inventory still holds every shot
};

}  // namespace weapons
