#include "game/adventures/adventure_provider.h"

#include <algorithm>

#include "game/adventures/adventure_storage.h"
#include "game/adventures/adventures_config.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/state/storage/storage.h"

namespace adventures {

namespace {

bool Contains(const std::vector<std::string>& ids, const std::string& id) {
  return std::ranges::find(ids, id) != ids.end();
}

}  // namespace

AdventureProvider::AdventureProvider(state::Storage<AdventureStorage>& storage, AdventuresConfig* config)
    : _storage(storage), _config(config) {}

const BiomeProgress* AdventureProvider::FindProgress(const std::string& biomeId) const {
  const auto& biomes = _storage.GetData().biomes;
  auto found = std::ranges::find(biomes, biomeId, &BiomeProgress::biomeId);
  return found == biomes.end() ? nullptr : &*found;
}

bool AdventureProvider::IsStarted(const std::string& biomeId) const {
  const BiomeProgress* progress = FindProgress(biomeId);
  return progress &&
         (!progress->completedTasks.empty() || !progress->foundParts.empty() || progress->bossDefeated);
}

bool AdventureProvider::IsTaskCompleted(const std::string& biomeId, const std::string& taskId) const {
  const BiomeProgress* progress = FindProgress(biomeId);
  return progress && Contains(progress->completedTasks, taskId);
}

bool AdventureProvider::IsPartFound(const std::string& biomeId, const std::string& partId) const {
  const BiomeProgress* progress = FindProgress(biomeId);
  return progress && Contains(progress->foundParts, partId);
}

bool AdventureProvider::IsBossDefeated(const std::string& biomeId) const {
  const BiomeProgress* progress = FindProgress(biomeId);
  return progress && progress->bossDefeated;
}

bool AdventureProvider::IsEggUnlocked(const PetEggSettings& egg) const {
  if (!egg.adventureReward) return true;
  auto biome = std::ranges::find(_config->Biomes, egg.pet, &BiomeSettings::Egg);
  return biome != _config->Biomes.end() && IsBossDefeated((*biome)->Id);
}

void AdventureProvider::CompleteTask(const std::string& biomeId, const std::string& taskId) {
  if (IsTaskCompleted(biomeId, taskId)) return;
  GetProgress(biomeId).completedTasks.push_back(taskId);
  Save(biomeId);
}

void AdventureProvider::AddFoundPart(const std::string& biomeId, const std::string& partId) {
  if (IsPartFound(biomeId, partId)) return;
  GetProgress(biomeId).foundParts.push_back(partId);
  Save(biomeId);
}

void AdventureProvider::SetBossDefeated(const std::string& biomeId) {
  if (IsBossDefeated(biomeId)) return;
  GetProgress(biomeId).bossDefeated = true;
  Save(biomeId);
}

void AdventureProvider::ResetProgress(const std::string& biomeId) {
  std::erase_if(_storage.GetData().biomes,
                [&](const BiomeProgress& progress) { return progress.biomeId == biomeId; });
  Save(biomeId);
}

BiomeProgress& AdventureProvider::GetProgress(const std::string& biomeId) {
  auto& biomes = _storage.GetData().biomes;
  auto found = std::ranges::find(biomes, biomeId, &BiomeProgress::biomeId);
  return found == biomes.end() ? biomes.emplace_back(BiomeProgress{.biomeId = biomeId}) : *found;
}

void AdventureProvider::Save(const std::string& biomeId) {
  _storage.Flush();
  OnProgressChangedEvent(biomeId);
}

}  // namespace adventures
