/*
 * Runs several stunts as one. A member's start starts the combo, and the combo's own start, cancel
 * and reset are passed back to the members. Strategies must be added before AddListeners, which
 * subscribes only to those it finds.
 */
#include "game/vehicles/physics/dynamics/stunts/stunt_combo.h"

namespace vehicles {

void StateController::Change(bool fits, StuntState state, engine::Event<>& event) {
  if (!fits) return;
  _state = state;
  event();
}

void StuntCombo::AddListeners() {
  _listening.Add(_state.OnStarted, this, &StuntCombo::OnComboStarted);
  _listening.Add(_state.OnCanceled, this, &StuntCombo::OnComboCanceled);
  _listening.Add(_state.OnReset, this, &StuntCombo::OnComboReset);
  for (IStuntStrategy* stunt : _strategies) {
    _listening.Add(stunt->GetStateController().OnStarted, this, &StuntCombo::OnStuntStarted);
    _listening.Add(stunt->GetStateController().OnComplete, this, &StuntCombo::OnStuntComplete);
  }
}

void StuntCombo::RemoveListeners() { _listening.Clear(); }

void StuntCombo::Update(float deltaTime) {
  for (IStuntStrategy* stunt : _strategies) stunt->Update(deltaTime);
}

StuntData StuntCombo::GetData() const {
  StuntData sum;
  for (IStuntStrategy* stunt : _strategies) {
    StuntState state = stunt->GetStateController().State();
    // A member that is already complete still counts while others go on.
    if (state != StuntState::Started && state != StuntState::Complete) continue;
    StuntData data = stunt->GetData();
    sum.Title += (sum.Count > 0 ? kSeparator : "") + data.Title;
    sum.Score += data.Score;
    sum.Count += data.Count;
  }
  return sum;
}

void StuntCombo::OnStuntComplete() {
  for (IStuntStrategy* stunt : _strategies) {
    if (stunt->GetStateController().IsStarted()) return;
  }
  _state.Complete();
  // Complete raises no reset event, so the members are reset by hand. This clears their data:
  // whoever wants the combo's total must read it during its OnComplete.
  OnComboReset();
}

void StuntCombo::OnComboStarted() {
  // Clears what finished or canceled members still hold, but spares the one whose start began this
  // combo.
  for (IStuntStrategy* stunt : _strategies) {
    if (!stunt->GetStateController().IsStarted()) stunt->GetStateController().Reset();
  }
}

void StuntCombo::OnComboCanceled() {
  for (IStuntStrategy* stunt : _strategies) stunt->GetStateController().Cancel();
}

void StuntCombo::OnComboReset() {
  for (IStuntStrategy* stunt : _strategies) stunt->GetStateController().Reset();
}

}  // namespace vehicles
