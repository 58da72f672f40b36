#pragma once
// What Verity has become: a giant whose health hangs above its crown.

#include "engine/scene/component.h"
#include "game/npc/beasts/beast_template.h"

namespace engine {
class FeedbackPlayer;
}
namespace ui {
class AnimatedSlider;
}

namespace adventures {

class VerityRadarTarget;

class VerityBossView : public engine::Component {
 public:
  engine::Ref<ui::AnimatedSlider> healthSlider;
  engine::Ref<engine::Node> root;  // the whole bar
  engine::Ref<VerityRadarTarget> radarTarget;
  engine::Ref<engine::FeedbackPlayer> music;  // while it fights

  void Init(int maxHealth);  // full
  void SetHealth(int health);
  void Show() { SetVisible(true); }
  void Hide() { SetVisible(false); }

 private:
  void SetVisible(bool visible);
  int _maxHealth = 0;
};

class VerityBossTemplate : public npc::BeastTemplate {
 protected:
  void AddBody(engine::Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const override;
};

}  // namespace adventures
