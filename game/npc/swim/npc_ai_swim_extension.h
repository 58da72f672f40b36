#pragma once
// Beside a brain: takes a person through water, where his agent cannot. He swims to his target or to the nearest
// shore, and wades where he can stand; knocked out or dead, he floats.

#include <memory>
#include <optional>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/npc/swim/water_chase.h"

namespace engine {
class AudioSource;
}
namespace scene {
class SwimSplash;
class WaterEffectsConfig;
}  // namespace scene

namespace npc {

class Puppet;

class NpcAiSwimExtension : public engine::Component {
 public:
  NpcAiSwimExtension(NpcBrain& brain, Puppet* puppet);
  ~NpcAiSwimExtension() override;

  NpcAiSwimSettings settings;
  engine::Event<bool> OnSwimStateChanged;

  bool IsSwimming() const { return _isSwimming; }
  bool IsUnderwater() const { return _isUnderwater; }
  bool CanChaseIntoWater() const { return _chase.isAllowed; }
  bool AlwaysChasesIntoWater() const { return _chase.isAlways; }
  float FiringRange() const { return _chase.FiringRange(); }
  void SetWaterChase(bool allowed, bool always);
  void SetEffects(const scene::WaterEffectsConfig* config);
  void ResetSwimState();  // dry at once

  void OnDisabled() override { Silence(); }
  void OnUpdate() override;
  void OnFixedUpdate() override;
  void OnLateUpdate() override;

 private:
  // Which way round a boat he goes.
  struct HullSlide {
    float Side = 1, LastContactTime = -10;
  };

  // --- in and out (npc_ai_swim_extension.cpp) ---
  bool ShouldSwim() const;
  bool IsRagdoll() const;
  bool AreFeetInWater() const;
  bool IsAdrift() const;
  bool IsStranded() const;
  bool CanStand() const;
  std::optional<engine::Vec3> FindExit() const;
  void StartSwimming();
  void StopSwimming();
  void SetFloating(bool floats);
  void CheckEntry(float delta);
  void ChooseWay(float delta);

  // --- the strokes (swim_strokes.cpp) ---
  void Swim(float delta);
  engine::Vec3 WantedVelocity();
  engine::Vec3 Towards(engine::Vec3 point, float stopDistance, const engine::Node* targetBoat);
  engine::Vec3 AlongHull(const engine::Hit& hit, engine::Vec3 direction);
  void ShowSplash();
  void Silence();

  NpcBrain& _ai;
  Puppet* _puppet;
  engine::Node &_hips, &_head;
  Waters _waters;
  WaterChase _chase;
  ShoreSearch _shoreSearch;
  engine::Ref<engine::Node> _swimTarget;
  engine::Vec3 _swimVelocity;
  HullSlide _slide;
  std::unique_ptr<scene::SwimSplash> _splash;
  engine::Ref<engine::AudioSource> _swimSound;
  float _swimBlend = 0, _enterWaterTimer = 0;
  bool _isSwimming = false, _isUnderwater = false, _isRagdoll = false, _isStandingOnWater = false,
       _isWading = false, _isHeard = false;
};

}  // namespace npc
