/*
 * Ties the fields of the pet's status icons, command buttons and panel settings to their names in
 * the data.
 */
#include "game/pets/care/pet_info_config.h"

#include "engine/data/archive.h"

ENGINE_ASSET(pets::PetStatusConfig);
ENGINE_ASSET(pets::PetInteractionConfig);
ENGINE_ASSET(pets::PetInfoConfig);

namespace pets {

void PetStatusConfig::Fields(engine::Archive& a) {
  // Each icon is stored under the name of its status, so renaming a value of the enum changes the
  // key in the data. None is left out and gets no icon from here.
  for (PetStatus status : {PetStatus::Happy, PetStatus::WithPrey, PetStatus::Hungry, PetStatus::Died})
    a(std::string(engine::NameOf(status)).c_str(), Items[status]);
}
void PetInteractionButtonState::Fields(engine::Archive& a) { a("Title", Title)("Icon", Icon); }
void PetInteractionConfig::Fields(engine::Archive& a) {
  a("Hold", Hold)("Follow", Follow)("AttackAll", AttackAll)("Defend", Defend)("PetHealTitle", PetHealTitle);
}
void PetInfoConfig::Fields(engine::Archive& a) { a("StatusConfig", StatusConfig); }

}  // namespace pets
