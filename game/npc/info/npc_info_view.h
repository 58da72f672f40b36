#pragma once
// The panel over somebody's head that makes him look like another player. The template "npc/info" makes one.

#include <optional>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/npc/info/npc_info_provider.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
namespace ui {
class AnimatedSlider;
}

namespace npc {

class NpcInfoView : public engine::Component {
 public:
  engine::Ref<engine::Image> countrySprite;  // may be missing
  engine::Ref<engine::Label> nicknameText;
  engine::Ref<ui::AnimatedSlider> healthSlider;
};

// A component on or below somebody's model that changes his panel. What it leaves empty stays as usual.
class INpcInfoOverrider {
 public:
  virtual ~INpcInfoOverrider() = default;
  virtual bool DisableInfoView() const { return false; }
  virtual engine::Node* InfoParent() const { return nullptr; }  // the panel sits right on it
  virtual core::TemplateReference Template() const { return {}; }
  virtual std::optional<npc::NpcInfoData> NpcInfoData() const { return std::nullopt; }
};

}  // namespace npc
