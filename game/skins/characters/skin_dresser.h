#pragma once
// Shows what the SkinConfiguration beside it says: puts a person onto its node as soon as there is something to
// wear, and other clothes onto him whenever that changes.

#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/npc/model/outfit.h"
#include "game/npc/model/person.h"

namespace skins {

class SkinConfiguration;

// The outfit that is put together from the worn elements.
void WearElements(const SkinConfiguration& worn, npc::Outfit& outfit);

class SkinDresser : public engine::Component {
 public:
  void OnCreated() override;
  void OnUpdate() override;

 private:
  void OnChanged(core::SkinType, const std::string&) { _isStale = true; }

  SkinConfiguration* _worn = nullptr;  // beside it
  npc::Person _person;
  bool _isStale = false;
};

}  // namespace skins
