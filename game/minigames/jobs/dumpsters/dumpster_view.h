#pragma once
// What stands in the street of a dumpster: its inside, its buttons and its lid. dumpster.h drives them, and
// dumpster_models.cpp puts them together.

#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/core/screens/subscriptions.h"
#include "game/player/i_interactable.h"

namespace engine {
class BoxCollider;
class FeedbackPlayer;
class NavObstacle;
}  // namespace engine
namespace ui {
class AbstractRunnable;
}

namespace minigames {

// On a piece of garbage, beside its collider.
class GarbageView : public engine::Component {};

// On a child of the dumpsters' map.
class DumpsterSpawnPoint : public engine::Component {
 public:
  DumpsterSpawnPoint(int id, bool isEaster) : Id(id), IsEaster(isEaster) {}
  const int Id;         // of the place, under which its dumpster's cycle is saved
  const bool IsEaster;  // hidden: nobody is led there
};

// Knows what lies in the trigger on its node.
class DumpsterTriggerObserver : public engine::Component {
 public:
  void Init(core::LayerSet layers) { _layers = layers; }
  engine::Event<engine::Node&> OnGarbageAdded, OnGarbageDroppedOut;

  static bool IsGarbage(const engine::Node& object);
  int Count() const { return int(_inside.size()); }
  // What is switched off inside never leaves the trigger by itself.
  void DropVanished();

  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;
  void OnFixedUpdate() override { DropVanished(); }
  void OnDisabled() override { _inside.clear(); }  // they enter anew when it is switched on

 private:
  core::LayerSet _layers;
  std::vector<engine::Ref<engine::Collider>> _inside;
};

class DumpsterInteractiveButton : public engine::Component, public player::IInteractable {
 public:
  engine::Ref<engine::Node> greenButton, redButton;
  engine::Ref<engine::Collider> buttonCollider;
  engine::Ref<engine::FeedbackPlayer> clickFeedback;
  engine::Vec3 offset;         // metres that the green button moves
  float duration = 0.5f;       // seconds for each way
  engine::Event<> OnInteract;  // when it is back

  bool IsGreen() const { return _isGreen; }
  void Enable();
  void Disable();
  void Interact() override;

 private:
  void Show(bool green);
  void Move(engine::Vec3 by, std::function<void()> then);

  bool _isGreen = false;
};

// Says that the dumpster is empty.
class DumpsterInteractiveRedButton : public engine::Component, public player::IInteractable {
 public:
  void Interact() override;
};

class DumpsterView : public engine::Component {
 public:
  using Callback = std::function<void()>;

  engine::Ref<DumpsterTriggerObserver> triggerObserver;
  engine::Ref<DumpsterInteractiveButton> interactiveButton;
  engine::Ref<ui::AbstractRunnable> openAnimation, closeAnimation;
  engine::Ref<engine::FeedbackPlayer> shakeFeedback;
  engine::Ref<engine::Node> BonusSpawnPoint;  // pickups leave along its forward
  engine::Ref<engine::Node> PlayerTeleportPoint;
  engine::Ref<engine::NavObstacle> obstacle;
  engine::Ref<engine::BoxCollider> TriggerCollider;

  void Init(bool isEaster, core::LayerSet garbageLayers);
  bool IsEaster = false;
  engine::Vec3 Paddings;  // the size of the box in which somebody's eyes count as inside
  engine::Event<engine::Node&> OnGarbageAdded, OnGarbageDroppedOut;
  engine::Event<> OnButtonClicked;

  engine::Node& InteractiveButtonPoint() const { return interactiveButton->GetNode(); }
  void EnableButton() { interactiveButton->Enable(); }
  void DisableButton() { interactiveButton->Disable(); }
  void Open(Callback onComplete);
  void Close(Callback onComplete);
  void Shake(float duration, float magnitude, Callback onComplete);

  void OnEnabled() override;
  void OnDisabled() override { _listening.Clear(); }

 private:
  void Play(ui::AbstractRunnable& animation, Callback onComplete);
  engine::Routine Shaking(float duration, float magnitude, Callback onComplete);

  core::Subscriptions _listening, _untilComplete;
};

}  // namespace minigames
