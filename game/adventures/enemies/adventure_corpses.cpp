/*
 * Plays out the death of watched units: a floating body drops by its hover height, lies still,
 * sinks below the ground and is released to the unit manager. Watch takes a unit while he lives;
 * UpdateFrame notices the death, and Sink keeps the timeline in his Corpse entry. Units that were
 * despawned elsewhere are just dropped from the list.
 */
#include "game/adventures/enemies/adventure_corpses.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/render/world_bounds.h"
#include "engine/scene/node.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"

namespace adventures {

using engine::Vec3;
using npc::HumanBotUnit;

namespace {

constexpr float kUsualHeight = 2;  // metres

// Measured from the model's origin to the top of its bounds, so a body lying flat has less far to
// sink than a standing one.
float HeightOf(const engine::Node& model) {
  engine::Bounds bounds = engine::WorldBoundsBelow(model);
  return bounds.IsEmpty() ? kUsualHeight : bounds.max.y - model.Position().y;
}

// His limbs would otherwise lie on the ground and hold him up.
void LetGo(const HumanBotUnit& unit) {
  if (!unit.Puppet()) return;
  for (npc::Muscle* limb : unit.Puppet()->Muscles()) limb->Body().SetKinematic(true);
}

void MoveTo(const HumanBotUnit& unit, Vec3 position) {
  engine::Node& model = *unit.Model();
  unit.Puppet() ? unit.Puppet()->Teleport(position, model.Rotation()) : model.SetPosition(position);
}

}  // namespace

void AdventureCorpses::Watch(HumanBotUnit& unit) {
  if (std::ranges::find(_corpses, engine::Ref(unit), &Corpse::unit) == _corpses.end())
    _corpses.push_back({.unit = unit});
}

void AdventureCorpses::Forget(const HumanBotUnit& unit) {
  std::erase_if(_corpses, [&](const Corpse& corpse) { return corpse.unit == &unit; });
}

void AdventureCorpses::UpdateFrame() {
  // Runs backwards, so erasing an entry does not shift those still to be visited.
  for (size_t i = _corpses.size(); i-- > 0;) {
    // A copy, because the entry is erased before the unit is released.
    engine::Ref<HumanBotUnit> unit = _corpses[i].unit;
    if (!unit || !unit->IsSpawned()) {
      _corpses.erase(_corpses.begin() + ptrdiff_t(i));
    } else if (unit->IsDead() && Sink(_corpses[i])) {
      _corpses.erase(_corpses.begin() + ptrdiff_t(i));
      _npcManager.Release(unit.Get());
    }
  }
}

// After death he falls until 0.4 s, lies until 2 s and sinks until 3.5 s. With a height of 0.5 m
// the depth is 0.8 m, so at 2.75 s he is 0.4 m down.
bool AdventureCorpses::Sink(Corpse& corpse) const {
  engine::Node* model = corpse.unit->Model();
  // With no model there is nothing to sink, so he is released at once.
  if (!model) return true;
  float now = engine::TheClock().Time();
  if (corpse.diedAt < 0) {
    const engine::NavAgent* agent = corpse.unit->Agent();
    corpse.diedAt = now;
    corpse.start = model->Position();
    corpse.hover = agent ? agent->baseOffset * model->Scale().y : 0;
  }
  float sinceDeath = now - corpse.diedAt, sinking = sinceDeath - SinkDelay;
  if (sinking < 0) {
    float fallen = std::clamp(sinceDeath / FallDuration, 0.0f, 1.0f);
    // Squared, so that he speeds up as he falls: after 0.2 s, half the time, he has dropped a
    // quarter of the hover height.
    if (corpse.hover > 0) model->SetPosition(corpse.start - Vec3::Up() * (fallen * fallen * corpse.hover));
    return false;
  }
  // Runs once, as a depth of 0 means that sinking has not begun. Start and height are taken anew,
  // since the body now lies where it fell.
  if (corpse.depth <= 0) {
    corpse.start = model->Position();
    corpse.depth = HeightOf(*model) + SinkMargin;
    LetGo(*corpse.unit);
  }
  MoveTo(*corpse.unit, corpse.start - Vec3::Up() * (std::min(sinking / SinkDuration, 1.0f) * corpse.depth));
  return sinking >= SinkDuration;
}

void AdventureCorpses::ReleaseAll() {
  // The list is emptied first, so nothing that a release sets off can change it during the loop.
  // Units still alive are no longer watched, but not released.
  for (const Corpse& corpse : std::exchange(_corpses, {})) {
    if (corpse.unit && corpse.unit->IsSpawned() && corpse.unit->IsDead())
      _npcManager.Release(corpse.unit.Get());
  }
}

}  // namespace adventures
