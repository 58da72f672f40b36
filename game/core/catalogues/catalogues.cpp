#include "game/core/catalogues/catalogues.h"

#include <algorithm>
#include <set>

#include "engine/audio/clip.h"
#include "engine/base/errors.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/impact_material_storage.h"
#include "game/core/text/ln.h"

ENGINE_ASSET(core::WorkerSettings);
ENGINE_ASSET(core::CharactersCatalog);
ENGINE_ASSET(core::VehiclesCatalog);
ENGINE_ASSET(core::PetsCatalog);
ENGINE_ASSET(core::FacesCatalog);
ENGINE_ASSET(core::MemeInfo);
ENGINE_ASSET(core::SoundInfo);
ENGINE_ASSET(core::SoundsCatalog);
ENGINE_ASSET(core::AmbienceClips);
ENGINE_ASSET(core::EffectsCollection);
ENGINE_ASSET(core::ImpactsCatalog);
ENGINE_ASSET(core::MaterialPairsCatalog);
ENGINE_ASSET(core::ColorValue);
ENGINE_ASSET(core::PedestrianSpeed);
ENGINE_ASSET(core::WorldId);
ENGINE_ASSET(core::PlaceSettings);

namespace core {
namespace {

template <class T>
const T& Any(const std::vector<T>& list) {
  if (list.empty()) throw engine::InvalidOperation("There is nothing to choose from.");
  return list[size_t(engine::TheRandom().Range(0, int(list.size())))];
}

UnitSettings* WithId(const std::vector<UnitSettings*>& list, int id) {
  for (UnitSettings* unit : list) {
    if (unit && unit->id == id) return unit;
  }
  return nullptr;
}
UnitSettings* WithName(const std::vector<UnitSettings*>& list, const std::string& name) {
  for (UnitSettings* unit : list) {
    if (unit && unit->Key() == name) return unit;
  }
  return nullptr;
}

template <class Map, class Key, class Value>
void AddOnce(Map& map, const Key& key, Value value, const char* what) {
  if (!map.emplace(key, value).second) throw engine::ArgumentError(std::string(what) + " is there twice.");
}

// Asks a question that builds the tables, so that what would fail in the game is found with the content.
template <class Question>
void TryOut(const std::function<void(std::string)>& report, Question question) {
  try {
    question();
  } catch (const engine::Error& error) {
    report(error.what());
  }
}

}  // namespace

void WorkerSettings::Fields(engine::Archive& a) {
  a("workerName", workerName)("enabled", enabled)("rate", rate, engine::AtLeast(0))("debug", debug);
}

// --- units ---

void CharacterInfo::Fields(engine::Archive& a) { a("npc", npc)("actor", actor, engine::MayBeMissing); }
void CharactersCatalog::Fields(engine::Archive& a) { a("list", list); }
void CharactersCatalog::Check(const std::function<void(std::string)>& report) const {
  TryOut(report, [&] { BuildTables(); });
}

UnitSettings* CharactersCatalog::GetRandomActor() const { return Any(list).actor; }
UnitSettings* CharactersCatalog::GetRandomNpc() const { return Any(list).npc; }

void CharactersCatalog::BuildTables() const {
  if (_actors) return;
  Table actors, npcs;
  for (const CharacterInfo& info : list) {
    if (!info.actor) continue;  // he never sits in a car
    AddOnce(actors, info.npc, info.actor, "An npc");
    AddOnce(npcs, info.actor, info.npc, "An actor");
  }
  _actors = std::move(actors);
  _npcs = std::move(npcs);
}
UnitSettings* CharactersCatalog::GetNpcByActor(const UnitSettings* actor) const {
  BuildTables();
  auto found = _npcs->find(actor);
  return found == _npcs->end() ? nullptr : found->second;
}
UnitSettings* CharactersCatalog::GetActorByNpc(const UnitSettings* npc) const {
  BuildTables();
  auto found = _actors->find(npc);
  return found == _actors->end() ? nullptr : found->second;
}
UnitSettings* CharactersCatalog::GetById(int id) const {
  for (const CharacterInfo& info : list) {
    if (info.npc && info.npc->id == id) return info.npc;
  }
  return nullptr;
}
UnitSettings* CharactersCatalog::GetByName(const std::string& name) const {
  for (const CharacterInfo& info : list) {
    if (info.npc && info.npc->Key() == name) return info.npc;
  }
  return nullptr;
}

void VehiclesCatalog::Fields(engine::Archive& a) { a("list", list); }
UnitSettings* VehiclesCatalog::GetRandom() const { return Any(list); }
UnitSettings* VehiclesCatalog::GetById(int id) const { return WithId(list, id); }
UnitSettings* VehiclesCatalog::GetByName(const std::string& name) const { return WithName(list, name); }

void PetsCatalog::Fields(engine::Archive& a) { a("list", list); }
UnitSettings* PetsCatalog::GetById(int id) const { return WithId(list, id); }
UnitSettings* PetsCatalog::GetByName(const std::string& name) const { return WithName(list, name); }

// --- faces ---

void FaceInfo::Fields(engine::Archive& a) {
  a("faceType", faceType)("faceMaterial", faceMaterial, engine::MayBeMissing)(
      "faceClosedEyesMaterial", faceClosedEyesMaterial, engine::MayBeMissing)(
      "faceRageMaterial", faceRageMaterial, engine::MayBeMissing);
}
void FacesCatalog::Fields(engine::Archive& a) {
  a("list", list)("universalTypes", universalTypes)("blinkSpeed", blinkSpeed)("blinkInterval", blinkInterval)(
      "rageDuration", rageDuration)("rageChance", rageChance);
}
void FacesCatalog::Check(const std::function<void(std::string)>& report) const {
  for (auto& [value, name] : NamesOf(FaceType{}).All()) {
    auto isOf = [type = FaceType(value)](const FaceInfo& face) { return face.faceType == type; };
    if (FaceType(value) != FaceType::Universal && std::none_of(list.begin(), list.end(), isOf)) {
      report("there is no face for " + name);
    }
  }
}

const FaceInfo& FacesCatalog::GetNpcFace(FaceType type) const {
  if (!_byType) {
    _byType.emplace();
    for (const FaceInfo& face : list) {
      (*_byType)[face.faceType].push_back(&face);
      if (std::count(universalTypes.begin(), universalTypes.end(), face.faceType))
        _universal.push_back(&face);
    }
  }
  const auto& group = type == FaceType::Universal ? _universal : (*_byType)[type];
  if (group.empty()) throw engine::KeyNotFound("There is no face for " + engine::NameOf(type) + ".");
  return *group[size_t(engine::TheRandom().Range(0, int(group.size()) - 1))];
}

// --- sounds ---

void MemeInfo::Fields(engine::Archive& a) { a("memeImage", memeImage); }
void SoundInfo::Fields(engine::Archive& a) {
  a("audioClip", audioClip)("length", length)("memeInfo", memeInfo, engine::MayBeMissing)("isVoice", isVoice);
  if (!a.IsReading() || !audioClip.IsValid()) return;
  if (auto* clip = engine::TheContent().Find<engine::AudioClip>(audioClip.key)) length = clip->Length();
}
void SoundsCatalog::Fields(engine::Archive& a) { a("sounds", sounds); }
const SoundReference& SoundsCatalog::GetRandom() const { return GetRandomSoundInfo()->audioClip; }
SoundInfo* SoundsCatalog::GetRandomSoundInfo() const { return Any(sounds); }
void AmbienceClips::Fields(engine::Archive& a) {
  a("day", day)("night", night, engine::MayBeMissing)("volume", volume);
}

// --- effects and impacts ---

void EffectItem::Fields(engine::Archive& a) {
  a("effectName", effectName)("effectPlayer", effectPlayer)("startCount", startCount)("dynamicCount",
                                                                                      dynamicCount);
}
void EffectsCollection::Fields(engine::Archive& a) { a("collection", collection); }
void EffectsCollection::Check(const std::function<void(std::string)>& report) const {
  TryOut(report, [&] { GetAllEffects(); });
}
const std::map<EffectName, const EffectItem*>& EffectsCollection::GetAllEffects() const {
  if (!_byName) {
    std::map<EffectName, const EffectItem*> table;
    for (const EffectItem& item : collection) {
      AddOnce(table, item.effectName, &item, ("The effect " + engine::NameOf(item.effectName)).c_str());
    }
    _byName = std::move(table);
  }
  return *_byName;
}
const EffectItem* EffectsCollection::GetEffect(::core::EffectName name) const {
  auto& table = GetAllEffects();
  auto found = table.find(name);
  return found == table.end() ? nullptr : found->second;
}

bool ImpactMapping::HasAttribute(const engine::Node& object) const {
  return layerMask.Contains(object.layer) || std::count(tags.begin(), tags.end(), object.tag) > 0;
}
void ImpactMapping::Fields(engine::Archive& a) {
  a("material", material)("layerMask", layerMask)("tags", tags);
}
void ImpactEffect::Fields(engine::Archive& a) { a("taker", taker)("receiver", receiver)("effect", effect); }
void ImpactsCatalog::Fields(engine::Archive& a) { a("mappings", mappings)("impacts", impacts); }
void ImpactsCatalog::Check(const std::function<void(std::string)>& report) const {
  TryOut(report, [&] { GetImpactEffect(ImpactMaterial::Bullet, ImpactMaterial::Body); });
}

EffectName ImpactsCatalog::GetImpactEffect(ImpactMaterial taker, ImpactMaterial receiver) const {
  if (taker == ImpactMaterial::None || receiver == ImpactMaterial::None) return EffectName::None;
  if (!_effects) {
    std::map<std::pair<ImpactMaterial, ImpactMaterial>, EffectName> table;
    for (const ImpactEffect& impact : impacts) {
      std::string pair =
          "The impact of " + engine::NameOf(impact.taker) + " on " + engine::NameOf(impact.receiver);
      AddOnce(table, std::pair(impact.taker, impact.receiver), impact.effect, pair.c_str());
    }
    _effects = std::move(table);
  }
  auto found = _effects->find({taker, receiver});
  return found == _effects->end() ? EffectName::None : found->second;
}
EffectName ImpactsCatalog::GetImpactEffect(const engine::Node& taker, const engine::Node& receiver) const {
  return GetImpactEffect(GetMaterial(taker), GetMaterial(receiver));
}
EffectName ImpactsCatalog::GetImpactEffect(const engine::Node& taker, ImpactMaterial receiver) const {
  return GetImpactEffect(GetMaterial(taker), receiver);
}
EffectName ImpactsCatalog::GetImpactEffect(ImpactMaterial taker, const engine::Node& receiver) const {
  return GetImpactEffect(taker, GetMaterial(receiver));
}

ImpactMaterial ImpactsCatalog::GetMaterial(const engine::Node& object) const {
  if (auto* own = object.GetComponent<ImpactMaterialStorage>()) return own->material;
  std::string key = object.tag + '_' + std::to_string(object.layer);
  auto [known, isNew] = _materials.try_emplace(std::move(key), ImpactMaterial::None);
  if (isNew) {
    for (const ImpactMapping& mapping : mappings) {
      if (!mapping.HasAttribute(object)) continue;
      known->second = mapping.material;
      break;
    }
  }
  return known->second;
}

void MaterialPair::Fields(engine::Archive& a) {
  a("primary", primary, engine::MayBeMissing)("secondary", secondary);
}
void MaterialPairsCatalog::Fields(engine::Archive& a) { a("materials", materials); }
MaterialReference MaterialPairsCatalog::GetSecondaryMaterial(const MaterialReference& primary) const {
  for (const MaterialPair& pair : materials) {
    if (pair.primary == primary) return pair.secondary;
  }
  return {};
}
MaterialReference MaterialPairsCatalog::GetPrimaryMaterial(const MaterialReference& secondary) const {
  for (const MaterialPair& pair : materials) {
    if (pair.secondary == secondary) return pair.primary;
  }
  return {};
}

// --- small values ---

void ColorValue::Fields(engine::Archive& a) { a("value", value); }
void PedestrianSpeed::Fields(engine::Archive& a) {
  a("walkingSpeed", walkingSpeed)("runningSpeed", runningSpeed);
}
void WorldId::Fields(engine::Archive& a) { a("id", id); }

std::string PlaceSettings::GetTitle() const { return Ln::Get(title); }
std::string PlaceSettings::GetRegion() const { return Ln::Get(region); }
void PlaceSettings::Fields(engine::Archive& a) { a("title", title)("region", region); }

// --- job orders ---

std::string OrderBonus::GetTitle() const { return Ln::Get(Any(titles)); }
void OrderBonus::Fields(engine::Archive& a) {
  a("titles", titles)("remainingTimePercent", remainingTimePercent, engine::Between(0, 1))(
      "multiplier", multiplier)("stars", stars);
}
std::string OrderDifficulty::GetTitle() const {
  return titles.empty() ? std::string() : Ln::Get(titles.front());
}
void OrderDifficulty::Fields(engine::Archive& a) {
  a("titles", titles)("weight", weight, engine::AtLeast(0))("distancePerSecond", distancePerSecond)(
      "distancePerDollar", distancePerDollar)("color", color)("tokensReward", tokensReward,
                                                              engine::AtLeast(0));
}
void OrderDistance::Fields(engine::Archive& a) {
  a("weight", weight, engine::AtLeast(0))("minDistance", minDistance)("maxDistance", maxDistance);
  if (a.IsReading() && maxDistance < minDistance) a.Report("maxDistance is below minDistance");
}

}  // namespace core
