#include "game/weapons/model/weapon_models.h"

#include "engine/base/errors.h"
#include "game/weapons/model/workbench.h"

namespace weapons {
namespace {

const model::Recipes& AllRecipes() {
  static const model::Recipes all = [] {
    model::Recipes recipes = model::GunRecipes();
    recipes.merge(model::LauncherRecipes());
    recipes.merge(model::HandRecipes());
    return recipes;
  }();
  return all;
}

}  // namespace

bool HasWeaponModel(const std::string& name) { return AllRecipes().contains(name); }

const WeaponModel& WeaponModelOf(const std::string& name) {
  static std::map<std::string, WeaponModel> made;
  if (auto found = made.find(name); found != made.end()) return found->second;
  if (!HasWeaponModel(name)) throw engine::KeyNotFound("There is no model of a weapon \"" + name + "\".");
  model::Workbench bench;
  AllRecipes().at(name)(bench);
  return made[name] = bench.Finish();
}

}  // namespace weapons
