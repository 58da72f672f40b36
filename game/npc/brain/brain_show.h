#pragma once
// What is seen and heard of a brain: idles, emotes, flinches, the things in its hands, its look and its voice.

#include <map>

#include "game/npc/brain/brain_settings.h"

namespace engine {
class AudioSource;
class Node;
}  // namespace engine

namespace npc {

class NpcBrain;

class BrainShow : public ShowSettings {
 public:
  explicit BrainShow(NpcBrain& brain) : _brain(brain) {}

  // --- idles, from id 1 ---
  int IdleAnimationCount() const;
  void OverrideIdleAnimation(int id);  // 0: it picks them itself again

  // --- things in its hand, by the id of the idle that they belong to ---
  std::map<int, engine::Ref<engine::Node>> items;
  bool EnableItem(int id);  // also outside that idle; false when it has none
  void DisableAllItems();

  // --- emotes ---
  void PlayEmoteAnimation(int id);  // once; a calm one stands still for it
  bool IsEmoting() const { return _emoteLeft > 0; }
  // A forced loop plays whatever happens and ends only by a forced stop. The others rest while it walks or fights.
  void LoopEmoteAnimation(int id, bool forced = false);
  void StopLoopEmoteAnimation(bool forced = false);

  // --- being hit ---
  bool IsBeingHit() const { return _flinchLeft > 0; }
  void PlayHitAnimation();  // one of those that suit what it is doing

  // --- its look ---
  bool useHeadLook = false;
  engine::Ref<engine::Node> lookAtTarget;
  engine::Node* LookTarget() const;  // that one, or else whom it fights
  float HeadLookAngle() const;  // degrees between straight ahead and whom it looks at; 180 without anybody

  // --- its voice ---
  engine::Ref<engine::AudioSource> voice;
  void PlaySoundClip(const engine::AudioClip* clip);

 private:
  friend class NpcBrain;
  void Reset(const ShowSettings& settings);
  void Update(float delta);
  void UpdateIdle(float delta);
  void UpdateStance();
  void ShowItem(int id);
  void ShowWeapon(bool shown);
  void PutEverythingAway();
  void Flinch();
  void StopEmote();
  void StopEmotes();

  NpcBrain& _brain;
  int _idleOverride = 0, _enabledItem = 0, _shownItem = 0, _loopEmote = -1;
  bool _isLoopForced = false;
  float _emoteLeft = 0, _flinchLeft = 0;  // s
};

}  // namespace npc
