#pragma once
// Shows what the SkinConfiguration beside it says: puts a person onto its node as soon as there is something to
// wear, and other clothes onto him whenever that changes.

#include "engine/base/event.h"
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
  // The head with its hair, hat, mask and glasses: in the one mesh, or in a second that can be hidden.
  enum class HeadThings { Together, Apart };
  explicit SkinDresser(HeadThings headThings = HeadThings::Together) : _headThings(headThings) {}
  // For a person who stands on its node already.
  explicit SkinDresser(const npc::Person& person) : _headThings(HeadThings::Together), _person(person) {}

  engine::Event<> OnDressed;
  void Dress();  // now, instead of in its next frame; the first time its node must be active
  const npc::Outfit& GetOutfit() const { return _outfit; }
  const npc::Person& GetPerson() const { return _person; }
  engine::SkinnedRenderer* HeadThingsRenderer() const { return _headThingsRenderer; }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  void OnChanged(core::SkinType, const std::string&) { _isStale = true; }

  SkinConfiguration* _worn = nullptr;  // beside it
  const HeadThings _headThings;
  npc::Outfit _outfit;
  npc::Person _person;
  engine::SkinnedRenderer* _headThingsRenderer = nullptr;
  bool _isStale = false;
};

}  // namespace skins
