#pragma once
// What a body that is no person is made of, when a brain moves it: a pet, a guard, a giant, a boss
// (content/beasts/templates.json). Its UnitSettings name it as their "template", and a HumanBotUnit commands it like
// anybody else. npc_parts.h shows the nodes that it makes.
//
//   "npc/hen": { "body": "beasts/hen", "mind": "minds/hen" }
//
// Its model's scale may be changed at any time: limbs, hit point and reach of the feet follow.

#include "engine/content/content.h"
#include "game/core/base/forward.h"
#include "game/npc/people/npc_parts.h"

namespace npc {

class BeastSoundsSettings;
class BodyRecipe;
struct MadeBody;

class BeastTemplate : public engine::Template {
 public:
  BeastTemplate();

  const BodyRecipe* body = nullptr;
  const BrainSettings* mind = nullptr;
  PuppetSettings puppet;
  float mass = 75;        // kg, of what others bump into
  float agentRadius = 0;  // m; 0: half its width
  bool smashes = false;   // fences and the like that are in its way
  bool glowsBeforeAttacks = false;
  const BeastSoundsSettings* sounds = nullptr;
  core::WordIDs title = core::kEmptyWord;  // above its head; without one nothing hangs there

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 protected:
  // What touches the world: limbs that can be shot, and a capsule. A feature's own kind of beast may have others, and
  // adds its parts here.
  virtual void AddBody(engine::Node& root, NpcBrain& brain, const MadeBody& made) const;

 private:
  void Build(engine::Node& root) const;
};

}  // namespace npc
