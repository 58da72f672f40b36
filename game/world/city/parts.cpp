/*
 * Keeps the recipes by name in two maps, which static initialisers fill through Add and the city
 * reads through the Find methods.
 */
#include "game/world/city/parts.h"

#include <map>

namespace world {

namespace {

struct PropEntry {
  PropRecipe recipe = nullptr;
  int variants = 1;
};

// A static inside a function is made at its first use, so Add works whichever .cpp file is
// initialised first.
std::map<std::string, BuildingRecipe>& Buildings() {
  static std::map<std::string, BuildingRecipe> all;
  return all;
}
std::map<std::string, PropEntry>& Props() {
  static std::map<std::string, PropEntry> all;
  return all;
}

// Uses find, since [] would insert unknown kinds during a lookup. Those get a null recipe and one
// variant.
PropEntry FindEntry(const std::string& kind) {
  auto found = Props().find(kind);
  return found == Props().end() ? PropEntry() : found->second;
}

}  // namespace

void Recipes::Add(const char* kind, BuildingRecipe recipe) { Buildings()[kind] = recipe; }
void Recipes::Add(const char* kind, PropRecipe recipe, int variants) { Props()[kind] = {recipe, variants}; }

BuildingRecipe Recipes::FindBuilding(const std::string& kind) {
  auto found = Buildings().find(kind);
  return found == Buildings().end() ? nullptr : found->second;
}
PropRecipe Recipes::FindProp(const std::string& kind) { return FindEntry(kind).recipe; }
int Recipes::PropVariants(const std::string& kind) { return FindEntry(kind).variants; }

}  // namespace world
