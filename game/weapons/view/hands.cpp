// The player's hands as they stand in the scene, below his eyes:
//
//   Hands (bobs) > Items (dips) > an item (aims; at the muzzle) > Sway (at the grip) > Motions > Weapon > ...
//
// Motions move "Weapon" as a whole, and below it "Right hand", "Left hand" and the parts of its model.

#include "engine/anim/motion_player.h"
#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/model/figure.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_rig.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/weapons/kit/gun.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/item_settings.h"
#include "game/weapons/kit/melee.h"
#include "game/weapons/kit/weapon_animator_events.h"
#include "game/weapons/model/weapon_models.h"
#include "game/weapons/special/coins/coin_throwing.h"
#include "game/weapons/special/mines/remote_mine_throwing.h"
#include "game/weapons/view/first_person_aim.h"
#include "game/weapons/view/first_person_item_headbob.h"
#include "game/weapons/view/hands_camera.h"
#include "game/weapons/view/held_item_data.h"

namespace weapons {
namespace {

using engine::Node;
using engine::Quat;
using engine::Vec3;

// Melee items have their node here instead of at a muzzle.
constexpr Vec3 kMeleeOrigin(0, 0, 0.25f);  // ahead of the eyes, yet never beyond a wall
constexpr float kReach = 1.3f;             // m

Node& AddNode(Node& parent, const char* name, Vec3 position = {}, const Quat& rotation = {}) {
  Node& node = Node::Create(name, &parent);
  node.SetLocalPose(position, rotation);
  return node;
}

// Makes the nodes and components of one held item. It keeps references to the data and the model,
// so it is meant to be used at once, with a single call of Build.
class ItemBuilder {
 public:
  // The item's node is put at the muzzle: the grip's position plus the turned offset from grip to
  // muzzle. With the grip at (0.17, -0.2, 0.42), no rotation and a muzzle at (0, 0.05, 0.3), that
  // gives (0.17, -0.15, 0.72).
  ItemBuilder(Node& items, const HandsData& hands, const HeldItemData& data)
      : _hands(hands),
        _data(data),
        _model(WeaponModelOf(data.model)),
        _turn(Quat::FromEuler(data.rotation)),
        _origin(data.kind == HeldKind::Melee ? kMeleeOrigin : data.position + _turn * _model.muzzle),
        _item(AddNode(items, data.model.c_str(), _origin)) {}

  void Build(state::InventoryObject* inventory) {
    // Switched off before it gets its first component; nothing in Build switches it on again.
    _item.SetActive(false);
    // Undoes the offset to the origin, so that the sway turns about the grip. In the example of
    // the constructor this is (0, -0.05, -0.3), which leads back to data.position.
    Node& sway = AddNode(_item, "Sway", _data.position - _origin);
    sway.AddComponent<FirstPersonSway>(_hands.sway);
    Node& motions = AddNode(sway, "Motions");
    motions.AddComponent<engine::MotionPlayer>(_data.motions);
    motions.AddComponent<WeaponAnimatorEvents>();
    Node& weapon = AddNode(motions, "Weapon");
    // The rotation of the data sits here, below the nodes that motions move, so a motion of
    // "Weapon" does not have to allow for it. It has to be set before AddWeapon, whose helpers
    // hang the flash, projectile and detonator on it.
    _held = &AddNode(weapon, "Held", {}, _turn);
    AddParts(*_held, _model);

    auto& settings = _item.AddComponent<ItemSettings>();
    settings.item = _data.item;
    settings.playerInventory = inventory;
    settings.rightArm = AddHand(weapon, _model.right, false);
    if (_model.left) settings.leftArm = AddHand(weapon, *_model.left, true);
    // Has to come before AddWeapon, because the aim must stand before the weapon on the node.
    if (_data.item->canAim) AddAim();
    AddWeapon();
  }

 private:
  static void AddParts(Node& parent, const WeaponModel& model) {
    for (const WeaponModel::Part& part : model.parts) {
      // The node stands at the part's pivot and the renderer is told the same point, so a motion
      // that rotates the node turns the part about its pivot.
      auto& renderer =
          AddNode(parent, part.name.c_str(), part.pivot).AddComponent<engine::MeshRenderer>(part.model);
      renderer.castsShadow = false;
      renderer.pivot = part.pivot;
    }
  }

  // The forearm runs from the elbow to the grip, and is rolled so that the fingers close round it.
  Node& AddHand(Node& weapon, const Grip& grip, bool isLeft) const {
    // Both points are relative to the grip of the weapon, the origin of "Weapon". The elbow is
    // given from the eyes, so data.position is taken off: the default right elbow becomes (0.16,
    // -0.22, -0.47) for the default position.
    Vec3 at = _turn * grip.at, elbow = (isLeft ? _hands.leftElbow : _hands.rightElbow) - _data.position;
    // The thumb's direction is mirrored for the right hand, so that one formula serves both. It
    // must not be parallel to the forearm, or the cross product below is zero and gives no up
    // direction.
    Vec3 along = (at - elbow).Normalized(), across = _turn * (isLeft ? grip.thumb : -grip.thumb);
    Quat rotation = Quat::LookRotation(along, Vec3::Cross(along, across));
    Node& hand = AddNode(weapon, isLeft ? "Left hand" : "Right hand", at);
    // Moves the arm back by its own turned grip point, which puts that point exactly on the hand's
    // node. Motions can then turn the hand about the place where it holds the weapon.
    return AddNode(hand, "Arm", -(rotation * npc::kFirstPersonGrip), rotation);
  }

  void AddAim() const {
    auto& aim = _item.AddComponent<FirstPersonAim>();
    aim.aimFieldOfView = _data.aimFieldOfView;
    aim.aimSensitivityMultiplier = _data.aimSensitivityMultiplier;
    // This is where the muzzle goes, since the item's node stands there. With no rotation, a
    // muzzle at (0, 0.05, 0.3), a sight at (0, 0.1, 0) and a distance of 0.25, it is (0, -0.05,
    // 0.55), and the sight ends up at (0, 0, 0.25), straight before the eye.
    aim.aimPosition = Vec3::Forward() * _data.aimDistance + _model.muzzle - _model.sight;
  }

  void AddWeapon() const {
    if (_data.kind == HeldKind::CoinThrowing) {
      _item.AddComponent<CoinWeaponStats>();
    } else {
      _item.AddComponent<WeaponStats>();
    }
    // There is no default case: a new HeldKind without a case here would get its stats but no
    // weapon.
    switch (_data.kind) {
      case HeldKind::Melee:
        _item.AddComponent<Melee>();
        break;
      case HeldKind::Gun:
        _item.AddComponent<Gun>().MuzzleFlash = AddMuzzleFlash();
        break;
      case HeldKind::Throwing:
        _item.AddComponent<Throwing>().throwable = AddThrowable<Throwable>();
        break;
      case HeldKind::CoinThrowing:
        _item.AddComponent<CoinThrowing>().throwable = AddThrowable<CoinThrowable>();
        break;
      case HeldKind::RemoteMineThrowing:
        AddRemoteMine();
        break;
    }
  }

  engine::ParticleSystem* AddMuzzleFlash() const {
    if (!_data.muzzleFlash) return nullptr;
    // Turned by 90 degrees about x, so that the y axis of the effect points along the barrel.
    Node& flash = AddNode(*_held, "Muzzle flash", _model.muzzle, Quat::FromEuler(90, 0, 0));
    _data.muzzleFlash->build(flash);
    return flash.GetFirstBelow<engine::ParticleSystem>(true);
  }

  template <class T>
  T& AddThrowable() const {
    return AddNode(*_held, "Projectile", _model.muzzle).AddComponent<T>(_data.projectile);
  }

  void AddRemoteMine() const {
    auto& weapon = _item.AddComponent<RemoteMineThrowing>();
    weapon.throwable = AddThrowable<RemoteMineThrowable>();
    // The mine and the detonator are separate nodes under "Held", each handed to the weapon as a
    // hand of its own.
    weapon.mineHand = weapon.throwable->GetNode();
    Node& hand = AddNode(*_held, "Detonator", _model.right.at);
    AddParts(hand, WeaponModelOf("detonator"));
    hand.AddComponent<engine::MotionPlayer>(_hands.detonator);
    weapon.detonator = hand.AddComponent<RemoteMineDetonator>();
    weapon.detonatorHand = hand;
    weapon.mineButtonIcon = engine::FindSprite("throw");
    weapon.detonatorButtonIcon = engine::FindSprite("weapons/detonate");
  }

  // Members are initialised in the order they are declared here: _origin needs _data, _model and
  // _turn, and _item needs _origin. Do not reorder them.
  const HandsData& _hands;
  const HeldItemData& _data;
  const WeaponModel& _model;
  const Quat _turn;
  const Vec3 _origin;
  Node& _item;
  Node* _held = nullptr;
};

// Coins that he has shot come back when they lie in it.
void AddReach(Node& body) {
  // Hangs on the body and not on the head, so it does not tilt with the view, and the layer given
  // to the hands at the end does not touch it.
  Node& reach = AddNode(body, "Reach", {0, -0.3f, 0});
  reach.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerPlayerAI);
  reach.AddComponent<engine::SphereCollider>(kReach).SetTrigger(true);
}

const scene::ScenePart part("Hands", [](scene::SceneBuild& build) {
  engine::Content& content = engine::TheContent();
  const auto& data = content.Require<HandsData>("weapons/hands");
  const auto& rig = build.game.Bindings<player::PlayerRig>();
  player::PlayerWalkingCamera& eyes = *rig.playerCamera;
  Node& head = eyes.headCamera->GetNode();
  AddNode(head, "Hands camera").AddComponent<HandsCamera>(*eyes.headCamera, data.narrowestView);
  // The world's camera stops drawing these layers, as the hands camera draws them; otherwise the
  // arms would appear twice.
  rig.camera->layers &= ~HandsCamera::Layers();
  AddReach(rig.playerController->GetNode());

  Node& hands = AddNode(head, "Hands");
  hands.AddComponent<engine::MotionPlayer>(data.headbob);
  eyes.firstPersonItemHeadbob = hands.AddComponent<FirstPersonItemHeadbob>(*rig.playerController);

  Node& items = AddNode(hands, "Items");
  auto& manager = items.AddComponent<ItemManager>();
  manager.itemSwitchAnimation = data.itemSwitchAnimation;
  manager.switchThreshhold = data.switchThreshhold;
  manager.audioSource = items.AddComponent<engine::AudioSource>();
  manager.audioSource->group = content.Find<engine::MixerGroup>("mixer/player");
  eyes.itemManager = manager;

  auto& inventory = content.Require<state::InventoryObject>("inventory/player");
  for (const HeldItemData& item : data.items) ItemBuilder(items, data, item).Build(&inventory);
  // Comes last because it reaches only the nodes that exist by now, so all items must have been
  // built.
  hands.SetLayerOfAll(core::TagsLayers::LayerIndex(core::TagsLayers::LayerFpsItems));
});

}  // namespace
}  // namespace weapons
