/*
 * Shows the health of the boss as a bar above its body and as a mark on the radar, and builds both
 * onto the body. AddBody makes the parts and hands them to the view, which starts hidden; the boss
 * controller later calls Init, SetHealth and Show on it. The view checks the slider, the bar and
 * the radar mark before use, so it also works without them.
 */
#include "game/adventures/verity/boss/verity_boss_view.h"

#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"
#include "game/adventures/verity/creature/verity_radar_target.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/word_ids.h"
#include "game/npc/beasts/body_recipe.h"
#include "game/npc/brain/npc_brain.h"
#include "game/ui/widgets/animated_slider.h"
#include "game/ui/world/camera_faced_sticker.h"

ENGINE_ASSET(adventures::VerityBossTemplate);

namespace adventures {

using engine::Node;

void VerityBossView::Init(int maxHealth) {
  _maxHealth = maxHealth;
  if (healthSlider) healthSlider->InitValue(1);
}

void VerityBossView::SetHealth(int health) {
  // The slider takes a share from 0 to 1: 30 of 120 gives 0.25. Before Init the maximum is 0, and
  // the test avoids dividing by it.
  if (healthSlider) healthSlider->SetValue(_maxHealth < 1 ? 0 : float(health) / float(_maxHealth));
}

void VerityBossView::SetVisible(bool visible) {
  if (root) root->SetActive(visible);
  if (radarTarget) radarTarget->SetVisible(visible);
}

void VerityBossTemplate::AddBody(Node& parent, npc::NpcBrain& brain, const npc::MadeBody& made) const {
  constexpr float kAbove = 1.1f, kUnit = 0.009f;  // m
  // The body has to come first, since the view, the radar mark and the bar are added to the node
  // it belongs to.
  BeastTemplate::AddBody(parent, brain, made);
  Node& model = brain.GetNode();
  Node& bar = Node::Create("Health", &model);
  auto& view = model.AddComponent<VerityBossView>();
  view.radarTarget = model.AddComponent<VerityRadarTarget>(VerityRadarState::KillMonster);
  view.root = bar;
  view.music = model.AddComponent<engine::FeedbackPlayer>("verity/boss_music");
  auto& sticker = bar.AddComponent<ui::CameraFacedSticker>();
  sticker.startTarget = model;
  // Measured from the height of this body: one 3 m tall carries its bar at 4.1 m.
  sticker.offset = made.size.y + kAbove;
  ui::FacingSheet("Sheet", 360, 110, kUnit)
      .With(engine::make::Column(4)
                .Fill()
                .Across(engine::LayoutGroup::Align::Center)
                .With(core::pieces::Word(core::WordIDs::pet_verity, "hud"),
                      core::pieces::Gauge("Health", "heart", "danger", 340, 36)
                          .Component<ui::AnimatedSlider>()
                          .Keep(view.healthSlider)))
      .Build(bar);
  view.Hide();
}

}  // namespace adventures
