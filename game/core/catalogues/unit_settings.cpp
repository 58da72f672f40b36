/*
 * Reads a unit's settings and keeps the task that measures its room, so that a finished or running
 * measurement serves all who ask.
 */
#include "game/core/catalogues/unit_settings.h"

#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(core::UnitSettings);

namespace core {

void UnitSettings::SetTemplate(TemplateReference reference) {
  unitTemplate = std::move(reference);
  // The old measure belongs to the old template; writing the field directly would keep it.
  _spawnVolume = {};
}
void UnitSettings::SetTemplateRef(TemplateReference reference) {
  templateRef = std::move(reference);
  _spawnVolume = {};
}

engine::Task<std::optional<SpawnVolume>> UnitSettings::GetSpawnVolumeAsync() {
  // A finished task without a volume is an answer too and is not repeated. The running task holds
  // `this`, so the settings must outlive it.
  if (_spawnVolume.IsEmpty() || _spawnVolume.IsFailed() || _spawnVolume.IsCancelled()) {
    _spawnVolume = SpawnVolume::LoadTemplateAsync(this);
  }
  return _spawnVolume;
}

void UnitSettings::Fields(engine::Archive& a) {
  a("id", id)("template", unitTemplate, engine::MayBeMissing)(
      "templateRef", templateRef, engine::MayBeMissing)("unitType", unitType)("unitCategory", unitCategory)(
      "nominalSpeedMps", nominalSpeedMps, engine::AtLeast(0))("isSpecializedVehicle", isSpecializedVehicle)(
      "featureRequired", featureRequired)("killReward", killReward, engine::AtLeast(0))(
      "IconReference", IconReference, engine::MayBeMissing)("ItemObject", ItemObject, engine::MayBeMissing);
}
void UnitSettings::Check(const std::function<void(std::string)>& report) const {
  if (id <= 0) report("the id is missing: saves know the unit by it");
}

}  // namespace core
