#pragma once
// A gang member or boss of a rampage, with an icon over his head and a count of the damage that he has taken. The
// handler keeps the role and binds it to the next person.

#include "engine/base/event.h"
#include "game/scene/characters/follower.h"
#include "game/scene/objects/pool_handler.h"

namespace npc {

class HumanBotUnit;

// What he needs of the rampage's handler.
class IGangsterIcons {
 public:
  virtual ~IGangsterIcons() = default;
  virtual scene::PooledItem<scene::Follower>* CreateIcon(engine::Node* head) = 0;
  virtual void RemoveIcon(scene::PooledItem<scene::Follower>& icon) = 0;
};

class RampageGangster : public engine::Tracked {
 public:
  RampageGangster(IGangsterIcons& handler, npc::HumanBotUnit& unit, int health, int triggerId);
  void SetUnit(npc::HumanBotUnit& unit, int health, int triggerId);

  engine::Event<RampageGangster&, int> OnDied;  // with his trigger id; he has stopped listening
  engine::Event<RampageGangster&, int, int>
      OnDamaged;  // the damage, at most what he had left, and his trigger id

  npc::HumanBotUnit* HumanBotUnit() const;
  int TriggerId() const { return _triggerId; }
  float DefaultStoppingDistance() const { return _defaultStoppingDistance; }
  int AllDamageReceived() const { return _startHealth - _currentHealths; }

  void AddListeners();
  void RemoveListeners();
  void Reset();
  void ClearState(float wanderRadius);
  void Show();
  void Hide();

 private:
  void InvokeDamaged(int amount);
  void InvokeDied();

  IGangsterIcons& _handler;
  engine::Ref<npc::HumanBotUnit> _unit;
  engine::Ref<scene::PooledItem<scene::Follower>> _icon;
  int _startHealth = 0, _currentHealths = 0, _triggerId = 0;
  float _defaultStoppingDistance = 0;
};

}  // namespace npc
