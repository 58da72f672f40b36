#include "game/ui/toasts/receive_item_screen.h"

#include "engine/feedback/feedback.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/first_minutes.h"
#include "game/core/time/time_scale_provider.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"
#include "game/ui/animation/shows.h"
#include "game/ui/widgets/ribbon.h"

namespace ui {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

ReceiveItemScreen& ReceiveItemScreen::Build(Node& node) {
  node.SetActive(false);
  auto& self = node.AddComponent<ReceiveItemScreen>();
  node.AddComponent<engine::FeedbackPlayer>("ui/received");
  auto title =
      make::Row()
          .MinSize(560, 0)
          .Pad({64, 24, 64, 20})
          .Along(Align::Center)
          .Turn(2)
          .With(Ribbon(RibbonColors::kGold, 36), make::Text("", "shout").OneLine().Keep(self._title));
  auto picture = make::Element("Reward").Size(400, 400).With(
      make::Picture("Picture", 0, 0).Fill(24).Keep(self._rewardIcon),
      make::Text("", "shout").At(Place::RightBottom).Keep(self._rewardCount));
  auto button = [&self](const char* name, WordIDs word, engine::Ref<engine::Button>& field) {
    return core::WithKey(pieces::WordButton(name, word, "confirm"), "AcceptCall")
        .MinSize(320, 0)
        .Keep(field)
        .OnClick(&self, &ReceiveItemScreen::OnClose);
  };
  auto buttons = make::Row(24).With(button("Continue", WordIDs::button_ok, self._continueButton),
                                    button("Claim", WordIDs::button_take, self._claimButton),
                                    make::Button("ClaimBonus", "", "advert", "film")
                                        .Keep(self._claimBonusButton)
                                        .OnClick(&self, &ReceiveItemScreen::OnCloseWithBonus));
  engine::Ref<Node> window;
  Node& screen =
      make::Screen("ReceiveItem", core::CanvasOrder::kToasts)
          .Component<core::FreesCursor>()
          .With(make::Shade(0.8f), make::Column(24)
                                       .Center()
                                       .Across(Align::Center)
                                       .Keep(window)
                                       .With(Rays(1100, {1, 0.9f, 0.55f, 0.7f}).Center(0, 40), title, picture,
                                             make::Title("").Named("Name").Keep(self._rewardText), buttons))
          .Build(node);
  self._show =
      shows::InPauseToo(shows::Together(node, {shows::FadeIn(screen), shows::PopIn(*window, 0.5f, 0.35f)}));
  self._hide = shows::InPauseToo(shows::FadeOut(screen));
  self._hide->Events().onComplete.Add(&self, [&self] { self.GetNode().SetActive(false); });
  self._hide->Events().onComplete.Add(&self, &ReceiveItemScreen::ReleaseFadingIcons);
  self._hide->Events().onStopped.Add(&self, &ReceiveItemScreen::ReleaseFadingIcons);
  return self;
}

void ReceiveItemScreen::Init(state::EventMachine& eventMachine, core::TimeScaleProvider& timeScale,
                             services::AdvertsProvider& adverts) {
  _eventMachine = &eventMachine;
  _timescale = timeScale;
  _advertsProvider = adverts;
  adverts.OnRewardedAvailabilityChangedEvent.Add(this, &ReceiveItemScreen::UpdateBonusAvailability);
}

void ReceiveItemScreen::ShowLootData(const state::LootData& loot) { LoadAndShow(this, loot).Forget(); }

engine::Task<> ReceiveItemScreen::LoadAndShow(engine::Ref<ReceiveItemScreen> self, state::LootData loot) {
  int request = ++self->_showRequest;
  const engine::Sprite* icon = co_await self->_icons.Load(loot.Icon);
  if (!self) co_return;  // its icons went with it
  if (request != self->_showRequest) co_return self->_icons.Release(loot.Icon);
  self->_icons.Release(std::exchange(self->_shownIcon, loot.Icon));
  self->_bonusPlacement = loot.Placement;
  self->_onComplete = loot.OnComplete;
  self->_onCompleteWithBonus = loot.OnCompleteWithBonus;
  self->Show(core::Ln::Get(WordIDs::inventory_item_got), loot.Title, icon, loot.HasBonus, loot.Multiplier, "",
             true);
}

void ReceiveItemScreen::Show(const std::string& caption, const std::string& text, const engine::Sprite* icon,
                             bool withBonus, int multiplier, const std::string& count, bool pause) {
  withBonus = withBonus && !core::IsInFirstMinutes();
  _title->SetText(caption);
  _rewardText->SetText(text);
  _rewardIcon->SetSprite(icon);
  _rewardIcon->SetEnabled(icon);
  _rewardCount->SetText(count);
  _continueButton->GetNode().SetActive(!withBonus);
  _claimButton->GetNode().SetActive(withBonus);
  _claimBonusButton->GetNode().SetActive(withBonus);
  _claimBonusButton->label->SetText(core::Strings::TakeX(multiplier));
  UpdateBonusAvailability(_advertsProvider->IsRewardedAvailable());
  if (pause) Pause();

  _hide->Stop();
  GetNode().SetActive(true);
  _show->Run();
  GetNode().Require<engine::FeedbackPlayer>().PlayFeedbacks();
  _eventMachine->FireWindowShow(WindowName);
}

void ReceiveItemScreen::UpdateBonusAvailability(bool available) {
  _claimBonusButton->SetInteractable(available);
}

void ReceiveItemScreen::OnCloseWithBonus() {
  _advertsProvider->ShowRewarded(_bonusPlacement, [self = engine::Ref(this)] {
    if (!self) return;
    self->_onComplete = self->_onCompleteWithBonus;
    self->OnClose();
  });
}

void ReceiveItemScreen::OnClose() {
  Resume();
  _show->Stop();
  _hide->Run();
  _eventMachine->FireWindowClose(WindowName);
  // Before the callback, which may show the next thing.
  _fadingIcons.push_back(std::exchange(_shownIcon, {}));
  if (auto onComplete = std::exchange(_onComplete, nullptr)) onComplete();
}

void ReceiveItemScreen::ReleaseFadingIcons() {
  for (const core::IconSource& icon : std::exchange(_fadingIcons, {})) _icons.Release(icon);
}

void ReceiveItemScreen::Pause() {
  if (!std::exchange(_isPaused, true)) _timescale->Pause();
}

void ReceiveItemScreen::Resume() {
  if (std::exchange(_isPaused, false)) _timescale->Play();
}

}  // namespace ui
