// The trackers of time, and of what the player does.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"
#include "game/core/config/config_provider.h"
#include "game/core/screens/subscriptions.h"
#include "game/player/camera/camera_look.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/story/tutorial/parts/tutorial_tracker.h"
#include "game/world/interactables/mechanisms/interactive_door.h"
#include "game/world/interactables/pickups/weapon_pickups.h"
#include "game/world/interactables/surroundings.h"

namespace story {
using engine::Archive;
using engine::Node;
using scene::GamePlayHandler;
namespace {

// The key that a config lookup goes out with when content gives none; each lookup passes its own
// default beside it.
constexpr const char* kNoKey = "tutorialName_name";

class CompleteTracker : public TutorialTracker {
  void Track() override {
    // The base goes first, since Complete does nothing until Track has set the tracking flag.
    // Listeners must be in place beforehand: the event is raised inside this call.
    TutorialTracker::Track();
    Complete();
  }
};

class TimerTracker : public TutorialTracker {
 public:
  void Track() override {
    TutorialTracker::Track();
    // Seconds is virtual and asked anew at each Track, so a derived tracker decides the wait at
    // that moment. With the default of 4, Complete is called about four seconds later.
    StartCoroutine(Wait(Seconds()));
  }
  // Ends the wait itself; otherwise it would run out after the stop and still complete the
  // tracker, because the base keeps its tracking flag here.
  void Stop() override { StopAllCoroutines(); }
  void Fields(Archive& a) override { a("timer", _timer); }

 protected:
  virtual float Seconds() const { return _timer; }
  float _timer = 4;

 private:
  engine::Routine Wait(float seconds) {
    co_yield engine::Wait::Seconds(seconds);
    Complete();
  }
};

class RemoteTimerTracker : public TimerTracker {
 public:
  // Replaces the fields of the timer rather than adding to them: content gives "defaultTimer", not
  // "timer", and it lands in the same _timer, which Seconds passes as the default.
  void Fields(Archive& a) override { a("defaultTimer", _timer)("key", _key); }

 private:
  float Seconds() const override {
    return core::ConfigProvider::Config->TutorialConfig.GetFloat(_key, _timer);
  }

  std::string _key = kNoKey;
};

class DebugPressButtonTracker : public TutorialTracker {
 public:
  // Takes the place of the base's OnUpdate, so the key is asked about even when nothing is
  // tracked; Complete ignores a press that comes outside a Track.
  void OnUpdate() override {
    if (engine::TheInput().WentDown(_key)) Complete();
  }
  void Fields(Archive& a) override { a("key", _key); }

 private:
  engine::Key _key = engine::Key::None;
};

// He has looked far enough in enough of the four directions.
class TotalSwipeInputTracker : public TutorialTracker {
 public:
  void Track() override {
    TutorialTracker::Track();
    const TutorialRemoteConfig& config = core::ConfigProvider::Config->TutorialConfig;
    _directionsCount = config.GetInt(_directionsKey, 2);
    _directionsLenghts.fill(config.GetFloat(_lenghtKey, 10));
    // Comes last because it compares with _directionsCount, which must be fresh. A configured
    // count of 0 completes at once, without any look.
    SetCompletedDirections(0);
  }
  void Fields(Archive& a) override { a("directionsKey", _directionsKey)("lenghtKey", _lenghtKey); }

 private:
  enum Direction { kPitchUp, kPitchDown, kYawRight, kYawLeft };

  void Tick() override {
    engine::Vec2 look =
        GamePlayHandler::Instance->PlayerWalkingCamera->CameraLook()->rot * engine::TheClock().DeltaTime();
    Cover(look.x > 0 ? kPitchDown : kPitchUp, std::fabs(look.x));
    Cover(look.y > 0 ? kYawRight : kYawLeft, std::fabs(look.y));
  }
  // Uses up what is left of one direction and counts it on the frame that it runs out. From 10,
  // amounts of 4, 4 and 4 leave 6, 2 and -2, so the third one counts; from then on the early
  // return keeps it from counting twice.
  void Cover(Direction direction, float amount) {
    float& left = _directionsLenghts[direction];
    if (left <= 0) return;
    left -= amount;
    if (left <= 0) SetCompletedDirections(_completedDirections + 1);
  }
  void SetCompletedDirections(int count) {
    _completedDirections = count;
    if (count >= _directionsCount) Complete();
  }

  std::string _directionsKey = kNoKey, _lenghtKey = kNoKey;
  std::array<float, 4> _directionsLenghts{};  // what is left of each
  int _directionsCount = 0, _completedDirections = 0;
};

// Asks about the door's state instead of waiting for an event, so a door that already stands open
// completes it on the first update after Track.
class DoorOpenTracker : public TutorialTracker {
 public:
  void Fields(Archive& a) override { a("door", _door); }

 private:
  void Tick() override {
    if (const auto* door = _door.From(*this); door && door->doorOpen) Complete();
  }

  Named<world::InteractiveDoor> _door;
};

// Waits for an event, to which it listens only while it tracks.
class ListeningTracker : public TutorialTracker {
 public:
  void Track() override {
    TutorialTracker::Track();
    _listening.Clear();
    Listen();
  }
  void Stop() override { _listening.Clear(); }
  void Complete() override {
    // Cleared before the base raises its event: a listener may call Track again from there, and
    // clearing afterwards would drop the new subscription.
    _listening.Clear();
    TutorialTracker::Complete();
  }

 protected:
  // Called by Track once the old subscriptions are gone. What it adds must go into _listening, or
  // Stop and Complete cannot drop it.
  virtual void Listen() = 0;
  core::Subscriptions _listening;
};

class PlayerCollisionTracker : public ListeningTracker {
 public:
  void Fields(Archive& a) override { a("playerCollision", _playerCollision); }

 private:
  void Listen() override {
    auto* provider = _playerCollision.From(*this);
    if (!provider) return;
    // Only a value raised after Track counts; one that was already true is not looked at. The
    // provider raises its event even for an unchanged value, so a repeated true is heard.
    _listening.Add(provider->OnValueChangedEvent, [this](bool isInside) {
      if (isInside) Complete();
    });
  }

  Named<TrackerDataProvider<bool>> _playerCollision;
};

class PlayerInteractionStartTracker : public ListeningTracker {
 public:
  void Fields(Archive& a) override { a("target", _target); }

 private:
  void Listen() override {
    player::CameraRayCast& eyes = *GamePlayHandler::Instance->PlayerWalkingCamera->CameraRayCast();
    _listening.Add(eyes.OnTransformDetectedEvent, [this](Node& seen) {
      // Compares nodes by identity, not by name. A target that cannot be found gives null, which
      // no seen node equals.
      if (&seen == _target.From(*this)) Complete();
    });
  }

  Named<Node> _target;
};

class WeaponPickupTracker : public ListeningTracker {
 public:
  void Fields(Archive& a) override { a("weaponPickup", _weaponPickup); }

 private:
  void Listen() override {
    if (auto* pickup = _weaponPickup.From(*this))
      _listening.Add(pickup->OnCompleted, [this](bool) { Complete(); });
  }

  Named<world::InteractiveWeaponPickup> _weaponPickup;
};

// How fast he turns his view.
class CameraInput_TDP : public TrackerDataProvider<float> {
 public:
  void OnUpdate() override {
    // Raises the event every frame, changed or not, because SetValue does not compare.
    SetValue(GamePlayHandler::Instance->PlayerHandler->GetPlayerInputManager()->CameraInput.Length());
  }
  void OnDisabled() override { SetValue(0); }
};

// Brings its own trigger. Put it below the place that it watches.
class PlayerCollision_TDP : public TrackerDataProvider<bool> {
 public:
  void MakeInnerParts() override {
    GetNode().layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerIgnoreRaycast);
    GetNode().AddComponent<engine::SphereCollider>(_radius, engine::Vec3::Up()).SetTrigger(true);
  }
  void OnTriggerEnter(engine::Collider& other) override {
    if (GamePlayHandler::Instance->PlayerHandler->IsRelatesToPlayer(&world::MoverOf(other))) SetValue(true);
  }
  void Fields(Archive& a) override { a("radius", _radius); }

 private:
  float _radius = 1;  // metres
};

// These objects register their kinds as they are constructed. The text is what content writes as
// "kind", so changing it breaks content that uses the old name.
const PartKind<CompleteTracker> complete("CompleteTracker");
const PartKind<TimerTracker> timer("TimerTracker");
const PartKind<RemoteTimerTracker> remoteTimer("RemoteTimerTracker");
const PartKind<DebugPressButtonTracker> debugKey("DebugPressButtonTracker");
const PartKind<TotalSwipeInputTracker> swipes("TotalSwipeInputTracker");
const PartKind<DoorOpenTracker> doorOpen("DoorOpenTracker");
const PartKind<PlayerCollisionTracker> collision("PlayerCollisionTracker");
const PartKind<PlayerInteractionStartTracker> interaction("PlayerInteractionStartTracker");
const PartKind<WeaponPickupTracker> pickup("WeaponPickupTracker");
const PartKind<CameraInput_TDP> cameraInput("CameraInput_TDP");
const PartKind<PlayerCollision_TDP> playerCollision("PlayerCollision_TDP");

}  // namespace
}  // namespace story
