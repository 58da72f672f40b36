#include "game/story/scenarios/sleep/sleep_views.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/canvas.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/strings.h"

namespace story {
namespace make = engine::make;
using engine::Node;
using engine::Vec3;

void SleepClockView::Show(scene::DayNightTime time) {
  GetNode().SetActive(true);
  group->alpha = 1;
  SetTime(time);
}

void SleepClockView::SetTime(scene::DayNightTime time) {
  int minutes = time.Hours * 60 + time.Minutes;
  if (std::exchange(_shownMinutes, minutes) != minutes)
    timeText->SetText(core::Strings::FormatTime(time.Hours, time.Minutes));
}

void SleepClockView::Hide() {
  _shownMinutes = -1;
  GetNode().SetActive(false);
}

namespace {

void BuildClock(Node& root) {
  auto& clock = root.AddComponent<SleepClockView>();
  auto time = make::Title("")
                  .Named("Time")
                  .FontSize(128)
                  .Width(400)
                  .Align(engine::Place::Center)
                  .Keep(clock.timeText);
  make::Screen("SleepClock", core::CanvasOrder::kEffects)
      .Component<engine::CanvasGroup>()
      .Keep(clock.group)
      .With(core::pieces::Plate("Clock", "window")
                .At(engine::Place::Bottom, 0, 72)
                .Pad({40, 8})
                .With(make::Row().With(make::Icon("clock", 104), time)))
      .Build(root);
}

// Its children rise one after another, grow, and face whoever watches.
class Zzz : public engine::Component {
 public:
  void OnLateUpdate() override {
    constexpr float kFlight = 2.1f, kHeight = 0.8f;  // seconds, metres
    const engine::VirtualCamera* camera = engine::VirtualCamera::Live();
    if (!camera) return;
    engine::Quat view = camera->GetPose().rotation;
    int count = GetNode().ChildCount();
    for (int i = 0; i < count; ++i) {
      float age = std::fmod(engine::TheClock().UnscaledTime() / kFlight + float(i) / float(count), 1.0f);
      Vec3 drift = Vec3::Up() * kHeight * age + view.Right() * (0.25f * age + 0.05f * std::sin(age * 9));
      Node& letter = GetNode().Child(i);
      letter.SetPose(GetNode().Position() + drift, view * engine::Quat::Yaw(180));
      letter.SetLocalScale(Vec3(1, 1, 1) * std::min(0.3f + age, (1 - age) * 6));
    }
  }
};

void BuildZzz(Node& root) {
  engine::MeshBuilder b;
  b.Paint(0xF7F3E8, engine::Surface::Lamp, 3);
  b.Letters("Z", 0.18f, 0.018f);
  engine::ModelRef letter = engine::Model::Make(b.Take());
  for (int i = 0; i < 3; ++i)
    Node::Create("Z", &root).AddComponent<engine::MeshRenderer>(letter).castsShadow = false;
  root.AddComponent<Zzz>();
}

}  // namespace

ENGINE_TEMPLATE("sleep/clock", BuildClock);
ENGINE_TEMPLATE("sleep/zzz", BuildZzz);

}  // namespace story
