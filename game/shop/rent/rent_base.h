#pragma once
// What the player holds for a while, and gives back. Rents live in the scene's memory only.

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/forward.h"

namespace player {
class PlayerHandler;
}
namespace vehicles {
class IEnterableVehicle;
}

namespace shop {

class RentBase : public engine::Tracked {
 public:
  virtual ~RentBase() = default;
  const std::string& Name() const { return _name; }  // for placements and reports
  const core::IconSource& Icon() const { return _icon; }
  core::WordIDs Title() const { return _title; }
  state::ItemObject* Item() const { return _item; }
  bool Premium() const { return _premium; }  // lasts as long as the scene
  void SetPremium(bool premium) { _premium = premium; }

  // Seconds of game time.
  void Start(float started, float duration);
  void Prolongation(float started);
  float GetRemainingTime(float now) const { return _duration - (now - _started); }
  float GetRemainingPercent(float now) const;  // 1 to 0
  bool IsFinishedByTime(float now) const { return GetRemainingTime(now) <= 0; }
  void TryFinish(float now);
  void ForceFinish();
  bool IsFinished() const { return _isFinished; }

 protected:
  RentBase(state::ItemObject& item, std::string name);
  virtual void Start() = 0;
  virtual void Finish() = 0;
  virtual void Prolongation() {}

 private:
  state::ItemObject* _item;
  float _started = 0, _duration = 0;
  bool _isFinished = false, _premium = false;
  core::WordIDs _title;
  std::string _name;
  core::IconSource _icon;
};

class RentVehicle : public RentBase {
 public:
  RentVehicle(player::PlayerHandler& playerHandler, state::PlayerMachine& playerMachine,
              state::InventoryMachine& inventory, vehicles::IEnterableVehicle& vehicle,
              state::ItemObject& item, std::string name);
  vehicles::IEnterableVehicle* Vehicle() const { return _vehicle.Get(); }
  void DisableEnter() { _disableEnter = true; }

 protected:
  void Start() override;
  void Finish() override;  // what has become his own stays with him
  void Prolongation() override;

 private:
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<state::PlayerMachine> _playerMachine;
  state::InventoryMachine& _inventory;
  engine::Ref<vehicles::IEnterableVehicle> _vehicle;
  bool _disableEnter = false;
};

enum class RentFinishActionType { None, ShowOffer };
struct RentFinishActionData {
  RentFinishActionType Action = RentFinishActionType::None;
  ProductItemData* Offer = nullptr;
};
struct RentedInventory {
  state::ItemObject* Item = nullptr;
  int Amount = 0;
};

// A weapon and its rounds.
class RentInventoryItems : public RentBase {
 public:
  RentInventoryItems(state::InventoryMachine& inventory, std::vector<RentedInventory> items,
                     const RentFinishActionData& finishAction, bool manualCancellation);
  const RentFinishActionData FinishAction;
  const bool ManualCancellation;  // only its owner ends it, by ForceFinish

 protected:
  void Start() override;
  void Finish() override;
  void Prolongation() override;

 private:
  state::InventoryMachine& _inventory;
  std::vector<RentedInventory> _items;
  int _timesGiven = 0;
};

}  // namespace shop
