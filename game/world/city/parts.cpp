#include "game/world/city/parts.h"

#include <map>

namespace world {

namespace {

template <class T>
struct Entry {
  T recipe = nullptr;
  int variants = 1;
  bool isStandIn = false;
};

template <class T>
std::map<std::string, Entry<T>>& All() {
  static std::map<std::string, Entry<T>> all;
  return all;
}

template <class T>
void Put(const char* kind, Entry<T> entry) {
  Entry<T>& old = All<T>()[kind];
  if (!old.recipe || old.isStandIn || !entry.isStandIn) old = entry;
}

template <class T>
Entry<T> Find(const std::string& kind) {
  auto found = All<T>().find(kind);
  return found == All<T>().end() ? Entry<T>() : found->second;
}

}  // namespace

void Recipes::Add(const char* kind, BuildingRecipe recipe) { Put<BuildingRecipe>(kind, {recipe, 1, false}); }
void Recipes::Add(const char* kind, PropRecipe recipe, int variants) {
  Put<PropRecipe>(kind, {recipe, variants, false});
}
void Recipes::AddStandIn(const char* kind, BuildingRecipe recipe) { Put<BuildingRecipe>(kind, {recipe, 1, true}); }
void Recipes::AddStandIn(const char* kind, PropRecipe recipe, int variants) {
  Put<PropRecipe>(kind, {recipe, variants, true});
}
BuildingRecipe Recipes::FindBuilding(const std::string& kind) { return Find<BuildingRecipe>(kind).recipe; }
PropRecipe Recipes::FindProp(const std::string& kind) { return Find<PropRecipe>(kind).recipe; }
int Recipes::PropVariants(const std::string& kind) { return Find<PropRecipe>(kind).variants; }

}  // namespace world
