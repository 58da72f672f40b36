#include "game/minigames/rampage/gangs/rampage_trigger_view.h"

#include "engine/content/content.h"
#include "engine/feedback/feedback.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/ui/world/world_sign.h"
#include "game/world/interactables/surroundings.h"
#include "game/world/things/things_builder.h"

namespace minigames {

using core::TagsLayers;
using engine::Node;

void RampageTriggerView::Build(Node& node) {
  auto& view = node.AddComponent<RampageTriggerView>();
  view.targetLayer = TagsLayers::MaskOf({TagsLayers::LayerPlayer, TagsLayers::LayerVehicles});
  node.layer = TagsLayers::LayerIndex(TagsLayers::LayerIgnoreRaycast);
  auto& volume = node.AddComponent<engine::BoxCollider>(
      engine::Vec3(2 * kRadius, 3, 2 * kRadius) * engine::Vec3(0.8f, 1, 0.8f), engine::Vec3::Up() * 1.5f);
  volume.SetTrigger(true);
  view.triggerCollider = volume;
  Node& zone = Node::Create("Zone", &node);
  view.zone = zone;
  world::AddPart(zone, "RampageRing", {}, {.shines = true});
  Node& awake = Node::Create("Awake", &zone);
  view.awake = awake;
  Node& veil = world::AddPart(awake, "RampageVeil", {});
  for (auto* renderer : veil.GetBelow<engine::MeshRenderer>(true))
    renderer->tint = engine::Color::Hex(0xFF4A4A, 0.4f);
  Node& skull = world::AddPart(awake, "RampageSkull", {0, 3.5f, 0}, {.shines = true});
  skull.SetLocalScale(engine::Vec3::One() * 1.6f);
  world::KeepTurning(skull);
  node.AddComponent<engine::FeedbackPlayer>("rampage/glow");
}
ENGINE_TEMPLATE("rampage/aura", RampageTriggerView::Build);

void RampageTriggerView::Enable() {
  GetNode().SetActive(true);
  _isActive = true;
  if (!_isLocked) OnEnabledEvent(*this);
}

void RampageTriggerView::Disable() {
  _isActive = false;
  GetNode().SetActive(false);
  if (!_isLocked) OnDisabledEvent(*this);
}

void RampageTriggerView::SetLocked(bool locked) {
  _isLocked = locked;
  triggerCollider->SetEnabled(!locked);
  awake->SetActive(!locked);
  if (locked) {
    if (!_timer)
      _timer = ui::WorldSign::Make(GetNode(), {.icon = "clock", .text = " ", .above = 0.6f, .size = 1.6f});
    OnDisabledEvent(*this);
  } else {
    if (_timer) _timer->GetNode().Destroy();
    _timer.Clear();
    if (_isActive) OnEnabledEvent(*this);
  }
}

void RampageTriggerView::UpdateTimer(int64_t remainingSeconds) {
  if (!_timer || remainingSeconds < 1) return;
  std::string text = core::Ln::Get(core::WordIDs::next_level_title_and_time_mm_ss, remainingSeconds / 60 % 60,
                                   remainingSeconds % 60);
  // The title stands on a line of its own.
  if (const size_t colon = text.find(':'); colon != std::string::npos) {
    const size_t rest = std::min(text.find_first_not_of(' ', colon + 1), text.size());
    text = text.substr(0, text.find_last_not_of(' ', colon - 1) + 1) + "\n" + text.substr(rest);
  }
  _timer->SetText(text);
}

void RampageTriggerView::OnTriggerEnter(engine::Collider& other) {
  // Not when anybody else drives through.
  if (!_isLocked && targetLayer.Contains(other.GetNode().layer) && world::IsMovingPlayer(other))
    OnTriggered(*this);
}

}  // namespace minigames
