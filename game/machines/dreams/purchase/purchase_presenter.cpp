/*
 * Completes a dream at once when he buys, and one frame later when an event shows that he already
 * has the vehicle. The automatic check needs both Starting and AddListeners, in either order, as
 * each ends by checking. Both ways meet in Complete, which holds the podium while it works.
 * OnReleasedEvent follows directly if no result screen has opened, and otherwise when that screen
 * closes.
 */
#include "game/machines/dreams/purchase/purchase_presenter.h"

#include <utility>

#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/machines/dreams/busy.h"
#include "game/machines/dreams/purchase/result_screen.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace machines {

using Result = DreamMachineOperationResult;

void DreamMachinePurchasePresenter::Starting() {
  _started = true;
  CheckOwnership();
}

void DreamMachinePurchasePresenter::AddListeners() {
  if (std::exchange(_isListening, true)) return;
  auto onReceived = [this](state::InventorySlot& slot) {
    // A temporary vehicle does not fulfil the dream, and other items cannot.
    if (dynamic_cast<state::VehicleObject*>(slot.Item) && !slot.IsTemporary()) CheckOwnership();
  };
  _listening.Add(_result.OnClosedEvent, [this] { OnReleasedEvent(); });
  _listening.Add(_inventory.State.OnCreatedEvent, onReceived);
  _listening.Add(_inventory.State.OnLoadedEvent, onReceived);
  _listening.Add(_provider.OnChangedEvent, this, &DreamMachinePurchasePresenter::CheckOwnership);
  CheckOwnership();
}

void DreamMachinePurchasePresenter::RemoveListeners() {
  if (!std::exchange(_isListening, false)) return;
  // Closed while its closing is still listened to, so OnReleasedEvent still goes out.
  _result.Close();
  _listening.Clear();
}

bool DreamMachinePurchasePresenter::HoldsPodium() const { return _presenting || _result.IsOpened(); }

bool DreamMachinePurchasePresenter::OwnsDream() const {
  const int id = _provider.GetState().ActiveCycle.VehicleItemId;
  // A negative id stands for no vehicle and is not looked up.
  const state::ItemObject* vehicle = id < 0 ? nullptr : _inventory.Settings().GetById(id);
  return vehicle && _inventory.HasPersistentItem(vehicle);
}
bool DreamMachinePurchasePresenter::HasExternalAcquisition() const {
  return _provider.Status() == DreamMachineStatus::Active && OwnsDream();
}

void DreamMachinePurchasePresenter::CheckOwnership() {
  // Several events in one frame lead to a single recovery, because _scheduled stays set until the
  // next frame.
  if (!_started || !_isListening || _scheduled || !HasExternalAcquisition()) return;
  _scheduled = true;
  RecoverNextFrame(this).Forget();
}

engine::Task<> DreamMachinePurchasePresenter::RecoverNextFrame(
    engine::Ref<DreamMachinePurchasePresenter> self) {
  co_await engine::NextFrame();
  if (!self) co_return;
  // Cleared before recovering, so an event raised meanwhile can schedule another check. The
  // conditions are asked again, since the dream or the listening may have ended during the wait.
  self->_scheduled = false;
  if (self->_isListening && self->HasExternalAcquisition()) self->Recover(false);
}

void DreamMachinePurchasePresenter::Recover(bool isInteractive) {
  if (OwnsDream()) Complete(false, isInteractive);
}

void DreamMachinePurchasePresenter::Complete(bool buy, bool notify) {
  if (HoldsPodium()) return;
  // Asked before the purchase, so the answer is not affected by what the completion changes.
  const bool isInspecting = _isInspecting();
  {
    const Busy presenting(_presenting);
    state::ItemObject* received = nullptr;
    const Result result = _purchase.Complete(buy, received);
    // An automatic recovery that could not be saved stays silent unless he is inspecting the
    // dream.
    if (result == Result::SaveFailed && (notify || isInspecting))
      _events.FireQuickMessage(core::Ln::Get(core::WordIDs::retry));
    // What he has got elsewhere completes the dream without a word.
    if (received && (isInspecting ||
                     _provider.GetState().History.back().Completion == DreamMachineOperationKind::Purchase))
      _result.Show(*received);
  }
  // The block above has ended the hold by now, so a listener that asks HoldsPodium is not told of
  // a completion that is already over.
  if (!_result.IsOpened()) OnReleasedEvent();
}

}  // namespace machines
