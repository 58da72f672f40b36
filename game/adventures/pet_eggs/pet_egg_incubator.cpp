/*
 * Ties together three things for an egg in an incubator: the provider's stored record, the egg's
 * view in the scene and a running clock. The constructor numbers the slots, so that Starting can
 * match records to them and rebuild the clocks. UpdateFrame then drives the clocks, whose tick and
 * expiry events update the slots. RefreshSlots gives the slots their actions, and a press comes
 * back through OnSlotInteract to be carried out. When the stored eggs change, SyncWithStorage
 * drops the incubations that no longer hold.
 */
#include "game/adventures/pet_eggs/pet_egg_incubator.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/engine.h"
#include "game/adventures/pet_eggs/pet_egg_carrier.h"
#include "game/adventures/pet_eggs/pet_egg_slot_view.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/adventures/pet_eggs/pet_eggs_provider.h"
#include "game/adventures/pet_eggs/pet_eggs_storage.h"
#include "game/adventures/verity/verity_timer_controller.h"
#include "game/core/assets/play_sound.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/text/strings.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"

namespace adventures {

bool PetEggIncubator::Incubation::IsReady() const { return timer->GetRemainingTime().ticks <= 0; }

PetEggIncubator::PetEggIncubator(PetEggsProvider& provider, PetEggCarrier& carrier,
                                 services::AdvertsProvider& adverts, EggFinder getEggView,
                                 PetEggReporter report, std::vector<PetEggSlotView*> slots)
    : _provider(provider),
      _carrier(carrier),
      _adverts(adverts),
      _getEggView(std::move(getEggView)),
      _report(std::move(report)) {
  // The number of slots added so far becomes the index, so the order of `slots` decides which
  // stored record belongs to which incubator. Another order would move saved eggs.
  for (PetEggSlotView* slot : slots) {
    slot->Setup(int(_slots.size()));
    _listening.Add(slot->OnInteractEvent, this, &PetEggIncubator::OnSlotInteract);
    _slots.emplace_back(slot);
  }
}

// Defined here because the header only forward-declares VerityTimerController, and unique_ptr
// needs the full type to delete it.
PetEggIncubator::~PetEggIncubator() = default;

void PetEggIncubator::Starting() {
  // Walks a copy, so a change to the provider's list while an egg is being restored can't upset
  // the loop.
  for (const IncubatingPetEgg& stored : std::vector(_provider.GetIncubations())) Restore(stored);
  _listening.Add(_carrier.OnHeldChangedEvent, this, &PetEggIncubator::RefreshSlots);
  _listening.Add(_provider.OnEggsChangedEvent, this, &PetEggIncubator::SyncWithStorage);
  _listening.Add(_provider.OnBeforeSaveEvent(), this, &PetEggIncubator::SaveCheckpoints);
  // Both losing and gaining the focus save, since a system may end an app in the background
  // without a quit event.
  _listening.Add(engine::TheApplication().OnFocus, [this](bool) { FlushCheckpoints(); });
  _listening.Add(engine::TheApplication().OnQuit, this, &PetEggIncubator::FlushCheckpoints);
  SyncWithStorage();
  RefreshSlots();
}

// A record is logged and left in storage when its pet is unknown, its egg has no view or its slot
// is out of range. With three slots, only 0 to 2 pass.
void PetEggIncubator::Restore(const IncubatingPetEgg& stored) {
  const PetEggSettings* egg = _provider.Config().GetEgg(stored.petId);
  PetEggView* view = egg ? _getEggView(*egg) : nullptr;
  if (view && stored.slot >= 0 && stored.slot < int(_slots.size()))
    return StartIncubation(*_slots[size_t(stored.slot)], *egg, *view);
  core::CrashLogger::Log("Incubating egg of pet " + std::to_string(stored.petId) + " in slot " +
                         std::to_string(stored.slot) + " has no egg or slot in the scene.");
}

// Serves new and restored eggs alike. The clock takes its state from the slot's record, so the
// record must exist before the call; without one the clock isn't started.
void PetEggIncubator::StartIncubation(PetEggSlotView& slot, const PetEggSettings& egg, PetEggView& view) {
  static const PetEggPose slotPose;
  view.PutOn(slot.EggAnchor(), slotPose);
  auto incubation = std::make_unique<Incubation>();
  incubation->egg = &egg, incubation->slot = slot;
  incubation->timer = std::make_unique<VerityTimerController>(egg.hatchHours);
  // The handlers keep this raw pointer. It stays valid because the Incubation keeps its heap
  // address when its unique_ptr moves into `_incubations` or `_past`.
  Incubation* self = incubation.get();
  self->timer->OnTimerTickedEvent.Add(this, [this, self](core::TimeSpan) {
    ShowRemaining(*self);
    core::PlaySoundAt("sounds/incubator tick", self->slot->GetNode().Position());
  });
  self->timer->OnTimerExpiredEvent.Add(this, [this, self] {
    ReportReady(*self);
    RefreshSlots();
  });
  if (const IncubatingPetEgg* stored = _provider.GetIncubation(slot.Index))
    self->timer->Starting(0, stored->checkpointTicks, stored->elapsedSeconds);
  _incubations.push_back(std::move(incubation));
  ShowRemaining(*self);
  // An egg that ripened while the game was closed is reported here, without waiting for the expiry
  // event.
  if (self->IsReady()) ReportReady(*self);
}

// The slot view takes an egg with an empty text as ready, so the text has to be cleared at zero.
void PetEggIncubator::ShowRemaining(const Incubation& incubation) const {
  incubation.slot->SetTimer(
      incubation.IsReady() ? "" : core::Strings::GetRemainingTimeHms(incubation.timer->GetRemainingTime()));
}

void PetEggIncubator::UpdateFrame() {
  _past.clear();
  // Walks by index and reads the size anew each time, since a clock's event can lead to
  // SyncWithStorage, which erases from this vector.
  for (size_t i = 0; i < _incubations.size(); ++i) _incubations[i]->timer->UpdateFrame();
}

PetEggIncubator::Incubation* PetEggIncubator::Find(const PetEggSlotView& slot) const {
  for (const auto& incubation : _incubations) {
    if (incubation->slot == &slot) return incubation.get();
  }
  return nullptr;
}

void PetEggIncubator::RefreshSlots() {
  using Action = PetEggSlotAction;
  for (auto& slot : _slots) {
    if (!slot) continue;
    const Incubation* lying = Find(*slot);
    // The first match wins: a locked slot offers Unlock whatever else holds, an egg inside rules
    // out Place, and a hatching egg offers nothing.
    Action action = !_provider.IsSlotUnlocked(slot->Index) ? Action::Unlock
                    : lying           ? (lying->IsReady() && !lying->isHatching ? Action::Open : Action::None)
                    : _carrier.Held() ? Action::Place
                                      : Action::None;
    slot->SetState(action, lying != nullptr);
  }
}

void PetEggIncubator::OnSlotInteract(PetEggSlotView& slot) {
  switch (slot.Action()) {
    case PetEggSlotAction::Unlock:
      // The reward may come after this object or the slot is gone, so the callback checks a Ref to
      // itself and keeps the index by value instead of the slot.
      return _adverts.ShowRewarded(services::AdvertsPlacements::PlacementPetEggSlot,
                                   [self = engine::Ref(this), index = slot.Index] {
                                     if (!self) return;
                                     self->_provider.UnlockSlot(index);
                                     self->RefreshSlots();
                                   });
    case PetEggSlotAction::Place:
      return Place(slot);
    case PetEggSlotAction::Open:
      return Open(slot);
    case PetEggSlotAction::None:
      return;
  }
}

void PetEggIncubator::Place(PetEggSlotView& slot) {
  PetEggView* view = _carrier.Release();
  if (!view) return;
  const PetEggSettings& egg = view->Egg();
  // The record goes first, because this class's own StartIncubation reads it to start the clock.
  _provider.StartIncubation(slot.Index, egg);
  StartIncubation(slot, egg, *view);
  RefreshSlots();
  core::PlaySoundAt("sounds/egg laid in", slot.GetNode().Position());
  _report(PetEggStage::Delivered, egg);
}

void PetEggIncubator::Open(PetEggSlotView& slot) {
  Incubation* lying = Find(slot);
  if (!lying) return;
  // Set before the refresh, which then takes the button away, so the egg can't be opened twice.
  // The flag isn't stored: if the game ends before Hatch runs, the record is still there to
  // restore.
  lying->isHatching = true;
  RefreshSlots();
  // The callback holds the egg's settings and not the Incubation, which may be dropped by then. If
  // the anchor is gone the hatching still counts, and only OnHatchedEvent is left out.
  slot.PlayHatch([self = engine::Ref(this), egg = lying->egg, anchor = engine::Ref(slot.EggAnchor())] {
    if (!self) return;
    self->_provider.Hatch(*egg);
    self->_report(PetEggStage::Hatched, *egg);
    if (anchor) self->OnHatchedEvent(*egg, *anchor);
  });
}

void PetEggIncubator::SyncWithStorage() {
  std::vector<int> hatched;
  // Goes backwards, so erasing entry i shifts only entries already visited.
  for (size_t i = _incubations.size(); i-- > 0;) {
    const Incubation& lying = *_incubations[i];
    bool isCollected = _provider.IsCollected(*lying.egg);
    // An egg stays while it is uncollected and its slot has a record. A collected one has its
    // record removed below; one whose record has vanished goes back to its nest.
    if (!isCollected && _provider.GetIncubation(lying.slot->Index)) continue;
    lying.slot->SetTimer("");
    if (isCollected) hatched.push_back(lying.slot->Index);
    PetEggView* view = isCollected ? nullptr : _getEggView(*lying.egg);
    _past.push_back(std::move(_incubations[i]));  // its own clock may have led here
    _incubations.erase(_incubations.begin() + ptrdiff_t(i));
    if (view) view->PlaceAtPoint();
  }
  // Left until the walk is over, so that a change event caused by it can't re-enter a half-walked
  // list.
  for (int slot : hatched) _provider.StopIncubation(slot);
  RefreshSlots();
}

void PetEggIncubator::ReportReady(const Incubation& incubation) {
  IncubatingPetEgg* stored = _provider.GetIncubation(incubation.slot->Index);
  // The flag lives in the record and is flushed before the report, so a second expiry or a restart
  // doesn't tell of the same egg again.
  if (!stored || std::exchange(stored->isReadyReported, true)) return;
  _provider.Flush();
  _report(PetEggStage::Ready, *incubation.egg);
}

// Copies the clocks' positions into the provider's records when it announces a save. Without this,
// a restored clock would start from an older checkpoint.
void PetEggIncubator::SaveCheckpoints() {
  for (const auto& incubation : _incubations) {
    IncubatingPetEgg* stored = incubation->slot ? _provider.GetIncubation(incubation->slot->Index) : nullptr;
    if (!stored) continue;
    auto [ticks, elapsed] = incubation->timer->GetCheckpoint();
    stored->checkpointTicks = ticks, stored->elapsedSeconds = elapsed;
  }
}

void PetEggIncubator::FlushCheckpoints() {
  // With no egg incubating there is no clock whose position could be lost.
  if (!_incubations.empty()) _provider.Flush();
}

}  // namespace adventures
