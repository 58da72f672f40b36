#include "game/npc/people/person_template.h"

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/render/particles.h"
#include "engine/scene/node.h"
#include "game/npc/ai/npc_ai_reaction_extension.h"
#include "game/npc/ai/npc_ai_show_extensions.h"
#include "game/npc/ai/npc_ai_simple_damage_extension.h"
#include "game/npc/ai/npc_ai_world_extensions.h"
#include "game/npc/ai/reactions_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/body_motions.h"
#include "game/npc/model/hand_items.h"
#include "game/npc/model/person.h"
#include "game/npc/proactive/npc_weapons.h"
#include "game/npc/puppet/npc_ai_puppet_extension.h"
#include "game/player/finder/detector_views.h"
#include "game/scene/characters/character_geometric_points_extension.h"
#include "game/scene/characters/face.h"
#include "game/scene/characters/face_model.h"
#include "game/skins/characters/skin_configuration.h"
#include "game/skins/characters/skin_dresser.h"
#include "game/weapons/model/weapon_models.h"

ENGINE_ASSET(npc::PersonTemplate);

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kHeight = 1.8f, kRadius = 0.3f, kAgentRadius = 0.35f, kMass = 75;  // m, kg
constexpr int kFirstItemIdle = 4;

Node& AddWeapon(Skeleton& skeleton, const std::string& name) {
  Node& weapon = AddGrip(skeleton, name);
  weapon.SetActive(false);
  weapon.AddComponent<engine::MeshRenderer>(weapons::WeaponModelOf(name).whole);
  return weapon;
}

void FillHands(NpcBrain& brain, const PersonTemplate& kind, Skeleton& skeleton) {
  if (!kind.meleeWeapon.empty()) brain.combat.meleeWeapon = AddWeapon(skeleton, kind.meleeWeapon);
  if (!kind.rangedWeapon.empty()) {
    brain.combat.rangedWeapon = AddWeapon(skeleton, kind.rangedWeapon);
    brain.combat.rangedAttackPoint = Node::Create("Muzzle", brain.combat.rangedWeapon.Get());
    brain.combat.rangedAttackPoint->SetLocalPosition(weapons::WeaponModelOf(kind.rangedWeapon).muzzle);
  }
  if (!kind.hasHandItems) return;
  for (HandItem item : {HandItem::Phone, HandItem::Drink, HandItem::Newspaper}) {
    brain.show.items[kFirstItemIdle + int(item)] = AddHandItem(skeleton, item);
  }
}

// It blows along the node's y, which the pitch turns.
engine::ParticleSystem& AddParticles(Node& bone, const char* key, Vec3 position, float pitch) {
  Node& node = Node::Create(key, &bone);
  node.SetLocalPose(position, Quat::FromEuler(pitch, 0, 0));
  engine::TheContent().Require<engine::Template>(key).build(node);
  return node.Require<engine::ParticleSystem>();
}

void AddShow(NpcBrain& brain, const PersonTemplate& kind, const Person& person) {
  Node &model = brain.GetNode(), &head = person.skeleton->Get(Bone::Head);
  brain.show.voice = AddVoice(model, *kind.mind);
  brain.show.useHeadLook = true;
  model.AddComponent<NpcLookAt>(brain, head);
  model.AddComponent<NpcAiFootstepExtension>(brain);
  model.AddComponent<NpcAiFunEffectsExtension>(
      AddParticles(person.skeleton->Get(Bone::Hips), "particles/people/fart", {0, -0.08f, -0.14f}, -100),
      AddParticles(head, "particles/people/vomit", {0, 0.05f, 0.14f}, 95));
  if (kind.glowsBeforeAttacks) {
    model.AddComponent<NpcAiAttackTellExtension>(brain, std::vector<engine::MeshRenderer*>{person.renderer});
  }
  Node& top = Node::Create("Top", &head);
  top.SetLocalPosition({0, kHeight - RestPosition(Bone::Head).y, 0});
  model.AddComponent<scene::CharacterGeometricPointsExtension>().topPoint = top;
  scene::Face& face = scene::AddFace(*person.skeleton, *kind.outfit, kind.face);
  face.GetNode().AddComponent<player::FaceBlinking>(face);
}

// A cap as wide as his shoulders belongs to the target that he makes.
void AddHatToHead(const Puppet& puppet, const Outfit& outfit) {
  if (outfit.hat != Hat::Dome) return;
  constexpr Vec3 kSize{0.48f, 0.22f, 0.48f};
  constexpr float kMiddle = 1.81f;
  puppet.Head().GetNode().AddComponent<engine::BoxCollider>(kSize,
                                                            Vec3(0, kMiddle - RestPosition(Bone::Head).y, 0));
}

void AddWeaponRig(NpcBrain& brain, const Person& person) {
  Node &model = brain.GetNode(), &holder = AddGrip(*person.skeleton, "WeaponHolder");
  model.AddComponent<NpcRig>().weaponHolderRig = holder;
  brain.combat.rangedAttackPoint = Node::Create("Muzzle", &holder);
  model.AddComponent<NpcLeftHandIk>(*person.animator, *person.skeleton).palmOffset = kPalm;
}

void AddWardrobe(Node& model, const Person& person) {
  model.AddComponent<skins::SkinConfiguration>();
  auto& dresser = model.AddComponent<skins::SkinDresser>(person);
  scene::Face& face = *model.GetFirstBelow<scene::Face>(true);
  dresser.OnDressed.Add(&face,
                        [&] { face.closedEyesMesh->tint = face.rageMesh->tint = dresser.GetOutfit().skin; });
}

void Build(const PersonTemplate& kind, Node& root) {
  if (!kind.outfit || !kind.mind)
    throw engine::InvalidOperation(kind.Key() + " lacks its outfit or its mind.");
  Node& model = Node::Create("Model", &root);
  float height = kHeight * kind.outfit->height;
  Person person = AddPerson(model, *kind.outfit, kind.motions);
  person.animator->measuresSpeed = false;  // the brain knows when he is only carried
  auto& brain =
      model.AddComponent<NpcBrain>(*kind.mind, AddAgent(model, kAgentRadius, height), *person.animator);
  Puppet& puppet = AddPuppet(root, *person.skeleton, *person.animator, kind.puppet);
  AddHatToHead(puppet, *kind.outfit);
  AddBodyAreas(brain, puppet, kind.puppet);
  FillHands(brain, kind, *person.skeleton);
  AddShow(brain, kind, person);
  if (kind.isProactive) {
    AddWeaponRig(brain, person);
    AddWardrobe(model, person);
  }
  model.AddComponent<NpcAiSimpleDamageExtension>(brain);
  model.AddComponent<NpcAiPuppetExtension>(brain, puppet, &AddCapsule(model, kRadius, height, kMass));
  model.AddComponent<NpcAiInteractionExtension>(brain);
  if (kind.smashes) model.AddComponent<NpcAiDestructibleDestroyerExtension>(brain);
  if (kind.voice) model.AddComponent<NpcAiReactionExtension>(brain, &puppet, *kind.voice);
}

}  // namespace

PersonTemplate::PersonTemplate() : Template([this](Node& root) { Build(*this, root); }) {}

void PersonTemplate::Fields(engine::Archive& a) {
  a("outfit", outfit)("mind", mind)("voice", voice)("motions", motions, engine::MayBeMissing)("face", face);
  a("meleeWeapon", meleeWeapon)("rangedWeapon", rangedWeapon)("hasHandItems", hasHandItems);
  a("isProactive", isProactive)("smashes", smashes)("glowsBeforeAttacks", glowsBeforeAttacks);
  puppet.Fields(a);
}

void PersonTemplate::Check(const std::function<void(std::string)>& report) const {
  if (!outfit) report("has no outfit");
  if (!mind) report("has no mind");
  for (const std::string& weapon : {meleeWeapon, rangedWeapon}) {
    if (!weapon.empty() && !weapons::HasWeaponModel(weapon))
      report("there is no weapon model \"" + weapon + "\"");
  }
}

}  // namespace npc
