/*
 * Runs a dumpster's recycling cycle on top of its view. A press of the button closes the lid,
 * shakes the body and opens the lid again, each stage started by the callback of the one before,
 * with events along the way. _isRecycling spans the cycle, keeps the button red and holds back
 * Disable(). The view's events have no effect here until AddListeners() is called.
 */
#include "game/minigames/jobs/dumpsters/dumpster.h"

#include "engine/physics/collider.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"

namespace minigames {

using engine::Node;
using engine::Ref;
using engine::Vec3;

Dumpster::Dumpster(int id, DumpsterView& view, const DumpstersConfig& config)
    : Id(id), _view(view), _config(config) {
  view.DisableButton();
}

void Dumpster::AddListeners() {
  _listening.Add(_view->OnGarbageAdded, [this](Node&) { OnGarbageAdded(); });
  _listening.Add(_view->OnGarbageDroppedOut, [this](Node&) { OnGarbageDroppedOut(); });
  _listening.Add(_view->OnButtonClicked, this, &Dumpster::Recycle);
}

void Dumpster::Enable() {
  _disablesAfterRecycling = false;
  if (std::exchange(_isActive, true)) return;
  Transform().SetActive(true);
  RefreshButton();
  OnEnabled(*this, Position());
}

void Dumpster::Disable() {
  // While it recycles, this just notes the wish: OnOpened() calls Disable() again, unless Enable()
  // has cleared the flag by then.
  _disablesAfterRecycling = _isRecycling;
  if (_isRecycling || !std::exchange(_isActive, false)) return;
  Transform().SetActive(false);
  SpawnedGarbageCount = 0;
  OnDisabled(Id);
}

engine::BoxCollider& Dumpster::TriggerCollider() const { return *_view->TriggerCollider; }

bool Dumpster::Contains(Vec3 point) const {
  // Measured from the middle of the base: with a size of 2.6 x 2.6 x 1.6, local x = 1.3 is inside
  // and y = 2.7 is not.
  Vec3 local = Transform().ToLocal(point), size = _view->Paddings;
  return std::fabs(local.x) <= size.x / 2 && std::fabs(local.z) <= size.z / 2 && local.y >= 0 &&
         local.y <= size.y;
}

// --- what lies inside ---

void Dumpster::OnGarbageAdded() {
  RefreshButton();
  OnGarbagePut();
}

void Dumpster::OnGarbageDroppedOut() {
  if (_isRecycling) return;
  RefreshButton();
  OnGarbageDropped();
}

// What is thrown in while it works waits for the next press.
void Dumpster::RefreshButton() {
  if (CountGarbageCollected() > 0 && !_isRecycling) return _view->EnableButton();
  _view->DisableButton();
}

// --- recycling ---

void Dumpster::Recycle() {
  // Set first, so that the drop-outs which DropVanished() reports below are ignored.
  _isRecycling = true;
  OnButtonClickedEvent();
  RefreshButton();
  OnGarbageCollected(*this);
  _view->triggerObserver->DropVanished();  // before the pool hands them out again
  _view->Close([self = Ref(this)] {
    if (self) self->OnClosed();
  });
}

void Dumpster::OnClosed() {
  OnCloseCompletedEvent(*this);
  _view->Shake(_config.DumpsterShakeDuration, _config.DumpsterShakeMagnitude, [self = Ref(this)] {
    if (!self) return;
    self->_view->Open([self] {
      if (self) self->OnOpened();
    });
  });
}

void Dumpster::OnOpened() {
  OnGarbageRecycled(*_view->BonusSpawnPoint);
  // Cleared before Disable(), which would otherwise just postpone itself again.
  _isRecycling = false;
  RefreshButton();
  if (_disablesAfterRecycling) Disable();
}

}  // namespace minigames
