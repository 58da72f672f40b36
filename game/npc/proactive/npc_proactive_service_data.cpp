/*
 * Draws a random outfit for a new person, and reads and checks the data it is drawn from. The
 * handler attaches the elements in the order DrawOutfit returns them. The draws take an element
 * from a list without asking whether it has one, so they rely on what Check reports.
 */
#include "game/npc/proactive/npc_proactive_service_data.h"

#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/npc/proactive/npc_weapons.h"
#include "game/skins/characters/skin_service_data.h"

ENGINE_ASSET(npc::NpcProactiveServiceData);

namespace npc {

using engine::TheRandom;

namespace {

skins::SkinElement* GetRandomSkinElement(const SkinElementList& list) {
  // On an empty list at() throws, whatever number is drawn.
  return list.at(size_t(TheRandom().Range(0, int(list.size()))));
}

}  // namespace

SkinElementList NpcProactiveServiceData::DrawOutfit() const {
  // Starts from a copy of the cleaner's elements, so that they are put on before the new clothes.
  SkinElementList outfit = skinCleanerBundle.elements;
  // A bundle replaces the single pieces altogether. With the defaults in the header, a fifth of
  // the people get one; of the others 0.5 * 0.45 = 22.5% wear both glasses and a mask.
  if (TheRandom().Chance(bundleChance)) {
    const NpcSkinBundle& bundle = skinBundles.at(size_t(TheRandom().Range(0, int(skinBundles.size()))));
    outfit.insert(outfit.end(), bundle.elements.begin(), bundle.elements.end());
    return outfit;
  }
  const bool hasHat = TheRandom().Chance(hatChance);
  const bool hasGlasses = TheRandom().Chance(glassesChance);
  const bool hasMask = TheRandom().Chance(maskChance);
  // A hat takes the place of hair, so nobody dressed piece by piece draws both.
  outfit.push_back(GetRandomSkinElement(hasHat ? skinElements.hats : skinElements.hairs));
  outfit.push_back(GetRandomSkinElement(skinElements.faces));
  outfit.push_back(GetRandomSkinElement(skinElements.bodies));
  outfit.push_back(GetRandomSkinElement(skinElements.legs));
  if (hasGlasses) outfit.push_back(GetRandomSkinElement(skinElements.glasses));
  if (hasMask) outfit.push_back(GetRandomSkinElement(skinElements.masks));
  return outfit;
}

void NpcSkinElements::Fields(engine::Archive& a) {
  a("faces", faces)("bodies", bodies)("legs", legs)("hats", hats)("hairs", hairs);
  a("glasses", glasses)("masks", masks);
}

void NpcSkinBundle::Fields(engine::Archive& a) { a("elements", elements); }

void NpcProactiveServiceData::Fields(engine::Archive& a) {
  a("characterTemplate", characterTemplate)("bundleChance", bundleChance)("maskChance", maskChance);
  a("glassesChance", glassesChance)("hatChance", hatChance)("skinElements", skinElements);
  a("skinBundles", skinBundles)("skinCleanerBundle", skinCleanerBundle);
  a("rangedWeapons", rangedWeapons)("meleeWeapons", meleeWeapons)("meleeDefaultWeapon", meleeDefaultWeapon);
}

void NpcProactiveServiceData::Check(const std::function<void(std::string)>& report) const {
  if (!characterTemplate.npc) report("characterTemplate has no npc");
  if (!meleeDefaultWeapon) report("has no meleeDefaultWeapon");
  // An empty list of bundles is allowed as long as the chance is zero, since DrawOutfit then has
  // no need of one.
  if (skinBundles.empty() && bundleChance > 0) report("skinBundles must not be empty");
  const NpcSkinElements& all = skinElements;
  for (auto* list : {&all.faces, &all.bodies, &all.legs, &all.hats, &all.hairs, &all.glasses, &all.masks}) {
    // The first empty list ends the check, so several of them give a single report. Weapon lists
    // are not looked at here: the handler copes with empty ones.
    if (list->empty()) return report("no list of skinElements may be empty");
  }
}

}  // namespace npc
