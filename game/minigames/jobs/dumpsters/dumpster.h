#pragma once
// One dumpster: it counts what lies in it, and at its button it shuts, shakes and opens again.

#include "game/minigames/jobs/dumpsters/dumpster_view.h"

namespace minigames {

struct DumpstersConfig;

class Dumpster : public engine::Tracked {
 public:
  Dumpster(int id, DumpsterView& view, const DumpstersConfig& config);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  const int Id;
  int SpawnedGarbageCount = 0;   // since it was last shown
  int CountGarbageRecycled = 0;  // in this cycle

  engine::Event<Dumpster&, engine::Vec3> OnEnabled;
  engine::Event<int> OnDisabled;
  engine::Event<> OnGarbagePut, OnGarbageDropped;
  // Recycling, in this order.
  engine::Event<> OnButtonClickedEvent;
  engine::Event<Dumpster&> OnGarbageCollected, OnCloseCompletedEvent;
  engine::Event<engine::Node& /*bonus spawn point*/> OnGarbageRecycled;

  void Enable();
  void Disable();  // one that is recycling finishes that first, or it would never pay
  bool IsActive() const { return _isActive; }
  bool IsRecycling() const { return _isRecycling; }
  int CountGarbageCollected() const { return _view->triggerObserver->Count(); }

  void Reset() { SpawnedGarbageCount = CountGarbageRecycled = 0; }
  void SetRecycledGarbage(int count) { CountGarbageRecycled = count; }
  void AddSpawnedGarbage() { ++SpawnedGarbageCount; }

  engine::Node& Transform() const { return _view->GetNode(); }
  engine::Vec3 Position() const { return Transform().Position(); }
  engine::Node& PlayerTeleportPoint() const { return *_view->PlayerTeleportPoint; }
  engine::Node& InteractiveButton() const { return _view->InteractiveButtonPoint(); }
  engine::BoxCollider& TriggerCollider() const;
  bool IsEaster() const { return _view->IsEaster; }
  bool Contains(engine::Vec3 point) const;

 private:
  void OnGarbageAdded();
  void OnGarbageDroppedOut();
  void RefreshButton();
  void Recycle();
  void OnClosed();
  void OnOpened();

  engine::Ref<DumpsterView> _view;
  const DumpstersConfig& _config;
  bool _isActive = true, _isRecycling = false, _disablesAfterRecycling = false;
  core::Subscriptions _listening;
};

}  // namespace minigames
