#include "game/story/missions/cast/remarks.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/ln.h"
#include "game/npc/ai/npc_ai_bones.h"
#include "game/npc/brain/npc_brain.h"
#include "game/ui/animation/shows.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/ui/world/message_bubble.h"

ENGINE_ASSET(story::RemarksData);

namespace story {

using engine::Node;
using engine::Ref;

void RemarksData::Fields(engine::Archive& a) {
  a("speakers", speakers)("words", words)("duration", duration);
  a("minPause", minPause)("maxPause", maxPause)("height", height);
}

void RemarksData::Check(const std::function<void(std::string)>& report) const {
  if (words.empty()) report("words is empty");
}

namespace {

class Remarks : public engine::Component {
 public:
  Remarks(const RemarksData& data, npc::NpcBrain& brain) : _data(data), _brain(brain) {}

  void OnCreated() override {
    npc::NpcAiBones::GetHead(_brain.Animator(), [self = Ref(*this)](Node& head) {
      if (self) self->_head = head;
    });
  }

  void OnUpdate() override {
    if (_brain.IsDead() || !_brain.CurrentTarget()) {
      if (_bubble) _bubble->Hide();
      return;
    }
    _wait -= engine::TheClock().DeltaTime();
    if (_wait > 0 || (_latest && _latest->IsShown())) return;
    if (!IsLookedAt()) return;
    // The first pause too is his own, so that a gang does not speak as one.
    bool isFirst = !_bubble;
    if (isFirst) BuildBubble();
    _wait = _random.Range(_data.minPause, _data.maxPause) + (isFirst ? -_data.minPause : _data.duration);
    if (isFirst) return;
    _text->SetText(core::Ln::Get(_data.words[size_t(_random.Range(0, int(_data.words.size())))]));
    _latest = _bubble;
    _bubble->Show(_head.Get(), _data.duration);
  }

 private:
  // Nobody could read what is said at the edge of the picture.
  bool IsLookedAt() const {
    constexpr float kMiddle = 0.3f;  // of the screen's width, to each side
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || !_head) return false;
    const engine::Vec2 screen = engine::TheUi().ScreenSize();
    const engine::Vec3 at = camera->ToScreen(_head->Position());
    return at.z > 0 && std::fabs(at.x - screen.x / 2) < kMiddle * screen.x && at.y > 0 && at.y < screen.y;
  }

  void BuildBubble() {
    Node& node = Node::Create("Remark", &GetNode());
    _bubble = node.AddComponent<ui::MessageBubble>();
    _bubble->sticker = node.AddComponent<ui::CameraFacedSticker>();
    _bubble->sticker->offset = _data.height;
    _bubble->sticker->shrinksWithin = 3.5f;  // readable in a fight, but not across half the screen
    Ref<Node> plate;
    ui::FacingSheet("Sheet", 640, 80, 0.0042f)
        .With(
            core::pieces::Plate("Bubble", "name tag")
                .Center()
                .Pad({20, 6})
                .Keep(plate)
                .With(
                    engine::make::Text("", "card title").Named("Words").Tint("panel").OneLine().Keep(_text)))
        .Build(node);
    _bubble->sticker->text = plate->Require<engine::Box>();
    _bubble->show = ui::shows::PopIn(*plate, 0.2f);
    _bubble->hide = ui::shows::FadeOut(*plate);
    _bubble->show->SetStartState();
  }

  static inline Ref<ui::MessageBubble> _latest;  // they let each other finish, or the bubbles would overlap
  const RemarksData& _data;
  npc::NpcBrain& _brain;
  engine::Rng _random{uint64_t(engine::TheRandom().Range(1, 1'000'000))};
  Ref<Node> _head;
  Ref<ui::MessageBubble> _bubble;
  Ref<engine::Label> _text;
  float _wait = 0;  // seconds of fighting until he speaks
};

}  // namespace

void GiveRemarks(npc::NpcBrain& brain, const core::UnitSettings* unit) {
  if (brain.GetNode().GetComponent<Remarks>()) return;
  for (const RemarksData* data : engine::TheContent().FindAll<RemarksData>()) {
    if (std::ranges::count(data->speakers, unit))
      return void(brain.GetNode().AddComponent<Remarks>(*data, brain));
  }
}

}  // namespace story
