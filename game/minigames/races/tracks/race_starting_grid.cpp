/*
 * Prepares the starting slots in one pass: it works out a box for each vehicle, reserves them,
 * clears out what may be removed and then looks for what remains. The first remaining obstacle
 * becomes the failure reason and the reservation is given back. On success the reservation is held
 * until the grid is disposed of.
 */
#include "game/minigames/races/tracks/race_starting_grid.h"

#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_volume.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"

namespace minigames {

using core::SpawnVolume;
using engine::Node;

engine::Task<bool> RaceStartingGrid::PrepareAsync(std::vector<core::UnitSettings*> models,
                                                  engine::Ref<Node> existing, engine::Ref<Node> current,
                                                  engine::CancellationToken token) {
  const engine::Ref self(this);
  for (size_t i = 0; i < _starts.size(); ++i) {
    const engine::Vec3 position = _starts[i].Position + engine::Vec3::Up() * _spawnOffset;
    std::optional<SpawnVolume> box;
    // A race car that is already there takes the first slot and is measured itself instead of its
    // model.
    if (i == 0 && existing) {
      box = SpawnVolume::TryCreate(existing.Get(), position, _starts[i].Rotation, _settings.Clearance);
    } else {
      box = co_await SpawnVolume::LoadAsync(models[i], position, _starts[i].Rotation, _settings.Clearance);
    }
    // The grid may have gone or been disposed of during the wait, so this comes before its members
    // are used again.
    if (!self || _disposed || token.IsCancelled()) co_return false;
    if (!box) {
      _failureReason = "Cannot determine a race vehicle's starting volume.";
      co_return false;
    }
    // The travel is turned into the box's own axes to widen it. Moving 4 metres along its length
    // shifts the centre by 2 and adds 2 to that half-extent, which covers the vehicle from its
    // first place to its last.
    const engine::Vec3 travel = box->Rotation.Inverse() * _preparationTravel;
    box->Center += _preparationTravel / 2;
    box->Extents += engine::Vec3(std::fabs(travel.x), std::fabs(travel.y), std::fabs(travel.z)) / 2;
    _spawnVolumes.push_back(*box);
    _volumes.push_back(box->ExtendDown(_spawnOffset));
  }

  // Reserved before the clearing, so the space is already held while it is emptied.
  _reservation = _spawns.Areas.Reserve(_volumes);
  const std::string blocker = Clear([&](const Node* node) {
    return node && ((existing && node->IsBelow(*existing)) || (current && node->IsBelow(*current)));
  });
  if (blocker.empty()) co_return true;
  _failureReason = "Race starting grid is blocked by " + blocker + ".";
  Dispose();
  co_return false;
}

// Removal comes first, and the checks then see what is left. Units are tested against the boxes
// that reach down, other colliders against the raised ones. An empty answer is taken as a free
// grid.
std::string RaceStartingGrid::Clear(const IsOwn& isOwn) {
  if (_releaseObstacles) _releaseObstacles(_volumes);
  _spawns.Car.ReleaseAmbientIn(_volumes, [&](npc::CarUnit& car) { return !isOwn(car.Transform()); });
  _spawns.Npc.ReleaseAmbientIn(_volumes);

  for (const npc::CarUnit* car : _spawns.Car.Spawned()) {
    if (!isOwn(car->Transform()) && IsOnGrid(*car)) return car->Template()->TemplateName();
  }
  for (const npc::HumanBotUnit* person : _spawns.Npc.Spawned()) {
    if (IsOnGrid(*person)) return person->Template()->TemplateName();
  }
  for (const SpawnVolume& slot : _spawnVolumes) {
    for (const engine::Found& found : slot.GetOverlaps()) {
      if (!isOwn(&found.collider->GetNode())) return found.collider->GetNode().name;
    }
  }
  return {};
}

// A unit without a volume does not count as being on the grid.
bool RaceStartingGrid::IsOnGrid(const npc::IUnit& unit) const {
  const auto box = npc::VolumeOf(unit);
  return box && std::ranges::any_of(_volumes, [&](const SpawnVolume& slot) { return box->Overlaps(slot); });
}

// The flag also makes a preparation that is still loading end with false. The failure reason is
// kept for the caller to read.
void RaceStartingGrid::Dispose() {
  _disposed = true;
  _reservation.Dispose();
  _spawnVolumes.clear();
  _volumes.clear();
}

}  // namespace minigames
