#pragma once
// What a person who walks by himself is made of (content/people/templates.json); his UnitSettings name it as their
// "template". npc_parts.h shows the nodes that it makes.

#include <string>

#include "engine/content/content.h"
#include "game/core/base/enums.h"
#include "game/npc/people/npc_parts.h"

namespace npc {

class BodyMotions;
class BrainSettings;
class Outfit;
class ReactionsSettings;

class PersonTemplate : public engine::Template {
 public:
  PersonTemplate();

  const Outfit* outfit = nullptr;
  const BrainSettings* mind = nullptr;
  const ReactionsSettings* voice = nullptr;  // none: he says nothing
  const BodyMotions* motions = nullptr;      // none: those of everybody
  core::FaceType face = core::FaceType::Universal;
  std::string meleeWeapon, rangedWeapon;  // names of weapon models; empty: his fists, or nothing
  bool hasHandItems = false;              // a phone, a drink and a newspaper for the idles 4 to 6
  bool isProactive = false;               // he is dressed in skin elements, and is handed his weapons
  bool smashes = false;                   // fences and the like that are in his way
  bool glowsBeforeAttacks = false;        // has the attack tell of a boss
  PuppetSettings puppet;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace npc
