#pragma once
// What all units have in common.

#include "game/npc/units/i_unit.h"

namespace npc {

class UnitBase : public IUnit {
 public:
  int ID() const final { return _id; }
  bool IsSpawned() const final { return _isSpawned; }
  core::UnitSettings* Template() const final { return _template; }
  void SetTemplate(core::UnitSettings* settings) final { _template = settings; }
  engine::Node* GetGameObject() const final { return _root.Get(); }
  void LockRelease() override { _isReleaseLocked = true; }
  void UnlockRelease() override { _isReleaseLocked = false; }
  bool IsReleaseLocked() const final { return _isReleaseLocked; }

 protected:
  void Bind(engine::Node& gameObject);  // at the beginning of Init

  core::UnitSettings* _template = nullptr;
  engine::Ref<engine::Node> _root;  // the object
  bool _isSpawned = false;

 private:
  int _id = 0;
  bool _isReleaseLocked = false;
};

}  // namespace npc
