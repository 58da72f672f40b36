/*
 * Declares the controller that joins stored incubations, egg views and slot views. It is driven
 * from outside: Starting rebuilds the clocks and begins listening to storage, carrier and
 * application, UpdateFrame then runs the clocks, and Dispose ends the listening. Between these
 * calls it reacts to events of the slots, the provider and the clocks.
 */
#pragma once
// Eggs that lie in the incubators of the base. Their clocks go on while the game is closed.

#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "game/adventures/pet_eggs/pet_egg_stages.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Node;
}
namespace services {
class AdvertsProvider;
}

namespace adventures {

class PetEggCarrier;
class PetEggSlotView;
class PetEggView;
class PetEggsProvider;
class VerityTimerController;
struct IncubatingPetEgg;

class PetEggIncubator : public engine::Tracked {
 public:
  using EggFinder = std::function<PetEggView*(const PetEggSettings&)>;  // null when it has none in the scene

  PetEggIncubator(PetEggsProvider& provider, PetEggCarrier& carrier, services::AdvertsProvider& adverts,
                  EggFinder getEggView, PetEggReporter report, std::vector<PetEggSlotView*> slots);
  ~PetEggIncubator();
  void Starting();
  void UpdateFrame();
  // Needed after a change to what decides a slot's action: its lock, its egg, or what the carrier
  // holds.
  void RefreshSlots();
  void Dispose() { _listening.Clear(); }

  engine::Event<const PetEggSettings&, engine::Node&> OnHatchedEvent;  // and where it lay

 private:
  struct Incubation {
    const PetEggSettings* egg;
    // A Ref, so that it can be checked once the slot's node is gone.
    engine::Ref<PetEggSlotView> slot;
    std::unique_ptr<VerityTimerController> timer;
    // True from the press on Open until the entry is dropped; it lives in memory only.
    bool isHatching = false;
    bool IsReady() const;
  };
  void Restore(const IncubatingPetEgg& stored);
  void StartIncubation(PetEggSlotView& slot, const PetEggSettings& egg, PetEggView& view);
  void ShowRemaining(const Incubation& incubation) const;
  Incubation* Find(const PetEggSlotView& slot) const;
  void OnSlotInteract(PetEggSlotView& slot);
  void Place(PetEggSlotView& slot);
  void Open(PetEggSlotView& slot);
  void SyncWithStorage();
  void ReportReady(const Incubation& incubation);
  void SaveCheckpoints();
  void FlushCheckpoints();

  PetEggsProvider& _provider;
  PetEggCarrier& _carrier;
  services::AdvertsProvider& _adverts;
  const EggFinder _getEggView;
  const PetEggReporter _report;
  std::vector<engine::Ref<PetEggSlotView>> _slots;
  // Held by pointer, because the clocks' handlers keep the address of their Incubation.
  std::vector<std::unique_ptr<Incubation>> _incubations, _past;  // past: until the next frame
  core::Subscriptions _listening;
};

}  // namespace adventures
