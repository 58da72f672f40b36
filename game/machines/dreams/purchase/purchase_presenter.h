/*
 * Surrounds the purchase with what a completion needs: the events that reveal a vehicle got
 * elsewhere, the message after a failed save and the result screen. It keeps references to its
 * collaborators, which must outlive it.
 */
#pragma once
// Completes the dream when he buys it, and when he has got the vehicle elsewhere.

#include <functional>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/screens/subscriptions.h"
#include "game/machines/dreams/purchase/dream_machine_purchase.h"

namespace machines {

class DreamMachineResultScreen;

class DreamMachinePurchasePresenter : public engine::Tracked {
 public:
  DreamMachinePurchasePresenter(DreamMachinePurchase purchase, DreamMachineProvider& provider,
                                state::InventoryMachine& inventory, DreamMachineResultScreen& result,
                                state::EventMachine& events, std::function<bool()> isInspecting)
      : _purchase(purchase),
        _provider(provider),
        _inventory(inventory),
        _result(result),
        _events(events),
        _isInspecting(std::move(isInspecting)) {}
  void Starting();
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnReleasedEvent;  // the podium may be used again
  // True while a completion runs or its result is open; Buy and Recover do nothing during that
  // time.
  bool HoldsPodium() const;
  bool HasExternalAcquisition() const;
  void Buy() { Complete(true, true); }
  // Does nothing unless he owns the dream's vehicle. With isInteractive he is told of a failed
  // save even when he is not inspecting.
  void Recover(bool isInteractive);

 private:
  void Complete(bool buy, bool notify);
  void CheckOwnership();
  // Static and with a Ref, because the presenter may be gone by the next frame.
  static engine::Task<> RecoverNextFrame(engine::Ref<DreamMachinePurchasePresenter> self);
  bool OwnsDream() const;

  DreamMachinePurchase _purchase;
  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
  DreamMachineResultScreen& _result;
  state::EventMachine& _events;
  std::function<bool()> _isInspecting;
  core::Subscriptions _listening;
  bool _started = false, _isListening = false, _scheduled = false, _presenting = false;
};

}  // namespace machines
