/*
 * Assembles the window of a pass and keeps it in step with the events of the provider and its
 * data. Build comes first, because the rest works on the refs it fills; Listen then ties buttons
 * and data events to the Update methods. _event.Tab holds the open tab and decides both the
 * claim-all button and the pointing finger. Claiming all is a chain: ClaimNext takes one reward,
 * OnRewardReceived shows it, and collecting it raises the event that calls ClaimNext again. Once
 * the season is no longer active, OnUpdate swaps the running parts for the closing word.
 */
#include "game/passes/window/pass_screen.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/assets/instantiate.h"
#include "game/core/assets/play_sound.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pieces/live_texts.h"
#include "game/core/screens/pieces/pointing_finger.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/passes/pass_service_data.h"
#include "game/passes/sbp_provider.h"
#include "game/passes/window/pass_levels_shop.h"
#include "game/passes/window/pass_quests_tab.h"
#include "game/passes/window/pass_rewards_tab.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_states.h"
#include "game/ui/toasts/got_this.h"
#include "game/ui/widgets/balances.h"

namespace passes {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::PagePlan;
using core::Strings;
using core::WordIDs;
using engine::Place;
using shop::GiftPickupItem;
using Self = PassScreen;

// The screen holds pass and season by reference, so both must outlive it. The event is copied,
// because its Tab changes as he switches tabs.
PassScreen& Self::Open(PassProvider& pass, const SbpSeasonData& season, const PassScreenEvent& event) {
  return engine::Node::Create("PassScreen").AddComponent<PassScreen>(pass, season, event);
}

void Self::OnCreated() {
  Build();
  // Selected before Listen, so this first choice does not reach OnTabSelected and raises no
  // OnScreenChangedEvent. That is why the updates below are called by hand. Any tab but Quests
  // opens the rewards.
  _tabs->Select(_event.Tab == TabName::Quests ? 1 : 0);
  Listen();
  UpdateProgress();
  UpdateTabsAlerts();
  UpdateClaimAll();
}
void Self::OnDestroyed() { _pass.OnScreenDisposed(_event); }

void Self::OnUpdate() {
  // The word itself serves as the flag: once it is active, ShowOver is not run again.
  if (!_over->IsActiveSelf() && !_data.HasActiveSeason()) ShowOver();
}

// It has ended before his eyes: nothing here can be claimed or bought any more.
void Self::ShowOver() {
  if (_levelsShop) ShowLevelsShop(false);
  // Breaks the chain: a reward window still open can be collected, but no further reward is taken
  // after it.
  _isClaimingAll = false;
  // Hidden, not destroyed, so the refs to these parts stay usable. The close button is not among
  // them, and he can still leave.
  for (auto& node : _running) node->SetActive(false);
  _over->SetActive(true);
}

void Self::Build() {
  // Null for a pass that is not a starter pass. Then the rules and buy buttons are never made, and
  // _rules and _buyLevels stay empty, which later code has to test.
  SbpProvider* starter = _pass.AsStarterPass();
  auto creative = make::Layer("Creative").Do([this](engine::Node& node) {
    // A season may come without a view of its own; the layer is then left empty.
    if (_season.creative.IsValid())
      core::Instantiate(engine::TheContent().Require<engine::Template>(_season.creative.key),
                        {.parent = &node});
  });
  engine::Ref<engine::Node> rewards, quests, time, bottom, claims;
  auto tabs = pieces::Tabs("Tabs", {{"Rewards", WordIDs::pass_rewards, "gift"},
                                    {"Quests", WordIDs::app_quests, "list"}})
                  .Keep(_tabs);
  auto foot = make::Row(24).At(Place::LeftBottom, PagePlan::kEdge + 8, PagePlan::kEdge);
  foot.With(make::Text("", "hud small").FontSize(44).Keep(_level),
            pieces::CountBar("Points", "trophy", "confirm", core::IsNarrowScreen() ? 320 : 480).Keep(_points),
            make::Text("", "hud small").FontSize(44).Keep(_nextLevel));
  if (starter) {
    foot.With(make::IconButton("Rules", "info", "hud").Keep(_rules),
              make::IconButton("BuyLevels", "cart", "hud").Keep(_buyLevels));
  }
  engine::Ref<engine::Button> top;
  foot.With(make::IconButton("TopReward", "gift", "hud").Keep(top));
  auto message = pieces::Plate("Message", "name tag")
                     .Pad({32, 16})
                     .At(Place::Top, 0, PagePlan::kHead + 12)
                     .Component<engine::CanvasGroup>()
                     .Keep(_messagePlate)
                     .Hidden()
                     .With(make::Text("", "card title").Tint("panel").Keep(_message));
  auto left = [this] { return _data.GetRemainingTime(_season); };
  pieces::Page("Pass", {.player = state::PlayerPauseType::Shop})
      .With(
          creative, PassRewardsTab::Make(_data, _season).Keep(_rewards).Keep(rewards),
          PassQuestsTab::Make(_pass, _points).Keep(quests),
          pieces::Head(Ln::Get(_season.title), _close,
                       ui::Balances({ui::BalanceOf::Money, ui::BalanceOf::Tokens}), tabs),
          pieces::Countdown("Time")
              .At(Place::LeftTop, PagePlan::kEdge + 4, 136)
              .Keep(time)
              .Do([left](engine::Node& node) { node.GetFirstBelow<core::CountdownText>(true)->Count(left); }),
          foot.Keep(bottom),
          pieces::ActButton("ClaimAll")
              .At(Place::RightBottom, PagePlan::kEdge, PagePlan::kEdge)
              .Keep(_claimAll)
              .Keep(claims),
          message, pieces::Word(WordIDs::pass_over, "shout").Named("Over").Center().Hidden().Keep(_over))
      .Build(GetNode());
  // The local refs are read only from here on, after the page has been built. What is listed here
  // vanishes when the pass ends, so a new part that needs a running season belongs in this list
  // too.
  _running = {rewards, quests, _tabs->GetNode(), time, bottom, claims};
  _rewards->SetTopButton(*top);
  _tabs->SetPage(0, *rewards);
  _tabs->SetPage(1, *quests);
}

void Self::Listen() {
  _listening.Add(_close->OnClick, this, &Self::Close);
  _listening.Add(_tabs->OnSelected, this, &Self::OnTabSelected);
  _listening.Add(_claimAll->OnBuyEvent, this, &Self::ClaimAll);
  if (_rules) _listening.Add(_rules->OnClick, this, &Self::ShowRules);
  if (_buyLevels) _listening.Add(_buyLevels->OnClick, [this] { ShowLevelsShop(true); });
  _listening.Add(_data.OnXpChangedEvent, this, &Self::OnXpChanged);
  _listening.Add(_data.OnCountersChangedEvent, this, &Self::UpdateTabsAlerts);
  _listening.Add(_data.OnQuestClaimEvent, [this](int) { UpdateTabsAlerts(); });
  _listening.Add(_data.OnRewardReceivedEvent, this, &Self::OnRewardReceived);
  _listening.Add(_data.OnRewardClickedEvent,
                 [this](int level, const SbpLevelData&, const GiftPickupItem&) { OnRewardClicked(level); });
  _listening.Add(_data.OnCollectClickedEvent, [this](int, const SbpLevelData&, const GiftPickupItem&) {
    // With three rewards waiting, the press takes the first and two collects take the others. The
    // third collect finds nothing, so the flag drops and the button can start a new round. A
    // reward taken by itself leaves the flag false and only refreshes the button.
    if (_isClaimingAll) _isClaimingAll = ClaimNext(false);
    UpdateClaimAll();
  });
  _listening.Add(_pass.OnXpReceivedUIEvent, this, &Self::OnXpReceivedUI);
}

// --- tabs --------------------------------------------------------------------------------------------------------

void Self::OnTabSelected(int tab) {
  // Set before the updates below, since UpdateClaimAll and UpdateTabsAlerts both read it.
  _event.Tab = tab == 1 ? TabName::Quests : TabName::Rewards;
  if (tab == 0) _rewards->UpdateState();
  UpdateClaimAll();
  UpdateTabsAlerts();
  // Not raised when ShowNewLevel switches the tab, so listeners hear only of other switches.
  if (!_isLedToRewards) _pass.OnScreenChangedEvent(_event);
}

void Self::UpdateTabsAlerts() {
  _tabs->SetCount(0, int(_data.GetActiveRewards(_season).size()));
  _tabs->SetAlert(1, _data.HasQuestsAlert());
  // To where something waits, when that is the other tab alone.
  const bool hasRewards = _data.HasRewardsAlert(), hasQuests = _data.HasQuestsAlert();
  // When both tabs or neither have something, the wanted tab is the open one and no finger shows.
  // On Rewards with only quests waiting, the finger goes to Quests.
  const TabName wanted = hasRewards == hasQuests ? _event.Tab
                         : hasQuests             ? TabName::Quests
                                                 : TabName::Rewards;
  for (const TabName tab : {TabName::Rewards, TabName::Quests}) {
    // Found by the name of the enum value, so the node names given to the tabs in Build must match
    // it; the result is used without a test.
    engine::Node& button = *_tabs->GetNode().Find(std::string(engine::NameOf(tab)));
    tab == wanted&& tab != _event.Tab ? core::PointAt(button) : core::StopPointingAt(button);
  }
}

// --- levels and points -------------------------------------------------------------------------------------------

void Self::UpdateProgress() {
  // Remembered as the point from which OnXpReceivedUI starts the next fill.
  _shownProgress = _data.GetCurrentLevelProgress(_season);
  _points->Set(_shownProgress, _data.GetNextLevelXpCounter(_season));
  const int level = _data.GetCurrentLevelNum(_season), next = _data.GetNextLevelNum(_season);
  _level->SetText(std::to_string(level + 1));
  // Both labels count from 1: level 4 with 5 to come reads 5 and 6. When there is no higher level,
  // the right one is blank.
  _nextLevel->SetText(next > level ? std::to_string(next + 1) : std::string());
}

// Alerts, the claim button and the road change at once for any points. The bar moves here only for
// a purchase; otherwise it waits for OnXpReceivedUI. Only a bought level opens the new-level
// window, while each upgrade plays the sound.
void Self::OnXpChanged(const PassXpEvent& change) {
  if (change.IsUpgrade) core::PlaySound("interface/pass_level");
  UpdateTabsAlerts();
  UpdateClaimAll();
  _rewards->UpdateState();
  if (_buyLevels) _buyLevels->GetNode().SetActive(!_data.IsFinished(_season));
  if (!change.IsPurchase) return;  // points of quests have yet to fly here
  UpdateProgress();
  if (change.IsUpgrade) ShowNewLevel(change);
}

void Self::OnXpReceivedUI() {
  const float target = _data.GetCurrentLevelProgress(_season);
  // Starts from what the bar shows now, and each step writes _shownProgress, so a fill that begins
  // during another goes on from the visible place. OutBack runs past the target and returns. Only
  // the end calls UpdateProgress, which also sets the level labels.
  _filling = engine::TheTweens().Float(
      this, _shownProgress, target,
      [this](float share) {
        _shownProgress = share;
        _points->Set(share, _data.GetNextLevelXpCounter(_season));
      },
      {.duration = 0.3f, .ease = engine::ease::OutBack, .unscaled = true, .onComplete = [this] {
         UpdateProgress();
       }});
}

// --- rewards -----------------------------------------------------------------------------------------------------

void Self::UpdateClaimAll() {
  const int ready = int(_data.GetActiveRewards(_season).size());
  // Needs a starter pass, an active season, the rewards tab open and at least
  // ClaimAllMinRewardsCount rewards. With 1 ready it stays hidden, and that reward's own card
  // answers the key instead.
  _claimAll->GetNode().SetActive(_pass.AsStarterPass() && ready >= ClaimAllMinRewardsCount &&
                                 _event.Tab == TabName::Rewards && _data.HasActiveSeason());
  _claimAll->SetText(Ln::Get(WordIDs::pass_take_all, ready));
}

void Self::OnRewardClicked(int level) {
  _message->SetText(Strings::GetBattlePassRewardRequiredLevel(level));
  _messagePlate->GetNode().SetActive(true);
  // The plate stands at full strength for 2 seconds, fades for half a second and is then switched
  // off, so it is gone after 2.5. Unscaled time keeps this running when game time is slowed or
  // stopped.
  _fading = engine::TweenAlpha(*_messagePlate, 1, 0,
                               {.duration = 0.5f, .delay = 2, .unscaled = true, .onComplete = [this] {
                                  _messagePlate->GetNode().SetActive(false);
                                }});
}

void Self::OnRewardReceived(int level, const SbpLevelData& data, const GiftPickupItem& reward) {
  UpdateTabsAlerts();
  UpdateClaimAll();
  const shop::GiftDayItem& gift = *_data.GetRewardGift(reward);
  // Amount and rarity come from the same helpers as the cards, so the window and the road agree.
  ui::GotThis::Show({.gifts = {{.icon = gift.Icon(),
                                .amount = PassRewardsTab::AmountOf(gift),
                                .name = Ln::Get(gift.description),
                                .rarity = PassRewardsTab::RarityOf(gift)}},
                     .onTaken = [data = engine::Ref(&_data), level, &levelData = data, &reward] {
                       // This event carries the claim-all chain on. The callback holds the data
                       // provider and not the screen, so collecting still reports when the screen
                       // has been closed. The level data and the reward are held by reference and
                       // must live until then.
                       if (data) data->OnCollectClickedEvent(level, levelData, reward);
                     }});
}

// One after the other: the next comes when he has taken the one before.
void Self::ClaimAll() {
  // A second press during the chain would take another reward while the last one is still on show.
  if (_isClaimingAll) return;
  core::PlaySound("interface/claim_all");
  // Stays false when nothing could be taken, so a later press is not blocked.
  _isClaimingAll = ClaimNext(true);
}

bool Self::ClaimNext(bool isFirst) {
  // Searches from level 0 each time and keeps no place between calls; rewards already taken are
  // passed over because TryReceiveReward refuses them. The regular reward goes before the premium
  // one, the same order as in FindNextReward.
  for (int i = 0; i <= _data.GetCurrentLevelNum(_season); ++i) {
    const SbpLevelData& level = _season.Level(i);
    for (const auto* reward : {_data.GetLevelRegularData(level), _data.GetLevelPremiumData(level)}) {
      if (!_data.TryReceiveReward(_season, i, reward, true)) continue;
      // Reported once for the whole round, with the reward that opened it.
      if (isFirst) _pass.GetEventMachine().FireBpClaimAllClicked(i, &level, reward);
      return true;
    }
  }
  // Reached only when nothing is left, so the chain refreshes the road at its end and not after
  // each reward.
  _rewards->UpdateState();
  return false;
}

// --- bought levels -----------------------------------------------------------------------------------------------

void Self::ShowLevelsShop(bool show) {
  // Makes a repeated call harmless, so ShowOver and ShowNewLevel may ask for closing without
  // knowing whether the shop is open.
  if (show == bool(_levelsShop)) return;
  // Built the same way for opening and closing, so the two reports match. A Placement of "lobby"
  // becomes "lobby_footer_btn".
  const PassScreenEvent event{_event.Placement + "_footer_btn", TabName::ProgressPurchase};
  if (!show) {
    _levelsShop->GetNode().Destroy();
    // Cleared at once, because the test at the top takes a filled ref to mean an open shop.
    _levelsShop.Clear();
    return _pass.OnSubScreenDisposedEvent(event);
  }
  // The name Build gave to the page; the two must stay the same.
  engine::Node& page = *GetNode().Find("Pass");
  _levelsShop = make::Layer("Shop").Build(page).AddComponent<PassLevelsShop>(*_pass.AsStarterPass(), _season);
  for (auto& button : {_levelsShop->closeButton, _levelsShop->finishedButton})
    button->OnClick.Add(this, [this] { ShowLevelsShop(false); });
  _pass.OnSubScreenCreatedEvent(event);
}

void Self::ShowNewLevel(const PassXpEvent& change) {
  const std::string level = std::to_string(change.Level + 1);
  ui::GotThis::Show(
      {.gifts = {{.sprite = "trophy", .amount = level, .name = Ln::Get(WordIDs::level_num, level)}},
       .title = Ln::Get(WordIDs::pass_new_level),
       .onTaken = [self = engine::Ref(this), change] {
         // The reward window can outlive this screen, so the ref is tested first. The change is
         // captured as a copy, since the event's own object need not last that long.
         if (!self) return;
         self->_data.OnLevelUpgradedContinueClickedEvent(change);
         self->ShowLevelsShop(false);
         // Holds only around Select, which works as long as Select calls OnTabSelected before it
         // returns.
         self->_isLedToRewards = true;
         self->_tabs->Select(0);
         self->_isLedToRewards = false;
       }});
}

// --- points for blows --------------------------------------------------------------------------------------------

void Self::ShowRules() {
  // Only the _rules button leads here, and it exists only for a starter pass, so the pointer is
  // not null.
  const SbpPlayerActionsData& hits = _pass.AsStarterPass()->GetData().playerActionsData;
  engine::Ref<engine::Button> close;
  auto line = [](WordIDs word, int points) {
    return make::Row(24).With(pieces::Word(word, "text").Grow(),
                              make::Text("+ " + core::Number(points), "number").Tint("accent"));
  };
  // One step above the ordinary windows, to lie over this one. Built under this screen's node, so
  // it goes when the screen does.
  engine::Node& rules =
      make::Screen("HitRules", core::CanvasOrder::kWindows + 1)
          .With(make::Shade(), pieces::Window("Window", WordIDs::pass_points_for_blows, 900, close)
                                   .With(line(WordIDs::pass_hit_head, hits.HeadHitXp),
                                         line(WordIDs::pass_hit_body, hits.UpperBodyHitXp),
                                         line(WordIDs::pass_hit_limbs, hits.LowerBodyHitXp),
                                         line(WordIDs::pass_hit_vehicle, hits.VehicleHitNpcXp)))
          .Build(GetNode());
  close->GetNode().AddComponent<core::PressedByKey>("Menu");
  // The button sits inside the node it destroys, so it cannot be pressed again afterwards.
  close->OnClick.Add(this, [&rules] { rules.Destroy(); });
}

// --- the first summer's view: a beach road -----------------------------------------------------------------------

static void BuildSummer(engine::Node& node) {
  // With kRoadTop at 216 this is 464. The sea then spans 274 to 414, the shallows 374 to 424, the
  // foam 420 to 430, and the sand starts at 430. The bands overlap or touch, so moving one alone
  // can open a gap.
  constexpr float kRoad = PassRewardsTab::kRoadTop + 248;
  auto band = [](const char* name, uint32_t color, float from, float height) {
    return make::Picture(name, 0, 0)
        .Edge(Place::Top, height, {-400, from, -400, 0})
        .Tint(engine::Color::Hex(color));
  };
  auto cloud = [](float x, float y, float size) {
    return make::Icon("family/cloud", size).Tint(engine::Color(1, 1, 1, 0.6f)).At(Place::Top, x, y);
  };
  make::Layer("Summer")
      .With(pieces::Sky(), cloud(-520, 130, 300), cloud(480, 60, 380),
            band("Sea", 0x3FA9CC, kRoad - 190, 140), band("Shallow", 0x6FD0D2, kRoad - 90, 50),
            band("Foam", 0xF5FBFA, kRoad - 44, 10), band("Sand", 0xF0DDA8, kRoad - 34, 1200))
      .BuildOn(node);
}
// Nothing calls BuildSummer directly: a season whose creative.key is this name gets the view
// through Build.
ENGINE_TEMPLATE("passes/summer_view", BuildSummer);

}  // namespace passes
