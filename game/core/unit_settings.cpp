#include "game/core/unit_settings.h"

#include "engine/data/archive.h"
#include "game/state/items.h"

ENGINE_ASSET(core::UnitSettings);

namespace core {

void UnitSettings::SetTemplate(TemplateReference reference) {
  unitTemplate = std::move(reference);
  ++_templateVersion;
}
void UnitSettings::SetTemplateRef(TemplateReference reference) {
  templateRef = std::move(reference);
  ++_templateVersion;
}

void UnitSettings::Fields(engine::Archive& a) {
  a("id", id)("template", unitTemplate)("templateRef", templateRef)("unitType", unitType)(
      "unitCategory", unitCategory)("nominalSpeedMps", nominalSpeedMps)("isSpecializedVehicle", isSpecializedVehicle)(
      "featureRequired", featureRequired)("killReward", killReward)("IconReference", IconReference)(
      "ItemObject", ItemObject);
}
void UnitSettings::Check(const std::function<void(std::string)>& report) const {
  if (id <= 0) report("the id is missing: saves know the unit by it");
}

}  // namespace core
