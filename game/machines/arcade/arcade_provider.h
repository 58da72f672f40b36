#pragma once
// The arcade's till and memory: tokens in, money and prizes out, records and spins. What takes here and gives there is
// written at once.

#include <string>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/machines/arcade/arcade_types.h"

namespace core {
enum class CurrencyType : int;
}

namespace machines {

struct ArcadeMachineStorage;
class MiniGameConfig;
class WheelConfig;
struct SectorContent;

struct ArcadeTransactionData {
  int Amount = 0;  // negative: paid
  std::string Title;
  core::CurrencyType Currency{};
};

class ArcadeProvider : public engine::Tracked {
 public:
  static constexpr int FreeSpinCooldown = 86399;  // seconds

  ArcadeProvider(ArcadeMachineServiceData* data, state::SaveMachine& save) : _data(*data), _save(save) {}
  void Initialize(state::InventoryMachine& inventory, state::EventMachine& events);

  engine::Event<state::ItemObject*> OnItemWon;  // when the wheel has shown it
  engine::Event<> OnShowEvent, OnCloseEvent, OnShowAdEvent;
  engine::Event<const ArcadeTransactionData&> OnTransactionEvent;

  const ArcadeMachineServiceData& GetData() const { return _data; }
  state::InventoryMachine& GetInventoryMachine() const { return *_inventory; }

  // Takes the price. False, and he is told, when he has too few tokens.
  bool BuyGame(const MiniGameConfig& game);
  // Pays for the score and keeps a record; returns the money.
  int FinishGame(const MiniGameConfig& game, int score);
  int GetRecordByType(ArcadeTypes type) const;

  // --- the wheel ---
  int GetSpinsAmount() const;
  int GetLifetimeSpinAmount() const;
  bool BuySpins(int price, int spins);
  int GetRemainingTimeToFreeSpin() const;  // seconds
  void ResetDailySpin();                   // gives the free one
  void CheckFreeSpinTime();                // a clock that was wrong once must not keep it from him for years
  bool HasPrizesLeft(const WheelConfig& wheel) const;
  int GetForcedSpinIndex() const;  // how many spins have asked for a fixed end
  // Spends a spin and gives what its sector holds. The prize comes back, if it was one; nobody is told yet.
  state::ItemObject* PlaySpin(const WheelConfig& wheel, const SectorContent& sector);
  void TellPrize(const WheelConfig& wheel, const SectorContent& sector, state::ItemObject* prize);

 private:
  ArcadeMachineStorage& Record() const;
  bool Pay(int tokens);
  int NextPrize(const WheelConfig& wheel) const;

  const ArcadeMachineServiceData& _data;
  state::SaveMachine& _save;
  state::InventoryMachine* _inventory = nullptr;
  state::EventMachine* _events = nullptr;
};

}  // namespace machines
