#pragma once
// Plays named motions (engine/anim/motion.h) in two layers, fades from one to the next and tells of their marks.
// It serves arms, weapons, people and robots alike:
//
//   player.OnMark.Add(this, &Melee::OnMark);
//   player.Play("Fire");                     // from its start, at once
//   player.SetInteger("State", 1);           // the motion of that state, faded in
//   player.Play("Talk", {.fade = 0.2f, .layer = 1});
//
// Motions with keys move their nodes by themselves. A body that is posed in code reads the layers afterwards, in
// an OnAnimate of its own:
//
//   const MotionLayer& legs = player.Layer(0);
//   pose = BodyPose::Blend(PoseOf(legs.before), PoseOf(legs.now), legs.blend);
//
// While its node is off it does nothing, and forgets what it is asked to play. Parameters keep their values.

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/motion.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {

struct PlayingMotion {
  const Motion* motion = nullptr;  // null: nothing
  float time = 0;                  // seconds; starts again in each round of a loop
  float Share() const { return motion && motion->length > 0 ? time / motion->length : 0; }  // 0 to 1
};

struct MotionLayer {
  PlayingMotion now, before;  // `before` fades out and raises no more marks
  float blend = 1;            // 0: all `before`, 1: all `now`
  float weight = 1;           // how much the layer counts
  float speed = 1;            // of its time
  float fade = 0;             // seconds that `blend` takes
  bool fresh = false;         // `now` has not moved yet, so a mark at its very start is still due
};

struct MotionStart {
  float fade = 0;  // seconds
  int layer = 0;
  float time = 0;  // seconds into the motion
};

class MotionPlayer : public Component {
 public:
  static constexpr int kLayers = 2;
  using Layers = std::array<MotionLayer, kLayers>;

  explicit MotionPlayer(const MotionSet* set = nullptr) : _set(set) {}
  const MotionSet* Set() const { return _set; }

  float speed = 1;            // of all layers; 0 holds them
  bool unscaledTime = false;  // goes on in a pause

  // From its start, also when it plays already. False when there is no such motion or the node is off.
  bool Play(std::string_view name, const MotionStart& start = {});
  bool Keep(std::string_view name, const MotionStart& start = {});  // the same, unless it plays already
  void Stop(int layer = 0, float fade = 0);
  // Plays the motion of this name once; then the state's motion comes back.
  void SetTrigger(std::string_view name);
  bool IsPlaying(std::string_view name, int layer = 0) const;
  float LengthOf(std::string_view name) const;  // seconds; 0 when there is none

  // A new value starts the motion of its state, if the set names one.
  void SetInteger(std::string_view parameter, int value);
  int GetInteger(std::string_view parameter) const { return int(GetFloat(parameter)); }
  void SetFloat(std::string_view parameter, float value);
  float GetFloat(std::string_view parameter) const;  // 0 until it is set
  void SetBool(std::string_view parameter, bool value) { SetInteger(parameter, value); }
  bool GetBool(std::string_view parameter) const { return GetFloat(parameter) != 0; }

  const MotionLayer& Layer(int layer) const { return _layers.at(size_t(layer)); }
  void SetLayerWeight(int layer, float weight) { _layers.at(size_t(layer)).weight = weight; }
  void SetLayerSpeed(int layer, float factor) { _layers.at(size_t(layer)).speed = factor; }
  // To go on later where it was.
  const Layers& Remember() const { return _layers; }
  void Restore(const Layers& layers) { _layers = layers; }

  Event<const std::string&> OnMark;  // the mark's name
  Event<const Motion&> OnEnded;      // of a motion that does not loop

  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimate() override;
  int UpdateOrder() const override { return -10; }  // before those who read its layers

 private:
  struct Parameter {
    std::string name;
    float value = 0;
  };
  struct Target {
    std::string name;
    Ref<Node> node;
    Vec3 restPosition, restScale;
    Quat restRotation;
    Vec3 position, rotation, scale;  // away from the rest, summed over this frame's motions
  };

  void Start(const Motion* motion, const MotionStart& start);
  const Motion* MotionOfState() const;
  void Advance(int index, float seconds);
  void RaiseMarks(const Motion& motion, float from, float to, bool includesStart);
  void Show();
  void Add(const PlayingMotion& playing, float weight);
  Target& TargetOf(const std::string& name);

  const MotionSet* _set;
  Layers _layers;
  std::vector<Parameter> _parameters;
  std::vector<Target> _targets;
  std::array<unsigned, kLayers> _starts{};  // tells when a listener has started another motion
};

}  // namespace engine
