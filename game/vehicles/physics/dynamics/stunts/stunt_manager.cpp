/*
 * Describes the stunt settings to the archive, checks them, and copies them into static fields
 * that the stunts of all vehicles read. The copy is made once, in OnCreated, so a later change to
 * the settings has no effect until a manager is created again.
 */
#include "game/vehicles/physics/dynamics/stunts/stunt_manager.h"

#include "engine/data/archive.h"
#include "game/core/text/ln.h"

namespace vehicles {

ENGINE_ASSET(StuntSettings);

std::string Stunt::GetTitle() const { return core::Ln::Get(title); }

void Stunt::Fields(engine::Archive& a) {
  a("title", title)("name", name)("rotationAxis", rotationAxis)("precision", precision)("scoreRate",
                                                                                        scoreRate);
  a("multiplier", multiplier)("angleThreshold", angleThreshold)("boostAdd", boostAdd);
}

void StuntSettings::Fields(engine::Archive& a) {
  a("driftScoreRate", driftScoreRate)("driftConnectDelay", driftConnectDelay)("driftBoostAdd", driftBoostAdd);
  a("jumpScoreRate", jumpScoreRate)("jumpBoostAdd", jumpBoostAdd)("stunts", stunts);
}

void StuntSettings::Check(const std::function<void(std::string)>& report) const {
  for (const Stunt& stunt : stunts) {
    // Written as a negation so that NaN is reported too. The loop goes on, so every bad stunt gets
    // its own report.
    if (!(stunt.angleThreshold > 0))
      report("stunts: the angleThreshold of \"" + stunt.name + "\" must be above 0");
  }
}

void StuntManager::OnCreated() {
  driftScoreRateStatic = _settings.driftScoreRate;
  driftConnectDelayStatic = _settings.driftConnectDelay;
  driftBoostAddStatic = _settings.driftBoostAdd;
  jumpScoreRateStatic = _settings.jumpScoreRate;
  jumpBoostAddStatic = _settings.jumpBoostAdd;
  // Replaces the whole list; stunts of an earlier manager are not kept.
  stuntsStatic = _settings.stunts;
}

}  // namespace vehicles
