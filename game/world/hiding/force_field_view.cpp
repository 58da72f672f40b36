/*
 * Builds the shape and label of a force field and keeps the label turned along the line from the
 * viewer. The templates make the nodes; Init then places them by the settings, and OnLateUpdate
 * turns the label each frame but checks its distance only at intervals.
 */
#include "game/world/hiding/force_field_view.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/base/tags_layers.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/world/hiding/hiding_activities_config.h"

namespace world {

using engine::Node;
using engine::Quat;
using engine::Vec3;

void ForceFieldView::Init(const Quat& baseRotation, const ForceFieldsSettings& settings, int unlockLevel,
                          Node* lookTarget) {
  // The offsets are given as seen from the place, so its rotation is applied to each of them here.
  Vec3 middle = baseRotation * settings.positionOffset;
  viewTransform->SetLocalPose(middle, baseRotation * Quat::FromEuler(settings.rotation));
  // The template's shape measures one metre, so the size in the settings is its size in metres.
  viewTransform->SetLocalScale(settings.size);
  _isTextVisibleByLevel = unlockLevel != 0;
  // From here on OnLateUpdate leaves the label's state alone, so it stays hidden.
  if (!_isTextVisibleByLevel) textContainer->SetActive(false);
  textContainer->SetLocalPosition(middle + baseRotation * settings.textPositionOffset);
  text->SetText(core::Ln::Get(core::WordIDs::unlocks_at_level_N, unlockLevel));
  _lookTarget = lookTarget;
  _lookDistanceSqr = settings.lookDistance * settings.lookDistance;
}

void ForceFieldView::SetLookTarget(Node* target) { _lookTarget = target; }

void ForceFieldView::OnLateUpdate() {
  if (!_lookTarget) return;
  Vec3 way = (_lookTarget->Position() - textContainer->Position()).Flat();
  if (_isTextVisibleByLevel) {
    _distanceCheckTimer += engine::TheClock().DeltaTime();
    // The label may therefore appear or vanish up to a second late.
    if (_distanceCheckTimer >= DistanceCheckInterval) {
      _distanceCheckTimer = 0;
      textContainer->SetActive(way.SqrLength() <= _lookDistanceSqr);
    }
  }
  // Straight above or below there is no direction to turn to, so the last rotation stays. The flat
  // way keeps the label upright.
  if (way.SqrLength() > 0) textContainer->SetRotation(Quat::LookRotation(way));
}

namespace {

// The shape is one metre in each direction, about its middle.
void BuildField(Node& node, bool isRound) {
  namespace make = engine::make;
  engine::MeshBuilder builder;
  builder.PaintWithTint(engine::Surface::Lamp, 3);
  if (isRound) {
    // The outline runs up the side at a radius of 0.5 and in to the axis, which closes the top and
    // leaves the bottom open.
    builder.Turned({{0.5f, -0.5f}, {0.5f, 0.5f}, {0, 0.5f}}, 24);
  } else {
    builder.Box({}, Vec3::One(), 0.02f);
  }

  auto& view = node.AddComponent<ForceFieldView>();
  Node& shape = Node::Create("Shape", &node);
  auto model = engine::Model::Make(builder.Get(), {.simplify = false});
  shape.AddComponent<engine::MeshRenderer>(model, engine::Color::Hex(0x6FC8FF).WithAlpha(0.35f)).castsShadow =
      false;
  shape.AddComponent<engine::ConvexCollider>(builder.Get());
  shape.layer =
      core::TagsLayers::LayerIndex("ImportanrProps");  // the wheels within must find the road, not it
  view.viewTransform = shape;

  view.textContainer = Node::Create("Label", &node);
  // Keep stores the label in the view, where Init finds it to set the level.
  auto line = make::Row(16).With(make::Icon("lock", 56).Tint("accent"),
                                 make::Text("", "heading").OneLine().Keep(view.text));
  ui::FacingSheet("Sheet", 900, 120, 0.006f)
      .With(core::pieces::Plate("Plate", "pill").Center().Pad({32, 16}).With(line))
      .Build(*view.textContainer);
}
ENGINE_TEMPLATE("hiding/cube", [](Node& node) { BuildField(node, false); });
ENGINE_TEMPLATE("hiding/cylinder", [](Node& node) { BuildField(node, true); });

}  // namespace
}  // namespace world
