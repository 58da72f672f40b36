// The podium as it stands in the city: its pedestal, the covered car with the question mark, room for a dream, and a sign.

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/ui/make.h"
#include "game/core/text/localised_text.h"
#include "game/core/text/word_ids.h"
#include "game/machines/dreams/podium/dream_podium_view.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/ui/world/keeps_arrow_off.h"
#include "game/world/city/pieces/prop_node.h"

namespace machines {
namespace {

namespace make = engine::make;
using engine::Node;

// The pedestal's height is also the height at which the cover, the mark and the model's anchor
// stand.
constexpr float kPedestal = 0.3f, kSignHeight = 4.2f;  // metres
// Turns the sheet of 620 by 220 units into a sign of about 3.7 by 1.3 metres, room enough for the
// 1.25 metres that the view reckons for its three lines.
constexpr float kMetresPerUnit = 0.006f;

// Fills in the parts that DreamMachinePodiumView works with. The view uses most of them without a
// check, and its OnCreated reads where the mark and the header rest, so these must have their
// places by then.
void BuildPodium(Node& node) {
  auto& view = node.AddComponent<DreamMachinePodiumView>();
  // Yaw and pitch in degrees, the yaw counted from the podium's own heading. The pitch should lie
  // within the inspection camera's 28 to 70, or its first pose is clamped away from it.
  view.inspectionOrbit = {-30, 35};  // from further behind, whoever stands beside it hides nothing of it
  // Multiplies the measured distance together with the camera's own 1.04: 10 metres become 8.32.
  view.inspectionDistanceScale = 0.8f;
  auto prop = [&](const char* kind, float height) {
    Node& made = world::MakeProp(kind, &node, {node.Position(), node.Rotation()});
    // Replaces the world pose given above, so the prop follows the podium's turn at the given
    // height.
    made.SetLocalPose({0, height, 0}, {});
    return &made;
  };
  // He looks at the podium itself, and steps up on a plate: the props' own shapes are made for the still city.
  Node* pedestal = prop("Podium", 0);
  view.cover = prop("DreamCover", kPedestal);
  view.questionMark = prop("DreamMark", kPedestal);
  // Must come before the boxes below are added, or it would strip them too.
  for (engine::Collider* shape : node.GetBelow<engine::Collider>(true))
    shape->GetNode().RemoveComponent(*shape);
  // Half its height up, so the box rests on the ground and its top is level with the plate's 0.3
  // metres.
  pedestal->AddComponent<engine::BoxCollider>(engine::Vec3(5, kPedestal, 5),
                                              engine::Vec3(0, kPedestal / 2, 0));
  auto& turning = view.questionMark->AddComponent<ui::CameraFacedSticker>();
  turning.keepPosition = turning.blockPitchRotation = true;
  view.modelAnchor = Node::Create("ModelAnchor", &node);
  // The display preview sets a model's lowest point at this height, which puts it on top of the
  // pedestal.
  view.modelAnchor->SetLocalPosition({0, kPedestal, 0});

  // What he looks at and walks round, whatever stands there.
  node.AddComponent<engine::BoxCollider>(engine::Vec3(2.2f, 1.5f, 4.6f),
                                         engine::Vec3(0, kPedestal + 0.75f, 0));

  node.AddComponent<map::RadarPlace>(engine::TheContent().Find<map::RadarPlaceIconData>("map/icons/dream"));

  Node& header = Node::Create("Header", &node);
  // The resting height, to which the view returns the sign while there are no model bounds to
  // place it by.
  header.SetLocalPosition({0, kSignHeight, 0});
  auto& sticker = header.AddComponent<ui::CameraFacedSticker>();
  sticker.keepPosition = sticker.blockPitchRotation = true;
  sticker.shrinksWithin = 9;
  view.header = &header;
  // The lines gather at the bottom of the sheet, so one that is switched off leaves no gap between
  // the sign and the model. The name and the amount start empty and are written by the view.
  ui::FacingSheet("Sign", 620, 220, kMetresPerUnit)
      .With(make::Column()
                .Fill()
                .Align(engine::Place::Bottom)
                .With(make::Text("", "hud")
                          .Component<core::LocalisedText>(core::WordIDs::dream_machine_title)
                          .Component<ui::KeepsArrowOff>()
                          .FontSize(56)
                          .Width(600)
                          .Align(engine::Place::Center)
                          .Keep(view.title),
                      make::Title("", "shout")
                          .Component<ui::KeepsArrowOff>()
                          .FontSize(72)
                          .Width(600)
                          .Align(engine::Place::Center)
                          .OneLine(36)
                          .Keep(view.modelName),
                      make::Element("Progress")
                          .Size(480, 64)
                          .Keep(view.progressRoot)
                          .With(make::Bar("Bar").Fill().Keep(view.progress.bar),
                                make::Text("", "hud")
                                    .FontSize(44)
                                    .Fill()
                                    .Align(engine::Place::Center)
                                    .Keep(view.progress.text))))
      .Build(header);
}
ENGINE_TEMPLATE("DreamMachinePodium", BuildPodium);

}  // namespace
}  // namespace machines
