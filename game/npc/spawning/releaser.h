#pragma once
// How a feature that keeps a list of roles lets their units go, and learns when somebody else has.

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/npc/roles/role_contracts.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/scene/markers/view.h"

namespace npc {

template <class Role>
using RoleList = std::vector<std::shared_ptr<Role>>;

// Picks the roles that are old enough and have been out of view long enough. Role is an IUnitProvider, IReleasable,
// IRoleDirty and IRolePositioned.
template <class Role>
class Releaser {
 public:
  explicit Releaser(const UnitReleaseSettings* settings) : _settings(settings) {}

  // Takes them out of the list and hands each to `onReleased`, which releases the unit. Roles whose unit has gone by
  // other ways get there too.
  void TryRelease(RoleList<Role>& units, const engine::Node* viewer,
                  const std::function<void(Role&)>& onReleased) const {
    if (!viewer || !_settings) return;
    RoleList<Role> leaving;
    for (auto& role : units) {
      if (IsDue(*role, *viewer)) leaving.push_back(role);
    }
    for (auto& role : leaving) {
      std::erase(units, role);
      if (onReleased) onReleased(*role);
    }
  }

 private:
  bool IsDue(Role& role, const engine::Node& viewer) const {
    const IUnit* unit = role.GetUnit();
    if (!unit || !unit->IsSpawned()) return true;
    if (role.GetLifeTime() <= _settings->minLifeTime || !role.CanRelease() || unit->IsLent()) {
      return false;
    }
    float now = engine::TheClock().Time();
    ITimeMark& unseen = role.GetDirtyMark();
    if (scene::View::IsTargetInView(viewer.Position(), viewer.Forward(), role.GetPosition(),
                                    _settings->frontOutOfViewDistance, _settings->backOutOfViewDistance)) {
      unseen.Deactivate();
    } else {
      unseen.Activate(now);
    }
    return unseen.IsActive() && unseen.Duration(now) > _settings->minOutOfViewTime;
  }

  const UnitReleaseSettings* _settings;
};

// Takes a role out of its owner's list as soon as anybody releases its unit.
template <class Unit, class Role>
class ReleaseObserver : public engine::Tracked {
 public:
  ReleaseObserver(UnitManager<Unit>& manager, RoleList<Role>& observables,
                  std::function<void(Role&)> onReleased = {})
      : _manager(manager), _observables(observables), _onReleasedCallback(std::move(onReleased)) {
    manager.OnReleasedEvent.Add(this, &ReleaseObserver::OnUnitReleased);
  }
  void Dispose() {
    if (_manager) _manager->OnReleasedEvent.Remove(this, &ReleaseObserver::OnUnitReleased);
  }

 private:
  void OnUnitReleased(Unit& unit) {
    auto found =
        std::ranges::find(_observables, unit.ID(), [](const auto& role) { return role->GetUnitID(); });
    if (found == _observables.end()) return;
    std::shared_ptr<Role> role = *found;
    _observables.erase(found);
    if (_onReleasedCallback) _onReleasedCallback(*role);
  }

  engine::Ref<UnitManager<Unit>> _manager;
  RoleList<Role>& _observables;
  std::function<void(Role&)> _onReleasedCallback;
};

}  // namespace npc
