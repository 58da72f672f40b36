#pragma once
// What exists in the world: units, faces, sounds, effects, and what hits what. Catalogues build their tables at the
// first question and keep them; a key that is there twice makes that question fail (and the check of the content).

#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/base/min_max_value.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/time/worker_settings.h"

namespace core {

// --- units ---

// A person in two shapes: the one that walks the streets and the light one that sits in a car.
struct CharacterInfo {
  UnitSettings* npc = nullptr;
  UnitSettings* actor = nullptr;
  void Fields(engine::Archive& a);
};

class CharactersCatalog : public engine::Asset {
 public:
  std::vector<CharacterInfo> list;

  const std::vector<CharacterInfo>& All() const { return list; }
  UnitSettings* GetRandomActor() const;
  UnitSettings* GetRandomNpc() const;
  // Found by id, by name and by the draws; the two look-ups below keep the table of their first call.
  void AddCharacter(UnitSettings* npc, UnitSettings* actor) { list.push_back({npc, actor}); }
  UnitSettings* GetNpcByActor(const UnitSettings* actor) const;
  UnitSettings* GetActorByNpc(const UnitSettings* npc) const;
  UnitSettings* GetById(int id) const;
  UnitSettings* GetByName(const std::string& name) const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  using Table = std::unordered_map<const UnitSettings*, UnitSettings*>;
  void BuildTables() const;
  mutable std::optional<Table> _actors, _npcs;
};

class VehiclesCatalog : public engine::Asset {
 public:
  std::vector<UnitSettings*> list;

  const std::vector<UnitSettings*>& All() const { return list; }
  UnitSettings* GetRandom() const;
  UnitSettings* GetById(int id) const;
  UnitSettings* GetByName(const std::string& name) const;
  void Fields(engine::Archive& a) override;
};

class PetsCatalog : public engine::Asset {
 public:
  std::vector<UnitSettings*> list;

  const std::vector<UnitSettings*>& All() const { return list; }
  UnitSettings* GetById(int id) const;
  UnitSettings* GetByName(const std::string& name) const;
  void Fields(engine::Archive& a) override;
};

// --- faces ---

struct FaceInfo {
  ::core::FaceType faceType = ::core::FaceType::Guy;
  MaterialReference faceMaterial, faceClosedEyesMaterial, faceRageMaterial;
  void Fields(engine::Archive& a);
};

class FacesCatalog : public engine::Asset {
 public:
  std::vector<FaceInfo> list;
  std::vector<FaceType> universalTypes;                 // whose faces anybody may wear
  MinMaxValue blinkSpeed, blinkInterval, rageDuration;  // seconds
  MinMaxValue rageChance;                               // 0 to 1

  // Any of the group but its last, unless it has only one. The group must not be empty.
  const FaceInfo& GetNpcFace(FaceType type) const;
  const MinMaxValue& GetBlinkSpeed() const { return blinkSpeed; }
  const MinMaxValue& GetBlinkInterval() const { return blinkInterval; }
  const MinMaxValue& GetRageDuration() const { return rageDuration; }
  float GetRageChance() const { return rageChance.Random(); }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  mutable std::optional<std::map<FaceType, std::vector<const FaceInfo*>>> _byType;
  mutable std::vector<const FaceInfo*> _universal;
};

// --- sounds ---

class MemeInfo : public engine::Asset {
 public:
  SpriteReference memeImage;
  void Fields(engine::Archive& a) override;
};

class SoundInfo : public engine::Asset {
 public:
  SoundReference audioClip;
  float length = 0;  // seconds; the clip's own
  MemeInfo* memeInfo = nullptr;
  bool isVoice = false;

  const SoundReference& Audio() const { return audioClip; }
  MemeInfo* Meme() const { return memeInfo; }
  float Length() const { return length; }
  bool IsVoice() const { return isVoice; }
  void Fields(engine::Archive& a) override;
};

class SoundsCatalog : public engine::Asset {
 public:
  std::vector<SoundInfo*> sounds;

  const SoundReference& GetRandom() const;
  SoundInfo* GetRandomSoundInfo() const;
  const std::vector<SoundInfo*>& GetAllSounds() const { return sounds; }
  bool HasSounds() const { return !sounds.empty(); }
  void Fields(engine::Archive& a) override;
};

class AmbienceClips : public engine::Asset {
 public:
  SoundReference day, night;
  float volume = 0;  // 0 to 1

  const SoundReference& GetDayClip() const { return day; }
  const SoundReference& GetNightClip() const { return night.IsValid() ? night : day; }
  float GetVolume() const { return volume; }
  void Fields(engine::Archive& a) override;
};

// --- effects and impacts ---

struct EffectItem {
  ::core::EffectName effectName = ::core::EffectName::None;
  TemplateReference effectPlayer;  // an object with the effect's player
  int startCount = 1;              // made in advance
  bool dynamicCount = false;       // more are made when all are busy

  ::core::EffectName EffectName() const { return effectName; }
  const TemplateReference& EffectPlayer() const { return effectPlayer; }
  int StartCount() const { return startCount; }
  bool DynamicCount() const { return dynamicCount; }
  void Fields(engine::Archive& a);
};

class EffectsCollection : public engine::Asset {
 public:
  std::vector<EffectItem> collection;

  const EffectItem* GetEffect(EffectName name) const;  // null when there is none
  const std::map<EffectName, const EffectItem*>& GetAllEffects() const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  mutable std::optional<std::map<EffectName, const EffectItem*>> _byName;
};

// Says what objects of some layers or tags are made of.
struct ImpactMapping {
  ImpactMaterial material = ImpactMaterial::None;
  LayerSet layerMask;
  std::vector<std::string> tags;

  bool HasAttribute(const engine::Node& object) const;
  void Fields(engine::Archive& a);
};
// What is seen and heard when one material hits another.
struct ImpactEffect {
  ImpactMaterial taker = ImpactMaterial::None, receiver = ImpactMaterial::None;
  EffectName effect = EffectName::None;
  void Fields(engine::Archive& a);
};

class ImpactsCatalog : public engine::Asset {
 public:
  std::vector<ImpactMapping> mappings;  // the first that fits counts
  std::vector<ImpactEffect> impacts;

  // EffectName::None when nothing applies.
  EffectName GetImpactEffect(ImpactMaterial taker, ImpactMaterial receiver) const;
  EffectName GetImpactEffect(const engine::Node& taker, const engine::Node& receiver) const;
  EffectName GetImpactEffect(const engine::Node& taker, ImpactMaterial receiver) const;
  EffectName GetImpactEffect(ImpactMaterial taker, const engine::Node& receiver) const;
  // By the object's own component, else by its tag and layer.
  ImpactMaterial GetMaterial(const engine::Node& object) const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  mutable std::optional<std::map<std::pair<ImpactMaterial, ImpactMaterial>, EffectName>> _effects;
  mutable std::unordered_map<std::string, ImpactMaterial> _materials;
};

struct MaterialPair {
  MaterialReference primary, secondary;
  void Fields(engine::Archive& a);
};
class MaterialPairsCatalog : public engine::Asset {
 public:
  std::vector<MaterialPair> materials;

  MaterialReference GetSecondaryMaterial(const MaterialReference& primary) const;  // empty when it has none
  MaterialReference GetPrimaryMaterial(const MaterialReference& secondary) const;
  void Fields(engine::Archive& a) override;
};

// --- small values ---

class ColorValue : public engine::Asset {
 public:
  engine::Color value;
  engine::Color Value() const { return value; }
  void Fields(engine::Archive& a) override;
};

class PedestrianSpeed : public engine::Asset {
 public:
  MinMaxValue walkingSpeed, runningSpeed;  // metres per second
  const MinMaxValue& WalkingSpeed() const { return walkingSpeed; }
  const MinMaxValue& RunningSpeed() const { return runningSpeed; }
  void Fields(engine::Archive& a) override;
};

// Names a place of the world: homes, garages and save points with the same one belong together.
class WorldId : public engine::Asset {
 public:
  int id = 0;
  int ID() const { return id; }
  void Fields(engine::Archive& a) override;
};

class PlaceSettings : public engine::Asset {
 public:
  WordIDs title = kEmptyWord, region = kEmptyWord;
  std::string GetTitle() const;
  std::string GetRegion() const;
  void Fields(engine::Archive& a) override;
};

// --- job orders ---

struct OrderBonus {
  std::vector<WordIDs> titles;     // one is drawn
  float remainingTimePercent = 0;  // 0 to 1: at least so much time must be left
  float multiplier = 0;            // of the price
  int stars = 0;
  std::string GetTitle() const;
  void Fields(engine::Archive& a);
};

struct OrderDifficulty {
  std::vector<WordIDs> titles;
  float weight = 0;             // how often it comes, against the others
  float distancePerSecond = 0;  // metres that one second of time is given for
  float distancePerDollar = 0;  // metres that one dollar is paid for
  ColorValue* color = nullptr;
  int tokensReward = 0;
  std::string GetTitle() const;
  int GetId() const { return titles.empty() ? 0 : int(titles.front()); }
  float GetWeight() const { return weight; }
  engine::Color GetColor() const { return color ? color->value : engine::Color(); }
  int GetTokensReward() const { return tokensReward; }
  void Fields(engine::Archive& a);
};

struct OrderDistance {
  float weight = 0, minDistance = 0, maxDistance = 0;  // metres
  float GetWeight() const { return weight; }
  void Fields(engine::Archive& a);
};

}  // namespace core
