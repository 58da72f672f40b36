/*
 * Gives the text that describes a map target. A Verity target yields one of five configured words,
 * chosen by its state at the moment of the call; another kind of target falls back on the
 * description of its icon.
 */
#include "game/adventures/verity/creature/verity_radar_target.h"

#include "engine/data/archive.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

ENGINE_ASSET(adventures::VerityRadarPlaceDescriptionProvider);

namespace adventures {

void VerityRadarPlaceDescriptionProvider::Fields(engine::Archive& a) {
  a("makeFriends", makeFriends)("takeAway", takeAway)("inSecretPlace", inSecretPlace);
  a("killMonster", killMonster)("claimPet", claimPet);
}

std::string VerityRadarPlaceDescriptionProvider::GetDescription(const map::IRadarTarget* target) const {
  using core::Ln;
  if (auto* verity = dynamic_cast<const VerityRadarTarget*>(target)) {
    switch (verity->State()) {
      case VerityRadarState::MakeFriends:
        return Ln::Get(makeFriends);
      case VerityRadarState::TakeAway:
        return Ln::Get(takeAway);
      case VerityRadarState::InSecretPlace:
        return Ln::Get(inSecretPlace);
      case VerityRadarState::KillMonster:
        return Ln::Get(killMonster);
      case VerityRadarState::ClaimPet:
        return Ln::Get(claimPet);
    }
    return Ln::Get(core::kEmptyWord);
  }
  // A null target fails the cast above and ends here as well, so it gives an empty string, as does
  // a target without an icon.
  return target && target->Icon() ? Ln::Get(target->Icon()->Description) : std::string();
}

}  // namespace adventures
