#include "game/skins/items/gacha/skin_gacha_frame_view.h"

#include <fmt/core.h>

#include <cmath>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/finger_rules.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/core/screens/pieces/signs.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/word_ids.h"
#include "game/skins/items/gleam.h"
#include "game/skins/items/item_skin_icons.h"

namespace skins {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::WordIDs;
using engine::Node;
using engine::Place;
using View = SkinGachaFrameView;
using Align = engine::LayoutGroup::Align;

namespace {

constexpr WordIDs kRarityNames[] = {WordIDs::skin_rarity_common, WordIDs::skin_rarity_rare,
                                    WordIDs::skin_rarity_epic, WordIDs::skin_rarity_legendary};
constexpr WordIDs kPityTexts[] = {core::kEmptyWord, WordIDs::skin_gacha_pity_rare,
                                  WordIDs::skin_gacha_pity_epic, WordIDs::skin_gacha_pity_legendary};
constexpr const char* kStopSounds[] = {"interface/skin_common", "interface/skin_rare", "interface/skin_epic",
                                       "interface/skin_legendary"};

void PlaySound(const char* clip, float volume = 1) {
  engine::TheAudio().Play(engine::TheContent().Find<engine::AudioClip>(clip), volume);
}

core::Rarity RarityOf(ItemSkinRarity rarity) { return core::Rarity(int(rarity)); }

std::string Percent(float percent) { return core::Number(percent, core::Unit::Percent, 1); }

}  // namespace

// --- how it looks ------------------------------------------------------------------------------------------

make::Element View::Make() {
  constexpr core::ScreenSpot kSpot{Place::Top, 0, 208};
  return kSpot(make::Column(10).Named("SkinMachine")).Across(Align::Center).Hidden().Do([](Node& node) {
    auto& self = node.AddComponent<SkinGachaFrameView>();
    node.AddComponent<core::Unasked>();
    node.AddComponent<engine::PressedAtRest>();
    node.AddComponent<core::TopMessage>(core::TopRank::Answer);
    const bool isNarrow = core::IsNarrowScreen();  // the weapon's arrow and the shop's button are near
    auto cells = make::Element("Cells")
                     .Size(float(isNarrow ? 3 : kCellsSeen) * kCellStep, kCell + 24)
                     .Component<engine::Mask>()
                     .With(make::Layer("Belt").Keep(self._belt),
                           make::Picture("Flash", 0, 0).Fill().Keep(self._flash));
    auto info = make::IconButton("Info", "info", "hud").Size(96, 96).OnClick(&self, &View::ToggleChances);
    auto pointer = make::Icon("down", 40).At(Place::Top, 0, -18).Tint("accent");
    pieces::Plate("Strip", "panel").Pad({10, 0}).With(cells, pointer).Build(node);
    make::Text("", "hud")
        .Named("Note")
        .FontSize(34)
        .Size(isNarrow ? 604 : 900, 44)
        .OneLine(24)
        .Align(Place::Center)
        .Keep(self._note)
        .Build(node);
    make::Row(isNarrow ? 8 : 20)
        .Named("Buttons")
        .With(core::WithKey(make::IconButton("Next", "family/skin_coin", "normal").Size(112, 96), "Choice1",
                            Place::Top)
                  .Keep(self._next),
              core::WithKey(pieces::PriceButton("Borrow", "primary").Size(256, 96), "AcceptCall")
                  .Keep(self._rent),
              core::WithKey(
                  pieces::WordButton("Equip", WordIDs::skin_put_on, "primary").Size(isNarrow ? 256 : 288, 96),
                  "AcceptCall")
                  .Keep(self._equip),
              info,
              core::WithKey(make::IconButton("CloseStrip", "close", "hud").Size(96, 96), "RejectCall")
                  .Keep(self._close))
        .Build(node);
    pieces::Plate("Chances", "panel").Pad(20).Hidden().Keep(self._chances).Build(node);
    self._flash->blocksTouches = false;
    self._equip->OnClick.Add(&self, [&self] { self.OnEquipClickedEvent(); });
    self._rent->button->OnClick.Add(&self, [&self] { self.OnRentClickedEvent(); });
    self._next->OnClick.Add(&self, [&self] { self.OnNextClickedEvent(); });
    self._close->OnClick.Add(&self, [&self] { self.OnCloseClickedEvent(); });
  });
}

core::RewardCardView& View::Cell(size_t index) {
  while (_cells.size() <= index) {
    Node& card = pieces::RewardCard("Cell", kCell).Center().Build(*_belt);
    _cells.emplace_back(card.Require<core::RewardCardView>());
  }
  return *_cells[index];
}

void View::SetButtons(bool result, bool canEquip, bool canRent, int coinsLeft) {
  _next->GetNode().SetActive(result && coinsLeft > 0);
  pieces::SetCount(_next->GetNode(), coinsLeft);
  // After "Next": of two buttons with the same key it presses the one that came last.
  _rent->GetNode().SetActive(result && !canEquip && canRent);
  _equip->GetNode().SetActive(result && canEquip);
  _close->GetNode().SetActive(result);
}

void View::ShowResult(bool canEquip, bool canRent, int coinsLeft) {
  SetButtons(true, canEquip, canRent, coinsLeft);
}

bool View::IsRentShown() const { return _rent->GetNode().IsActive(); }
void View::SetRentReady(bool ready) {
  _rent->SetText("<sprite=film> " + Ln::Get(WordIDs::skin_borrow));
  _rent->SetAffordable(ready);
}

void View::ToggleChances() {
  _chances->SetActive(!_chances->IsActive());
  while (!_chances->Children().empty()) {
    Node& row = _chances->Child(0);
    row.SetParent(nullptr);
    row.Destroy();
  }
  for (int rarity = 0; rarity < kItemSkinRarities; ++rarity) {
    const float chance = _spin.Chances[size_t(rarity)];
    if (chance <= 0) continue;
    make::Row(24)
        .With(make::Text(Ln::Get(kRarityNames[rarity]), "hud small").Width(240),
              make::Text(Percent(chance), "hud small").Align(Place::Right))
        .Build(*_chances);
  }
}

// --- when it is there --------------------------------------------------------------------------------------

void View::Show() {
  if (!_isShown) PlaySound("interface/skins_open");
  _isShown = true;
  GetNode().SetActive(true);
}

void View::Hide() {
  _isShown = _isSpinning = false;
  _flashesLeft = 0;
  _chances->SetActive(false);
  GetNode().SetActive(false);
}

void View::Suspend() {
  _chances->SetActive(false);
  GetNode().SetActive(false);
}
void View::Resume() {
  GetNode().SetActive(true);
  PlaySound("interface/skins_open");
}

// --- a spin ------------------------------------------------------------------------------------------------

void View::Play(const SkinGachaSpin& spin, std::function<void()> onStopped) {
  _spin = spin;
  _onStopped = std::move(onStopped);
  SetButtons(false, false, false, 0);
  _chances->SetActive(false);
  const bool isPromised = spin.PitySpinsLeft > 0 && spin.PityRarity != ItemSkinRarity::Common;
  _note->SetText(isPromised ? Ln::Get(kPityTexts[int(spin.PityRarity)], spin.PitySpinsLeft) : "");
  _note->color = engine::Color();

  const int strip = int(spin.Strip.size());
  const int lead = kCellsSeen / 2 + 1;  // the cell in the middle at the start
  _target = lead + strip * kLoops + ((spin.ResultIndex - lead) % strip + strip) % strip;
  _pool = strip * int(std::ceil(float(kCellsSeen + 2) / float(strip)));
  for (int i = 0; i < std::max(_pool, int(_cells.size())); ++i) {
    core::RewardCardView& cell = Cell(size_t(i));
    cell.GetNode().SetActive(i < _pool);
    if (i >= _pool) continue;
    const ItemSkin& skin = spin.Strip[size_t(i % strip)];
    cell.Set({.rarity = RarityOf(skin.Rarity())});
    if (const engine::Sprite* picture = _icons->Draw(*skin.Item, skin.Pattern)) cell.icon->SetSprite(picture);
    Gleam::Show(*cell.icon, skin.Pattern);
  }
  _from = -float(lead) * kCellStep, _to = -float(_target) * kCellStep;
  _elapsed = 0, _passed = 0, _flashesLeft = 0;
  _isSpinning = true;
  Place(_from);
}

// Each cell is used again and again; their number is a multiple of the strip's, so each keeps its picture.
void View::Place(float position) {
  const int first = int(std::floor(-position / kCellStep)) - _pool / 2;
  for (int i = first; i < first + _pool; ++i) {
    engine::Node& cell = _cells[size_t((i % _pool + _pool) % _pool)]->GetNode();
    cell.Require<engine::Box>().SetPosition({position + float(i) * kCellStep, 0});
  }
}

void View::OnUpdate() {
  const float step = std::min(engine::TheClock().UnscaledDeltaTime(), kMaxSpinStep);
  Flash(step);
  if (!_isSpinning) return;
  _elapsed += step;
  const float rest = 1 - engine::Clamp01(_elapsed / kSpinDuration);
  const float position = _from + (_to - _from) * (1 - rest * rest * rest);
  Place(position);
  const int passed = int(std::floor((_from - position) / kCellStep + 0.5f));
  if (passed > std::exchange(_passed, std::max(passed, _passed))) PlaySound("interface/skins_tick", 0.4f);
  if (_elapsed >= kSpinDuration) Finish();
}

void View::Finish() {
  _isSpinning = false;
  const ItemSkinRarity rarity = _spin.Result().Rarity();
  _cells[size_t(_target % _pool)]->SetState(core::RewardState::Ready);
  _note->SetText(
      fmt::format("{} · {}", _spin.Result().Pattern->DisplayName(), Ln::Get(kRarityNames[int(rarity)])));
  _note->color = core::ColorOf(RarityOf(rarity));
  PlaySound(kStopSounds[int(rarity)]);
  _flashesLeft = rarity == ItemSkinRarity::Legendary ? 2 : 1;
  _flashed = 0;
}

// The buttons come when it has died away.
void View::Flash(float step) {
  if (_flashesLeft == 0) return _flash->color.a = 0, void();
  _flashed += step;
  _flash->color = core::ColorOf(RarityOf(_spin.Result().Rarity()))
                      .WithAlpha(0.7f * (1 - engine::Clamp01(_flashed / kFlashDuration)));
  if (_flashed < kFlashDuration) return;
  _flashed = 0;
  if (--_flashesLeft == 0 && _onStopped) std::exchange(_onStopped, nullptr)();
}

}  // namespace skins
