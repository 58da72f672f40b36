#pragma once
// What is seen and heard when something happens: sounds and particles, started together.
//
//   { "Feedback": { "effects/pop": { "sounds": [ { "clip": "sounds/pop", "pitch": [0.9, 1.1] } ],
//                                    "particles": [ { "like": "presets/puff", "scale": 0.5 } ] } } }
//
//   auto& pop = node.AddComponent<FeedbackPlayer>("effects/pop");
//   pop.PlayFeedbacks();                       // where the node is
//
// A Feedback is also the template of a node that carries its player.

#include <string>
#include <vector>

#include "engine/feedback/particle_effect.h"

namespace engine {

class AudioClip;
class AudioSource;
class MixerGroup;

struct FeedbackSound {
  const AudioClip* clip = nullptr;
  const MixerGroup* group = nullptr;  // none: "mixer/effects", or "mixer/interface" for what isn't spatial
  float volume = 1;
  FloatRange pitch{1};  // drawn at each play
  float delay = 0;      // seconds
  bool spatial = true;  // comes from the player's place
  float reach = 60;     // metres
  bool loops = false;   // until the player is stopped
  void Fields(Archive& a);
};

class Feedback : public Template {
 public:
  Feedback();
  std::vector<FeedbackSound> sounds;
  std::vector<ParticleLayer> particles;
  std::vector<ParticleLayer> onWater;  // besides, from the surface of the sea where that is near
  bool unscaled = false;               // delays and particles go on in a pause

  void Fields(Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class FeedbackPlayer : public Component {
 public:
  explicit FeedbackPlayer(const Feedback* feedback) : _feedback(feedback) {}  // null: plays nothing
  explicit FeedbackPlayer(const std::string& key);  // ContentError when there is none

  // Nothing plays while it is switched off. The intensity scales the volume and the number of particles.
  void PlayFeedbacks();
  void PlayFeedbacks(Vec3 position, float intensity = 1);
  // Silent at once; particles that are under way live on.
  void StopFeedbacks();
  // Until its last sound has ended and its last particle is gone.
  bool IsPlaying() const;

  void OnDisabled() override;

 private:
  void MakeParts();
  void PlaySound(size_t index, float intensity);
  Routine PlaySoundLater(size_t index, float intensity);

  const Feedback* _feedback;
  Ref<Node> _parts;  // made at the first play
  std::vector<Ref<AudioSource>> _sources;
  std::vector<Ref<ParticleSystem>> _systems;
  int _waitingSounds = 0;
};

}  // namespace engine
