#include "game/ui/effects/messages.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/ui/effects/screen_effect.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Node;
using engine::Vec2;

void BuildNotice(Node& node, const char* icon, const char* color) {
  auto notice = pieces::Plate("Notice", "toast")
                    .At(engine::Place::Top)
                    .Pad({16, 12, 36, 12})
                    .With(make::Row(20).With(pieces::Badge(icon, color, 64), make::Text("", "heading")))
                    .Do([color](Node& plate) {
                      plate.Require<engine::Image>().borderColor = engine::TheLook().ColorOf(color);
                      plate.Require<engine::Image>().radius = 44;
                    });
  PopupText::BuildInto(node, notice);
}
ENGINE_TEMPLATE("ui/success_notice", [](Node& node) { BuildNotice(node, "check", "confirm"); });
ENGINE_TEMPLATE("ui/failure_notice", [](Node& node) { BuildNotice(node, "close", "danger"); });

make::Element MessagePlate(const make::Element& content) {
  return pieces::Plate("Message", "message").Pad({16, 10}).With(content);
}

void BuildTextMessage(Node& node) {
  PopupText::BuildInto<QuickMessageText>(node, MessagePlate(make::Text("", "message")));
}
void BuildIconMessage(Node& node) {
  PopupText::BuildInto<QuickMessageIcon>(
      node, MessagePlate(make::Row(12).With(make::Picture("Picture", 48, 48), make::Text("", "message"))));
}
ENGINE_TEMPLATE("ui/quick_message", BuildTextMessage);
ENGINE_TEMPLATE("ui/quick_message_with_icon", BuildIconMessage);

}  // namespace

// --- notices -----------------------------------------------------------------------------------------------

make::Element Notices::Make() {
  return core::ScreenPlan::kNotices(make::Element("Notices"))
      .With(make::Element("success").Component<engine::FeedbackPlayer>(std::string("ui/success")),
            make::Element("failure").Component<engine::FeedbackPlayer>(std::string("ui/failure")))
      .Component<Notices>();
}

void Notices::ShowSuccess(const std::string& text) { StartCoroutine(Show("success", text)); }
void Notices::ShowFailure(const std::string& text) { StartCoroutine(Show("failure", text)); }

void Notices::ReleaseAll() {
  StopAllCoroutines();
  engine::TheTweens().StopAll(*this);
  _pool.ReleaseAll();
}

engine::Routine Notices::Show(std::string kind, std::string text) {
  CanvasCounter& canvas = *GetNode().GetInParents<CanvasCounter>();
  canvas.In();
  _pool.SetDefaultParent(&GetNode());
  Item item = _pool.Pool("ui/" + kind + "_notice");
  PopupText& popup = item->GetItem();
  popup.GetNode().SetSiblingIndex(GetNode().ChildCount() - 1);
  popup.GetLabel().SetText(text);
  GetNode().Find(kind)->Require<engine::FeedbackPlayer>().PlayFeedbacks();

  struct Look {
    Vec2 position;
    float size, alpha;
  };
  auto change = [&](Look from, Look to, float seconds, float delay) {
    auto step = [&popup, from, to](float share) {
      popup.GetRectTransform().SetPosition(Vec2::Lerp(from.position, to.position, share));
      SetSize(popup.GetNode(), engine::Lerp(from.size, to.size, share));
      popup.GetCanvasGroup().alpha = engine::Lerp(from.alpha, to.alpha, share);
    };
    step(0);
    engine::TweenOptions options{.duration = seconds, .delay = delay, .ease = engine::ease::Out};
    return engine::Wait::For(engine::TheTweens().Run(this, step, options).End());
  };
  Look held{notifyEffectInFinishPosition, notifyEffectInFinishSize, 1};
  co_yield change({notifyEffectInStartPosition, notifyEffectInStartSize, 1}, held, notifyEffectInDuration, 0);
  co_yield change(held, {notifyEffectOutFinishPosition, notifyEffectOutFinishSize, 0},
                  notifyEffectOutDuration, notifyEffectHoldDuration);
  canvas.Out();
  item->Release();
}

// --- quick messages ----------------------------------------------------------------------------------------

make::Element QuickMessages::Make() {
  return core::ScreenPlan::kStatus(make::Column(8))
      .Named("QuickMessages")
      .Width(440)
      .Across(engine::LayoutGroup::Align::Start)
      .Component<QuickMessages>()
      .Component<engine::FeedbackPlayer>(std::string("ui/toast"))
      .Do([](Node& node) { node.Require<QuickMessages>()._pool.SetDefaultParent(&node); });
}

void QuickMessages::OnLateUpdate() {
  auto& box = GetNode().Require<engine::Box>();
  if (!below || !below->IsActive() || !box.GetCanvas() || !box.GetCanvas()->IsEnabled()) return;
  constexpr float kGap = 16;
  box.SetPosition(below->Position() - Vec2(0, below->ActualSize().y + kGap));
}

void QuickMessages::ShowText(const std::string& text) { Present(_pool.Pool("ui/quick_message"), text); }

void QuickMessages::ShowWithIcon(const std::string& text, const core::IconSource& icon) {
  LoadAndShow(this, text, icon).Forget();
}

void QuickMessages::ReleaseAll() {
  _lines.clear();
  _pool.ReleaseAll();
  _quickMessageIcons.Dispose();
}

engine::Task<> QuickMessages::LoadAndShow(engine::Ref<QuickMessages> self, std::string text,
                                          core::IconSource icon) {
  const engine::Sprite* sprite = co_await self->_quickMessageIcons.Load(icon);
  if (!self) co_return;  // its icons went with it
  auto& item = self->_pool.Pool("ui/quick_message_with_icon");
  engine::Image& image = item.GetTransform().Require<QuickMessageIcon>().Icon();
  image.SetSprite(sprite);
  image.GetNode().SetActive(sprite);
  self->GetNode().Require<engine::FeedbackPlayer>().PlayFeedbacks();
  self->Present(item, text, icon);
}

void QuickMessages::Present(scene::PooledItem<QuickMessageText>& item, const std::string& text,
                            core::IconSource icon) {
  GetNode().GetInParents<CanvasCounter>()->In();
  QuickMessageText& message = item.GetItem();
  message.GetNode().SetSiblingIndex(GetNode().ChildCount() - 1);
  message.GetLabel().SetText(text);
  message.GetCanvasGroup().alpha = 1;
  constexpr float kReading = 0.17f;  // s for each letter: a whole sentence takes longer than a number
  _lines.push_back({item, std::move(icon), std::max(quickMessagesLifeTime, kReading * float(text.size()))});
}

void QuickMessages::OnUpdate() {
  if (_lines.empty() || core::IsGameCovered()) return;
  for (Line& line : _lines) {
    line.age += engine::TheClock().DeltaTime();
    const float hidden = (line.age - line.lifeTime) / quickMessagesHideTime;
    line.item->GetItem().GetCanvasGroup().alpha = 1 - engine::Clamp01(hidden);
  }
  std::erase_if(_lines, [this](const Line& line) {
    if (line.age < line.lifeTime + quickMessagesHideTime) return false;
    GetNode().GetInParents<CanvasCounter>()->Out();
    line.item->Release();
    _quickMessageIcons.Release(line.icon);
    return true;
  });
}

}  // namespace ui
