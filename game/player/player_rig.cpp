/*
 * Builds the walking player's nodes, and the scene objects that work on them. The scene part makes
 * body, eyes, cameras, input and AI target, gathers references to them in a PlayerRig and binds it
 * to the game. The objects further down fetch that rig again: PlayerHandler through BindingsOf,
 * which sorts the nodes into lists by mode, the camera updater for the main camera's brain, and
 * SFXManager for the controller. So the part has to run before those objects are made. Body, eyes
 * and vehicle input start inactive, until a mode shows them.
 */
#include "game/player/player_rig.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/render/cameras/camera.h"
#include "game/core/base/tags_layers.h"
#include "game/core/start/provider_container.h"
#include "game/npc/ai/npc_ai_target_modifier_extension.h"
#include "game/player/camera/aim_assist.h"
#include "game/player/camera/camera_look.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/distant_view.h"
#include "game/player/camera/field_of_view.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/camera/set_camera_reference_position.h"
#include "game/player/camera/sway/camera_headbob.h"
#include "game/player/camera/sway/camera_shake.h"
#include "game/player/camera/sway/headbob_animator.h"
#include "game/player/camera/sway/step_smoother.h"
#include "game/player/grabbing/grabber.h"
#include "game/player/health/collision_damage.h"
#include "game/player/health/damage_manager.h"
#include "game/player/health/player_ai_target.h"
#include "game/player/health/player_damage.h"
#include "game/player/health/player_health.h"
#include "game/player/health/player_respawn.h"
#include "game/player/health/player_respawn_point.h"
#include "game/player/input/keyboard_input.h"
#include "game/player/input/mouse_camera_input.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/input/touch_swipe_input.h"
#include "game/player/movement/climbing.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/crouching.h"
#include "game/player/movement/default_movement.h"
#include "game/player/movement/gravity.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/platform_movement.h"
#include "game/player/movement/player_settings.h"
#include "game/player/movement/player_state.h"
#include "game/player/movement/sliding.h"
#include "game/player/movement/slope_sliding.h"
#include "game/player/player_handler.h"
#include "game/player/player_vehicle_seat_control.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/rigs/rigged_actor.h"
#include "game/player/sounds/footstep_sfx_trigger.h"
#include "game/player/sounds/sfx_manager.h"
#include "game/player/swimming/player_map_limiter.h"
#include "game/player/swimming/player_swim_arms.h"
#include "game/player/swimming/player_swimming.h"
#include "game/player/swimming/player_underwater_view.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/effects/effects_manager_data.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/camera_manual_updater.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/player_record/player_loader.h"
#include "game/state/saved_game/save_machine.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/features/input/vehicle_control_keyboard_view.h"
#include "game/vehicles/physics/camera/vehicle_camera.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"

namespace player {

using core::TagsLayers;
using engine::Node;
using engine::Vec3;

std::vector<engine::Ref<Node>> PlayerRig::WalkerElements() const {
  return {playerController->GetNode(), playerCamera->GetNode(), inputManager->GetNode()};
}

// The order matters in places: the capsule is handed to the NPC target extension, and PlayerDamage
// requires the HealthManager, so both must be there first.
PlayerController& BuildPlayerBody(Node& node, Node& eyes, const PlayerRigSettings& data) {
  node.layer = TagsLayers::LayerIndex(TagsLayers::LayerPlayer);
  auto& controller = node.AddComponent<PlayerController>();
  auto& capsule = node.AddComponent<engine::CharacterCapsule>(data.body.height, data.body.radius);
  capsule.skinWidth = data.body.skinWidth;
  capsule.slopeLimit = data.body.slopeLimit;
  capsule.stepHeight = data.body.stepHeight;
  // People step aside for him.
  engine::Vec3 size(2 * data.body.radius, data.body.height, 2 * data.body.radius);
  // The obstacle is as wide as the capsule: a radius of 0.3 gives a box of 0.6 by 0.6, taken as
  // round.
  node.AddComponent<engine::NavObstacle>(size).isRound = true;
  node.AddComponent<HealthManager>().maxHealth = data.body.maxHealth;
  node.AddComponent<PlayerDamage>(node.Require<HealthManager>());
  node.AddComponent<npc::NpcAiTargetModifierExtension>(capsule);
  node.AddComponent<PlayerState>();
  auto& collisions = node.AddComponent<Collisions>();
  // He can stand on more than the ground layers: default things, loose dynamic ones and vehicles
  // count as well.
  collisions.groundLayer = engine::LayerMask(
      TagsLayers::GetGroundLayers() |
      TagsLayers::MaskOf({TagsLayers::LayerDefault, TagsLayers::LayerDynamics, TagsLayers::LayerVehicles}));
  // His own body, the things in his hands and his arms must not stop him, and water must let him
  // in.
  collisions.ignoredLayers =
      engine::LayerMask(TagsLayers::MaskOf({TagsLayers::LayerPlayer, TagsLayers::LayerFpsItems,
                                            TagsLayers::LayerFpsArms, TagsLayers::LayerWater}));
  node.AddComponent<DefaultMovement>(data.walking);
  node.AddComponent<Gravity>().gravityForce = data.body.gravity;
  node.AddComponent<Jumping>(data.jumping);
  node.AddComponent<Crouching>(data.crouching);
  node.AddComponent<Sliding>(data.sliding);
  node.AddComponent<SlopeSliding>();
  node.AddComponent<PlatformMovement>();
  node.AddComponent<PlayerSwimming>(data.swimming);
  // With an empty layer mask there is nothing to climb, and the component is left out. Code that
  // looks for Climbing on this node has to expect none.
  if (data.climbing.climbingLayerMask.mask != 0) node.AddComponent<Climbing>(data.climbing);
  // The eyes are a node of their own, not a child of the body, so this component is given a
  // reference to them.
  node.AddComponent<SetCameraReferencePosition>().cameraReference = eyes;
  node.AddComponent<DamageManager>(data.falling);
  node.AddComponent<CollisionDamage>(data.knocks);
  node.AddComponent<PlayerRespawn>();
  return controller;
}

namespace {

constexpr Vec3 kArmsLength(0.15f, -0.05f, 0.75f);  // m

// With a wall before him he bends his arm.
class SelfieCamera : public engine::VirtualCamera {
 public:
  // Casts a small ball from the eyes to where the phone would be with the arm stretched, and
  // shortens the arm to the share of the way that is free. The arm bends at once but stretches
  // smoothly.
  void Advance(float seconds) override {
    constexpr float kRoom = 0.12f, kBendTime = 0.1f;  // m, s
    // The parent is the Look node, so the arm follows where he looks, up and down too.
    const Node& eyes = *GetNode().Parent();
    engine::Hit wall;
    const bool isNear =
        engine::ThePhysics().SphereCast(eyes.Position(), kRoom, eyes.ToWorld(kArmsLength) - eyes.Position(),
                                        kArmsLength.Length(), TagsLayers::WorldLayers, &wall);
    // The full arm is about 0.77 m, so a wall met after 0.38 m gives a share of about 0.5.
    const float share = isNear ? wall.distance / kArmsLength.Length() : 1;
    // The exponential makes the pace independent of the frame rate: about 63 % of the remaining
    // way in 0.1 s, whether in one step or in ten.
    _reach = engine::Lerp(_reach, share, 1 - std::exp(-seconds / kBendTime));
    // The smaller of the two wins. If the share falls from 1 to 0.5 within a frame of 1/60 s, the
    // eased value is still about 0.92, and the phone would be in the wall; so 0.5 counts at once.
    // When the wall is gone, the eased value is the smaller one and leads the arm out.
    GetNode().SetLocalPosition(kArmsLength * std::min(_reach, share));
  }

 private:
  float _reach = 1;
};

// The phone at arm's length, looking back at his figure, whose head is where his eyes are.
void BuildSelfie(PlayerWalkingCamera& camera, Node& look) {
  // The stand is lowered by this much under the eyes, which brings the figure's head up to them.
  // Another figure needs another height.
  constexpr float kEyeHeight = 1.65f;  // of the figure
  auto add = [](const char* name, Node& parent, engine::Vec3 place) -> Node& {
    Node& node = Node::Create(name, &parent);
    node.SetLocalPosition(place);
    return node;
  };
  Node& phone = add("Selfie camera", look, kArmsLength);
  // Off from the start, so the selfie camera does not compete with the one in the head.
  phone.SetActive(false);
  // Half a turn, so that it looks back at him and not ahead.
  phone.SetLocalRotation(engine::Quat::Yaw(180));
  camera.phoneCamera = phone.AddComponent<SelfieCamera>();

  // It hangs on the pivot and not on Look: the figure turns with him, but does not tip over when
  // he looks up or down.
  Node& stand = add("Selfie stand", camera.GetNode(), {0, -kEyeHeight, 0});
  auto& rig = stand.AddComponent<RigUniversal>();
  rig.pivot = stand;
  rig.isVelocityRequired = true;
  rig.loopIndex = RiggedActor::Idle;
  rig.rigHeadSettings = {phone, 1};
  // The hand's goal is under Look like the phone and equally far ahead, 0.2 m to the right and
  // 0.25 m lower, so both nod together. It keeps its place when the arm bends, as only the phone
  // is moved.
  rig.rigSettings.items = {{RigEffector::RightHand, add("Selfie hand", look, {0.35f, -0.3f, 0.75f})}};
  camera.selfieRig = rig;
}

// Pivot (stands at the eyes, turns with the body) > Look (nods) > Head (bobs) and is what one sees through.
PlayerWalkingCamera& BuildEyes(Node& pivot, const ViewSettings& data) {
  // Collects the parts made below, so that others reach them through this one component.
  auto& camera = pivot.AddComponent<PlayerWalkingCamera>();
  Node& look = Node::Create("Look", &pivot);
  look.AddComponent<StepSmoother>(data.stepSmoothing);
  camera.cameraLook = look.AddComponent<CameraLook>();
  // The ray starts from Look, above the bobbing Head, so what he points at does not sway with his
  // steps.
  auto& ray = look.AddComponent<CameraRayCast>();
  ray.interactDistance = data.interactDistance;
  ray.rayRange = data.rayRange;
  ray.raycastIgnoredLayers = engine::LayerMask(data.raycastIgnoredLayers.mask);
  camera.cameraRayCast = ray;
  camera.grabber = look.AddComponent<Grabber>();
  camera.cameraAimAssist = look.AddComponent<AimAssist>(data.aimAssistRadius);
  camera.cameraFieldOfView = look.AddComponent<FieldOfView>();
  Node& head = Node::Create("Head", &look);
  head.AddComponent<HeadbobAnimator>(data);
  head.AddComponent<CameraHeadbob>();
  camera.footstepSfxTrigger = head.AddComponent<FootstepSFXTrigger>();
  // The camera sits on the lowest node and thus gets turn, nod and bob together.
  auto& eye = head.AddComponent<engine::VirtualCamera>();
  eye.fieldOfView = data.fieldOfView;
  camera.headCamera = eye;
  camera.swimArms = PlayerSwimArms::Build(head);
  camera.underwaterView = head.AddComponent<PlayerUnderwaterView>();
  BuildSelfie(camera, look);
  return camera;
}

InputManager& BuildInput(Node& node) {
  auto& input = node.AddComponent<InputManager>();
  // Each source has its own child node under the one that both walking and ragdoll modes keep on.
  Node::Create("Keys", &node).AddComponent<KeyboardInput>();
  Node::Create("Mouse", &node).AddComponent<MouseCameraInput>();
  Node::Create("Swipe", &node).AddComponent<TouchSwipeInput>();
  return input;
}

vehicles::PlayerVehicleInput& BuildVehicleInput(Node& node) {
  // Switched off before anything is added, so the driving controls sleep until driving mode shows
  // this node.
  node.SetActive(false);
  node.AddComponent<vehicles::VehicleControlKeyboardView>();
  return node.AddComponent<vehicles::PlayerVehicleInput>();
}

const scene::ScenePart part("Player", [](scene::SceneBuild& build) {
  auto& data = engine::TheContent().Require<PlayerRigSettings>("settings/player_rig");
  const world::Place& start = build.start;
  // The start is a point on the ground, but the capsule's position is its middle. A height of 1.8
  // and a skin of 0.08 put it 0.98 above the ground.
  Vec3 place = start.position + Vec3::Up() * (data.body.height / 2 + data.body.skinWidth);
  engine::Quat facing = engine::Quat::Yaw(start.yaw);

  Node& body = build.Add("Player");
  Node& eyes = build.Add("PlayerEyes");
  Node& pivot = build.Add("PlayerCamera");
  // Asleep before the components are added, so that none of them wakes half built.
  body.SetActive(false);
  pivot.SetActive(false);
  for (Node* node : {&body, &eyes, &pivot}) node->SetPose(place, facing);

  Node& screen = build.Add("MainCamera");
  screen.tag = TagsLayers::TagMainCamera;
  // Only a first pose, at the top of the capsule: 1.88 above the ground with the same numbers.
  screen.SetPose(place + Vec3::Up() * (data.body.height / 2), facing);
  auto& camera = screen.AddComponent<engine::Camera>();
  // Takes one bit out of the mask: for layer 5 that is the value 32. Things on the showcase layer
  // are thus not drawn by this camera.
  camera.layers &= ~(1u << core::TagsLayers::GetShowcaseLayer());
  camera.near = data.view.near;
  camera.fieldOfView = data.view.fieldOfView;
  // The camera updater at the end of the file looks for this brain on the main camera's node.
  screen.AddComponent<engine::CameraBrain>();
  screen.AddComponent<CameraShake>();

  auto& voice = build.Add("PlayerVoice").AddComponent<engine::AudioSource>();
  voice.group = engine::TheContent().Find<engine::MixerGroup>("mixer/player");

  PlayerRig rig;
  rig.playerController = BuildPlayerBody(body, eyes, data);
  rig.playerCamera = BuildEyes(pivot, data.view);
  // Needs the head camera, so it can only come after BuildEyes.
  screen.AddComponent<DistantView>(*rig.playerCamera->headCamera);
  rig.inputManager = BuildInput(build.Add("PlayerInput"));
  rig.camera = camera;
  Node& aim = build.Add("PlayerAITarget");
  aim.layer = TagsLayers::LayerIndex(TagsLayers::LayerPlayerAI);
  rig.playerAITarget = aim.AddComponent<PlayerAITarget>();
  rig.vehicleCamera = vehicles::VehicleCamera::Create(build.scene);
  rig.vehicleController = BuildVehicleInput(build.Add("PlayerVehicleInput"));
  // The rig is bound once all its references are set, as the scene objects below read them from
  // there.
  build.game.Bind(rig);
  build.game.Bind(FpsSfxBindings{voice});
  build.view.SetFocus(screen);
});

// Sorts the rig's nodes by mode for PlayerHandler::EnablePlayerElements.
PlayerBindings BindingsOf(const PlayerRig& rig) {
  // These initializers must keep the order in which PlayerBindings declares its members, or it
  // does not compile.
  PlayerBindings bindings{.camera = rig.camera,
                          .playerController = rig.playerController,
                          .playerCamera = rig.playerCamera->GetNode(),
                          .inputManager = rig.inputManager,
                          .playerAITarget = rig.playerAITarget,
                          .vehicleCamera = rig.vehicleCamera,
                          .vehicleController = rig.vehicleController};
  // The full list starts with the three walker nodes and gets the two of the car below, five in
  // all. Only what is in it is ever switched off by a change of mode, so a node added to another
  // list must be here too.
  bindings.playerAllElements = bindings.playerWalkerElements = rig.WalkerElements();
  bindings.playerCarElements = {rig.vehicleCamera->GetNode(), rig.vehicleController->GetNode()};
  // Already in the full list, since the input belongs to walking as well.
  bindings.playerRagdollElements = {rig.inputManager->GetNode()};
  for (auto& element : bindings.playerCarElements) bindings.playerAllElements.push_back(element);
  return bindings;
}

// Made in two steps: first from the bindings and settings alone, then linked with the other
// objects.
const scene::SceneObject<PlayerHandler> playerHandler(
    "PlayerHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<PlayerHandler>(BindingsOf(game.Bindings<PlayerRig>()),
                                             *game.Data->playerManagerData);
    },
    [](scene::GamePlayHandler& game, PlayerHandler& self) {
      // Most links are references from pointers that are followed here unchecked, so those objects
      // must exist before this step runs.
      PlayerHandler::Links links{*game.Machine,
                                 *game.PlayerMachine,
                                 *game.Find<state::PlayerLoader>(),
                                 *game.ProviderContainer->PlayerProvider,
                                 *game.SaveMachine->PlayerStorage,
                                 *game.Find<PlayerVehicleSeatControl>(),
                                 *game.PlayerModelHandler};
      // Gathered once; FindRespawnPoint then searches this list and not the scene.
      for (auto* point : scene::GameObjects::GetSceneObjects<PlayerRespawnPoint>()) {
        links.respawnPoints.emplace_back(point);
      }
      links.effects = game.Data->effectsManagerData->effectEvent;
      links.mapLimiter = game.Find<PlayerMapLimiter>();
      links.waterEffects = game.Data->WaterEffectsConfig;
      // The address of the handler's own event is passed on, so it is valid only as long as the
      // damage handler lives.
      links.explosions = &game.DamageHandler->OnExplosionEvent;
      self.Init(std::move(links));
    },
    &scene::GamePlayHandler::PlayerHandler);

// Has no second step, since the brain is all it needs.
const scene::SceneObject<scene::CameraManualUpdater> cameraUpdater(
    "CameraManualUpdater",
    [](scene::GamePlayHandler& game) {
      auto* brain = game.Bindings<PlayerRig>().camera->GetNode().GetComponent<engine::CameraBrain>();
      return std::make_unique<scene::CameraManualUpdater>(brain);
    },
    nullptr, &scene::GamePlayHandler::CameraManualUpdater);

// The voice comes from its own binding at creation, the controller from the rig in the second
// step.
const scene::SceneObject<SFXManager> sounds(
    "SFXManager",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<SFXManager>(game.Bindings<FpsSfxBindings>(), game.Data->fpsSfxManagerData);
    },
    [](scene::GamePlayHandler& game, SFXManager& self) {
      self.Init(game.Bindings<PlayerRig>().playerController.Get());
    },
    &scene::GamePlayHandler::SFXManager);

}  // namespace
}  // namespace player
