#pragma once
// What a character wears: at most one element of each type. Sits on the root of its model.

#include <string>
#include <utility>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/enums.h"

namespace skins {

// A SkinDresser beside it shows them.
class SkinConfiguration : public engine::Component {
 public:
  using Ids = std::vector<std::pair<core::SkinType, std::string>>;  // in the order in which they were put on

  engine::Event<core::SkinType, const std::string&> OnChangedElementEvent;

  const Ids& GetIds() const { return _ids; }
  // The type must be free.
  void AddElementId(core::SkinType type, const std::string& id) {
    _ids.emplace_back(type, id);
    OnChangedElementEvent(type, id);
  }
  void RemoveElementId(core::SkinType type) {
    std::erase_if(_ids, [&](const auto& worn) { return worn.first == type; });
  }

 private:
  Ids _ids;
};

}  // namespace skins
