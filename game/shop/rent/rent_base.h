#pragma once
// What the player holds for a while, and gives back. Rents live in the scene's memory only.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/forward.h"
#include "game/npc/spawning/loan.h"

namespace npc {
class CarUnit;
}
namespace player {
class PlayerHandler;
}
namespace vehicles {
class IEnterableVehicle;
}

namespace shop {

class RentBase : public engine::Tracked, public std::enable_shared_from_this<RentBase> {
 public:
  virtual ~RentBase() = default;
  const std::string& Name() const { return _name; }  // for placements and reports
  const core::IconSource& Icon() const { return _icon; }
  core::WordIDs Title() const { return _title; }
  state::ItemObject* Item() const { return _item; }
  bool Premium() const { return _premium; }  // lasts as long as the scene
  void SetPremium(bool premium) { _premium = premium; }

  // Seconds of game time. `kept` comes on top this once, not with each prolongation.
  void Start(float started, float duration, float kept = 0);
  void Prolongation(float started);
  float GetRemainingTime(float now) const { return _length - (now - _started); }
  float GetRemainingPercent(float now) const;  // 1 to 0
  bool IsFinishedByTime(float now) const { return GetRemainingTime(now) <= 0; }
  void TryFinish(float now);
  void ForceFinish();
  bool IsFinished() const { return _isFinished; }

  bool IsBought() const;    // he has come to own it meanwhile
  virtual void Keep() = 0;  // then all that it came with stays with him
  virtual bool IsLost() const { return false; }

 protected:
  RentBase(state::InventoryMachine& inventory, state::ItemObject& item, std::string name);
  state::InventoryMachine& Inventory() const { return _inventory; }
  virtual void Start() = 0;
  virtual void Finish() = 0;
  virtual void Prolongation() {}

 private:
  state::InventoryMachine& _inventory;
  state::ItemObject* _item;
  const bool _wasHis;
  float _started = 0, _duration = 0;
  float _length = 0;  // of the time that runs now
  bool _isFinished = false, _premium = false;
  core::WordIDs _title;
  std::string _name;
  core::IconSource _icon;
};

// It stays where he leaves it for as long as it is his. Then it is locked, and gone when he looks away.
class RentVehicle : public RentBase {
 public:
  RentVehicle(player::PlayerHandler& playerHandler, state::PlayerMachine& playerMachine,
              state::InventoryMachine& inventory, npc::CarUnit& car, state::ItemObject& item,
              std::string name);
  vehicles::IEnterableVehicle* Vehicle() const;  // null once it has gone back
  void DisableEnter() { _disableEnter = true; }
  bool IsFlown() const;         // he is in the air with it
  std::optional<float> LandBy;  // game time; until then he is left in it after the end

  void Keep() override { _car.LetGo(); }
  bool IsLost() const override;  // a wreck, sunk or gone
  bool IsGoingBack() const { return IsFinished() && _car; }
  void GoBack() { _car.GiveBack(); }
  void GoBackUnseen();

 protected:
  void Start() override;
  void Finish() override;
  void Prolongation() override;

 private:
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<state::PlayerMachine> _playerMachine;
  npc::Loan<npc::CarUnit> _car;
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
  void Keep() override;

 protected:
  void Start() override;
  void Finish() override;
  void Prolongation() override;

 private:
  std::vector<RentedInventory> _items;
  int _timesGiven = 0;
};

}  // namespace shop
