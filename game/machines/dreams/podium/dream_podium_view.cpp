/*
 * Turns the podium's state into what stands there: question mark or model, the sign with its
 * progress bar, and the action on offer. The setters store their part and most then call Refresh,
 * which works out everything again from the stored fields. The sign's place and height are also
 * what the inspection camera and its title go by. OnUpdate makes the question mark hop and passes
 * the frame on to listeners.
 */
#include "game/machines/dreams/podium/dream_podium_view.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/assets/play_sound.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/state/inventory/items.h"

namespace machines {

using Act = DreamMachineAction;
using core::Ln;
using core::Strings;
using core::WordIDs;

constexpr float kCountingSeconds = 1;
// Without it the sign would be raised as if the model were a full box up to its furthest corner.
constexpr float kFarEdge =
    0.5f;  // of the way to the corner of a model's bounds, where there is mostly nothing
// Of the sign's lines, in metres.
constexpr float kTitleHeight = 0.35f, kNameHeight = 0.4f, kProgressHeight = 0.5f;

// --- the bar ---------------------------------------------------------------------------------------------------------

void DreamMachineProgressDisplay::SetState(const DreamMachinePodiumState& state) {
  const int target = state.Progress.Accumulated;
  const bool isSame = state.Entry == _entry && state.FixedPrice == _price;
  // Refresh calls this for unrelated changes too; returning here keeps a count under way from
  // starting over.
  if (isSame && target == _target) return;
  _counting.Stop();
  _entry = state.Entry;
  _price = state.FixedPrice;
  _target = target;
  // Another vehicle or price jumps straight to its amount. Only a new amount for the same goal is
  // counted up, from whatever the bar shows at that moment.
  if (!isSame) return SetAmount(float(target));
  _counting = engine::TheTweens().Float(bar.Get(), _amount, float(target),
                                        [this](float amount) { SetAmount(amount); },
                                        {.duration = kCountingSeconds, .ease = engine::ease::Linear});
}

void DreamMachineProgressDisplay::SetAmount(float amount) {
  _amount = amount;
  // A price of zero gives an empty bar instead of a division by zero; 2500 of 10000 gives 0.25.
  bar->SetNormalized(_price > 0 ? amount / float(_price) : 0, false);
  text->SetText(Strings::FormatMoney(int(std::nearbyint(amount))) + " / " + Strings::FormatMoney(_price));
}

void DreamMachineProgressDisplay::Reset() {
  _counting.Stop();
  // With no entry kept, the next SetState counts as a new goal and jumps instead of counting.
  _entry = nullptr;
}

// --- what it shows ---------------------------------------------------------------------------------------------------

void DreamMachinePodiumView::OnCreated() {
  // Both are moved later, by the hop and by PlaceHeader, so their resting places must be read
  // before that.
  _markRest = questionMark->LocalPosition();
  _headerRest = header->LocalPosition();
}

void DreamMachinePodiumView::SetState(const DreamMachinePodiumState& state) {
  _state = state;
  Refresh();
  // Comes after Refresh, so the podium does not appear with its former contents.
  GetNode().SetActive(state.Visible);
}
// Does not refresh by itself: the sign moves to these bounds with the next Refresh, so they should
// be set before SetModelState reports the model ready.
void DreamMachinePodiumView::SetModelBounds(const engine::Bounds& bounds, std::vector<engine::Bounds> parts) {
  _bounds = bounds;
  _parts = std::move(parts);
}
void DreamMachinePodiumView::SetModelState(bool ready, bool failed) {
  _ready = ready;
  _failed = failed;
  // The whole bounds may stay, since Refresh uses them only while the model is ready.
  if (!ready) _parts.clear();
  Refresh();
}
void DreamMachinePodiumView::SetPreview(bool previewing, const std::string& name,
                                        const engine::Bounds& bounds) {
  _previewing = previewing;
  _previewName = name;
  _previewBounds = bounds;
  Refresh();
}
void DreamMachinePodiumView::SetInspection(bool inspecting) {
  _inspecting = inspecting;
  Refresh();
}
void DreamMachinePodiumView::Release() {
  _onAction = nullptr;
  _action = Act::None;
  GetNode().SetActive(false);
}

void DreamMachinePodiumView::Refresh() {
  // The covered car shows only while there is nothing chosen, nothing previewed and a choice on
  // offer.
  const bool isMystery = !_state.HasTarget && !_previewing && _state.Action == Act::Select;
  questionMark->SetActive(isMystery);
  cover->SetActive(isMystery);
  const std::string name = NameLine();
  modelName->SetText(name);
  modelName->GetNode().SetActive(!name.empty());
  const bool showsProgress = _state.HasTarget && !_previewing && _state.Entry && _state.FixedPrice > 0;
  progressRoot->SetActive(showsProgress);
  showsProgress ? progress.SetState(_state) : progress.Reset();
  // A preview goes before the podium's own model; with neither, the empty bounds send the sign
  // back to its resting place.
  PlaceHeader(_previewing ? _previewBounds : _ready ? _bounds : engine::Bounds());
  const Act action = FindAction();
  const std::string label = LabelOf(action);
  // The label counts as well as the action: a purchase carries its price, so a new price alone
  // raises the revision.
  if (action != _action || label != _label) ++_revision;  // a new menu for whoever stands before it
  _action = action;
  _label = label;
}

// The order decides: a previewed name hides any trouble with the podium's own vehicle, and a
// target without an entry is named unavailable before a failed load is mentioned.
std::string DreamMachinePodiumView::NameLine() const {
  if (_previewing) return _previewName;
  if (_state.HasTarget && !_state.Entry) return Ln::Get(WordIDs::dream_machine_unavailable);
  if (_failed) return Ln::Get(WordIDs::title_load_error);
  return _state.Entry ? _state.Entry->vehicle->GetNameTranslation() : "";
}

DreamMachineAction DreamMachinePodiumView::FindAction() const {
  if (!_state.Visible || _previewing || _inspecting) return Act::None;
  // Choosing and retrying need no model, so they are offered before one is ready. The other
  // actions wait for it, and a failed load turns them into a retry.
  if (_state.Action == Act::Select || _state.Action == Act::Retry) return _state.Action;
  if (_failed && _state.Entry) return Act::Retry;
  return _ready ? _state.Action : Act::None;
}

std::string DreamMachinePodiumView::LabelOf(Act action) const {
  switch (action) {
    case Act::Select:
      return Ln::Get(WordIDs::dream_machine_select);
    case Act::TradeIn:
      return Ln::Get(WordIDs::dream_machine_trade_in);
    case Act::Retry:
      return Ln::Get(WordIDs::retry);
    case Act::Purchase:
      return Ln::Get(WordIDs::buy) + " · " + Strings::FormatMoney(_state.Progress.PurchasePrice);
    case Act::None:
      break;
  }
  return "";
}

// --- the sign --------------------------------------------------------------------------------------------------------

float DreamMachinePodiumView::HeaderWorldHeight() const {
  // Counts only the lines that are switched on: 0.35 metres for the title alone, 1.25 with name
  // and progress, plus the clearance.
  return ModelClearance + kTitleHeight + (modelName->GetNode().IsActiveSelf() ? kNameHeight : 0) +
         (progressRoot->IsActiveSelf() ? kProgressHeight : 0);
}

void DreamMachinePodiumView::PlaceHeader(const engine::Bounds& bounds) {
  // Starting from rest keeps the raise below from adding up over repeated calls.
  header->SetLocalPosition(_headerRest);
  if (bounds.IsEmpty()) return;
  engine::Vec3 place = header->Position();
  place.y = bounds.max.y + ModelClearance;
  if (_previewing || _inspecting) {
    // He looks down on it then: the sign stands above the far edge, not before it.
    const engine::Vec2 orbit = InspectionOrbit();
    const engine::Vec3 ahead = engine::Quat::Yaw(orbit.x).Forward(), half = bounds.Extents();
    // Half the model's depth along the view, times the slope of the view, times the share for the
    // far edge: 2 metres at 35 degrees give 2 * 0.70 * 0.5, so 0.7 metres.
    place.y += (std::fabs(ahead.x) * half.x + std::fabs(ahead.z) * half.z) *
               std::tan(orbit.y * engine::kDegToRad) * kFarEdge;
  }
  header->SetPosition(place);
}

engine::Vec3 DreamMachinePodiumView::InspectionTitlePosition() const {
  // The sign's top edge: the clearance is taken off because the header's own position already
  // includes it.
  return header->Position() + engine::Vec3::Up() * (HeaderWorldHeight() - ModelClearance);
}
engine::Vec2 DreamMachinePodiumView::InspectionOrbit() const {
  // Adds the podium's heading, so a yaw of -30 on a podium turned by 90 degrees becomes 60 in the
  // world.
  return {inspectionOrbit.x + GetNode().Rotation().Euler().y, inspectionOrbit.y};
}

// --- the action ------------------------------------------------------------------------------------------------------

core::MenuType DreamMachinePodiumView::GetMenuType() const {
  return _action == Act::None ? core::MenuType::None : core::MenuType::SimpleInteraction;
}

void DreamMachinePodiumView::Interact() {
  if (_action == Act::None || !_onAction) return;
  // Played before the action, which may change or release this podium.
  if (clickFeedback) clickFeedback->PlayFeedbacks();
  _onAction(*this);
}

void DreamMachinePodiumView::OnUpdate() {
  if (questionMark->IsActiveSelf()) {
    _hopTime += engine::TheClock().DeltaTime();
    const float phase = std::fmod(_hopTime, HopInterval);
    // True only in the frame that has just passed a multiple of HopInterval, so the sound comes
    // once a hop.
    if (phase < engine::TheClock().DeltaTime())
      core::PlaySoundAt("sounds/dream hop", questionMark->Position());
    // Half a sine wave: up to HopHeight halfway through HopDuration, back to zero at its end, then
    // rest until the next interval.
    const float height = phase < HopDuration ? std::sin(phase / HopDuration * engine::kPi) * HopHeight : 0;
    questionMark->SetLocalPosition(_markRest + engine::Vec3::Up() * height);
  }
  OnFrameEvent();
}

void DreamMachinePodiumView::OnDisabled() {
  // When the podium is shown again, its bar starts at the right amount and does not count up from
  // an old one.
  progress.Reset();
  _hopTime = 0;
  if (questionMark) questionMark->SetLocalPosition(_markRest);
}

}  // namespace machines
