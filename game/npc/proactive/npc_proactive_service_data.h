#pragma once
// The bodies, clothes and weapons of proactive people (content/people/proactive.json).

#include <vector>

#include "engine/content/asset.h"
#include "game/core/catalogues/catalogues.h"

namespace skins {
class SkinElement;
}

namespace npc {

class NpcMeleeWeaponTemplate;
class NpcRangedWeaponTemplate;

using SkinElementList = std::vector<skins::SkinElement*>;

struct NpcSkinElements {
  SkinElementList faces, bodies, legs, hats, hairs, glasses, masks;
  void Fields(engine::Archive& a);
};

struct NpcSkinBundle {  // a whole outfit
  SkinElementList elements;
  void Fields(engine::Archive& a);
};

class NpcProactiveServiceData : public engine::Asset {
 public:
  core::CharacterInfo characterTemplate;
  float bundleChance = 0.2f, maskChance = 0.45f, glassesChance = 0.5f, hatChance = 0.5f;
  NpcSkinElements skinElements;
  std::vector<NpcSkinBundle> skinBundles;
  NpcSkinBundle skinCleanerBundle;                       // takes off what a body from the pool still wears
  std::vector<NpcRangedWeaponTemplate*> rangedWeapons;   // each has one of these,
  std::vector<NpcMeleeWeaponTemplate*> meleeWeapons;     // one of these,
  NpcMeleeWeaponTemplate* meleeDefaultWeapon = nullptr;  // and this

  SkinElementList DrawOutfit() const;  // in the order in which it is put on

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace npc
