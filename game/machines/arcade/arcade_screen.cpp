/*
 * Runs the cabinet's screen: a list of cards on which the games play themselves, one game at a
 * time, and its end. Play pays, makes the game, attaches the listeners and calls Begin; from then
 * on OnUpdate steers and ticks it, and its events change the score or bring up the end. Each of
 * these views is built anew through Show, which first destroys the one before. _game tells the
 * list from a game, _wheel is set beside it for the wheel alone, and _isOver marks the end of a
 * game until the next Begin.
 */
#include "game/machines/arcade/arcade_screen.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pen.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/live_texts.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/dear_question.h"
#include "game/core/screens/windows/page.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/machines/arcade/arcade_screen_handler.h"
#include "game/machines/arcade/brick_breaker_game.h"
#include "game/machines/arcade/runner_games.h"
#include "game/machines/arcade/snake_game.h"
#include "game/machines/arcade/wheel_game.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/ui/widgets/balances.h"
#include "game/ui/widgets/ribbon.h"

namespace machines {

namespace make = engine::make;
namespace pieces = core::pieces;
using cabinet::kDeck;
using core::Ln;
using core::Pen;
using core::WordIDs;
using engine::Color;
using engine::Place;
using engine::Vec2;
using make::Element;
using Align = engine::LayoutGroup::Align;

constexpr Color kPink = Color::Hex(0xFF5FA2);
constexpr float kAct = core::PagePlan::kAct;  // the yellow button's width

// Of a card: somebody plays there.
struct ArcadeScreen::Demo : engine::Tracked {
  const MiniGameConfig* config = nullptr;
  // Null for the wheel, whose card turns by the clock instead.
  std::unique_ptr<IMiniGame> game;
  // Follows the game's own focus with a delay, so that the card's view glides.
  Vec2 focus;
  float rest = 0;  // seconds until it is played again
};

// Tries one kind of config after the other. What is none of the first four has to be a wheel,
// since the cast of a reference throws when it does not fit. The wheel alone gets the provider,
// because it spends and wins during play.
std::unique_ptr<IMiniGame> ArcadeScreen::MakeGame(const MiniGameConfig& config, ArcadeProvider& provider) {
  if (auto* snake = dynamic_cast<const SnakeConfig*>(&config)) return std::make_unique<SnakeGame>(*snake);
  if (auto* bricks = dynamic_cast<const BrickBreakerConfig*>(&config))
    return std::make_unique<BrickBreakerGame>(*bricks);
  if (auto* gull = dynamic_cast<const FlappyConfig*>(&config)) return std::make_unique<FlappyGame>(*gull);
  if (auto* dodo = dynamic_cast<const DinoConfig*>(&config)) return std::make_unique<DinoGame>(*dodo);
  return std::make_unique<WheelGame>(dynamic_cast<const WheelConfig&>(config), provider);
}

ArcadeScreen::ArcadeScreen(ArcadeProvider* provider, ArcadeScreenHandler* news)
    : _provider(*provider), _news(*news) {}
// Stands here, where Demo is a complete type, as the owning pointers need that to delete it.
ArcadeScreen::~ArcadeScreen() = default;

// Starts a demo for every game but the wheel, each on a field of fixed size that is set before the
// start. Nobody listens to their sounds or scores. The list of games must not be empty, because
// its first entry is chosen here.
void ArcadeScreen::OnCreated() {
  _tune = GetNode().AddComponent<engine::AudioSource>();
  for (const MiniGameConfig* config : _provider.GetData().games) {
    auto& demo = *_demos.emplace_back(std::make_unique<Demo>());
    demo.config = config;
    if (config->ArcadeType == ArcadeTypes::Wheel) continue;
    demo.game = MakeGame(*config, _provider);
    demo.game->SetField({1888, 868});
    // Just sets the pause. PlayDemos starts the game again later, outside the game's own event.
    demo.game->OnGameOver.Add(&demo, [&demo](int) { demo.rest = 1.5f; });
    demo.game->StartGame();
  }
  _chosen = _demos.front()->config;
  ShowList();
}

static shop::UniteShopProvider& Shop() { return *core::ProviderContainer::Instance->UniteShopProvider; }

// Steering comes before the tick, so that a push counts in the same frame. While the shop is open
// the whole cabinet stands still, demos and running game alike. The field's size is passed on in
// every frame, because the screen may change its shape during a game.
void ArcadeScreen::OnUpdate() {
  if (Shop().HasScreen()) return;  // it stands before the cabinet
  Steer();
  RefreshPrices();
  const float seconds = engine::TheClock().DeltaTime();
  if (!_game) return PlayDemos(seconds);
  if (_field) _game->SetField(_field->ActualSize());
  _game->Tick(seconds);
  if (_hint) _hint->SetActive(_game->IsWaiting());
  if (_wheel) RefreshWheel();
  // Counts down the pause that ShowEnd has set and then lets the buttons answer again.
  if (_calm > 0 && (_calm -= seconds) <= 0) _stage->Require<engine::CanvasGroup>().SetInteractable(true);
}

void ArcadeScreen::PlayDemos(float seconds) {
  constexpr float kCalm = 3;  // how fast a card follows its hero
  for (const auto& demo : _demos) {
    if (!demo->game) continue;
    // Runs once, in the frame in which the pause runs out: with 1.5 seconds at 60 frames a second,
    // after about 90 frames. Until then the game ticks on without a player.
    if (demo->rest > 0 && (demo->rest -= seconds) <= 0) demo->game->StartGame();
    if (demo->rest <= 0) demo->game->PlayItself();
    demo->game->Tick(seconds);
    // The share is held at 1, because a frame of half a second would give 1.5 and throw the view
    // past its hero.
    demo->focus = Vec2::Lerp(demo->focus, demo->game->Focus(), std::min(1.0f, kCalm * seconds));
  }
}

// --- what he does ----------------------------------------------------------------------------------------------------

void ArcadeScreen::Steer() {
  const engine::Input& input = engine::TheInput();
  // Makes -1, 0 or 1 of the stick, the pads on the screen and the keys together. Opposite ways
  // held at once cancel out to 0. The pad numbers are those that Ways hands out: left, right,
  // down, up.
  auto axis = [&](const char* name, int low, engine::Key lowKey, int high, engine::Key highKey) {
    constexpr float kStick = 0.5f;  // how far it is pushed
    const float way = input.Axis(name);
    // The list is left to the stick: right on the cross presses "Play".
    auto held = [&](int pad, engine::Key key) {
      return _game && ((_pads[pad] && _pads[pad]->IsHeld()) || input.IsDown(key));
    };
    return float(way > kStick || held(high, highKey)) - float(way < -kStick || held(low, lowKey));
  };
  const Vec2 way(axis("Horizontal", 0, engine::Key::PadLeft, 1, engine::Key::PadRight),
                 axis("Vertical", 2, engine::Key::PadDown, 3, engine::Key::PadUp));
  // Keeps the last direction, so that the list moves one card for a push however long it is held,
  // while a game hears the held direction in every frame.
  const Vec2 before = std::exchange(_way, way);
  if (_game && !_isOver) {
    _game->Steer(way);
    if (input.WentDown("Jump")) _game->Act();
  } else if (!_game && way != before) {
    // The list has two in a column.
    const int last = int(_demos.size()) - 1;
    const auto at = std::ranges::find(_demos, _chosen, [](const auto& demo) { return demo->config; });
    // Right and left move by a whole column, up and down by one card. With five games, right from
    // the fourth card (3) gives 5, which is held at 4; down from the second (1) leads to the top
    // of the next column. When the clamp leads back to the same card, nothing happens.
    const int next = int(at - _demos.begin()) + 2 * int(way.x) - int(way.y);
    if (const MiniGameConfig* game = _demos[size_t(std::clamp(next, 0, last))]->config; game != _chosen)
      Choose(*game);
  }
}

// The card before counts as closed only if he had picked it himself; the one that is chosen at the
// start, or left over after a game, does not. Picking the same card again is reported, but closes
// nothing.
void ArcadeScreen::Choose(const MiniGameConfig& game) {
  if (_hasChosen && &game != _chosen) _news.OnArcadeTypeCloseClickedEvent(_chosen->ArcadeType, InfoPlacement);
  _hasChosen = true;
  _chosen = &game;
  Sound("arcade/button");
  _news.OnArcadeTypeClickedEvent(game.ArcadeType);
  ShowList();
}

void ArcadeScreen::Play() {
  _hasChosen = false;
  _news.OnArcadeTypePlayClickedEvent(_chosen->ArcadeType);
  // Pays first. When that fails no game is made, so the list stays behind the shop.
  if (!_provider.BuyGame(*_chosen)) return SellTokens();
  _game = MakeGame(*_chosen, _provider);
  _wheel = dynamic_cast<WheelGame*>(_game.get());
  // Attached before Begin, because the start may already tell a score, and the wheel's start asks
  // for its screen.
  _game->OnScoreChanged.Add(this, &ArcadeScreen::OnScore);
  _game->OnGameOver.Add(this, &ArcadeScreen::OnGameOver);
  _game->OnSound.Add(this, [this](const char* clip) { Sound(clip); });
  if (_wheel) Listen(*_wheel);
  Begin();
}

void ArcadeScreen::Listen(WheelGame& wheel) {
  wheel.OnNoSpins.Add(this, [this] { Sound("interface/no_money"); });
  // This is what builds the wheel's screen. The other listeners use widgets that ShowWheel makes,
  // so the sectors have to be told before a spin is played.
  wheel.OnSectorsChanged.Add(this, &ArcadeScreen::ShowWheel);
  wheel.OnSpinPlayed.Add(this, [this] {
    _won->SetText("");
    _news.OnSpinPlayedEvent(_provider.GetSpinsAmount(), _provider.GetLifetimeSpinAmount());
  });
  wheel.OnRewardReceived.Add(this, [this](const SectorContent& sector, const std::string& prize) {
    _news.OnSpinWinEvent(sector.SectionType, prize, sector.Amount, _provider.GetLifetimeSpinAmount());
    const bool isMoney = sector.SectionType == WheelSectionType::Soft;
    // A prize comes as the key of its word and is shown by name; an empty one means an amount, of
    // money or of tokens.
    _won->SetText(!prize.empty() ? Ln::Get(prize)
                                 : "+" + core::Number(sector.Amount) +
                                       (isMoney ? " <sprite=money>" : " <sprite=token>"));
  });
}

// Plays the same game object again, so the listeners of Play stay attached and must not be added a
// second time. The event for the advert is raised only after the price has been paid.
void ArcadeScreen::Restart() {
  _news.OnArcadeTypeRetryClickedEvent(_chosen->ArcadeType, _score);
  if (!_provider.BuyGame(*_chosen)) return SellTokens();
  _provider.OnShowAdEvent();
  Begin();
}

// _isOver is cleared first, since Show and Watch go by it. ShowGame has to come before SetField,
// because it makes the field that is measured, and the size has to be known before the start.
void ArcadeScreen::Begin() {
  _isOver = false;
  Sound("arcade/start");
  if (_wheel) return _game->StartGame();  // it says what its sectors are
  ShowGame();
  _game->SetField(_field->ActualSize());
  _game->StartGame();
}

void ArcadeScreen::OnScore(int score) {
  _score = score;
  if (_number) _number->SetText(core::Number(score));
  // With 2 lives left, hearts 0 and 1 stay and the others go out. Games without hearts have an
  // empty list here.
  for (size_t i = 0; i < _hearts.size(); ++i) {
    if (_hearts[i]) _hearts[i]->SetActive(int(i) < _game->Lives());
  }
}

void ArcadeScreen::OnGameOver(int score) {
  _isOver = true;
  // Read before FinishGame, which writes the new record; afterwards no score could be higher than
  // it. _isOver is set before ShowEnd, so that the balances come back into view.
  _isRecord = score > _provider.GetRecordByType(_chosen->ArcadeType);
  const int money = _provider.FinishGame(*_chosen, score);
  _news.OnArcadeTypeGameOverEvent(_chosen->ArcadeType, score, money);
  Tune("");
  Sound(_isRecord ? "arcade/record" : "arcade/over");
  ShowEnd(score, money, _isRecord);
}

// One step at a time: from a game to the list, and from the list out of the cabinet.
void ArcadeScreen::Back() {
  if (!_game) return _news.CloseScreen();
  CloseGame(_isOver ? GameOverPlacement : GameplayPlacement);
}

// The order matters. Finish needs the wheel alive, _wheel points into _game and so goes before it,
// and ShowList takes an empty _game as the sign that the list is on.
void ArcadeScreen::CloseGame(const char* placement) {
  if (_wheel) _wheel->Finish();
  _wheel = nullptr;
  _game.reset();
  _news.OnArcadeTypeCloseClickedEvent(_chosen->ArcadeType, placement);
  ShowList();
  _provider.OnShowAdEvent();
}

void ArcadeScreen::BuySpins(int count) {
  const auto& config = dynamic_cast<const WheelConfig&>(*_chosen);
  // The lower price holds for exactly ten. With the default prices ten spins cost 90 and not 10 *
  // 10 = 100; any other count pays the single price for each.
  const int price = count == 10 ? config.Buy10CostMem : count * config.Buy1CostMem;
  // Told before the purchase, so that the event carries the number of spins he had until now, and
  // only if the purchase can succeed.
  if (_provider.GetInventoryMachine().GetTokenAmount() >= price)
    _news.OnBuySpinEvent(count, _provider.GetSpinsAmount(), _provider.GetLifetimeSpinAmount());
  _provider.BuySpins(price, count) ? Sound("interface/buy") : SellTokens();
}

void ArcadeScreen::SellTokens() {
  Sound("interface/no_money");
  Shop().ShowBalance("arcade");
}

// --- what stands on the screen ---------------------------------------------------------------------------------------

void ArcadeScreen::Show(const cabinet::Look& look, const Element& screen, const Element& over,
                        const std::string& title) {
  // The widgets of the old stage go with it, which is why code that may run on another view tests
  // its references before use.
  if (_stage) _stage->Destroy();
  cabinet::Look watched = look;
  // Asked again and again by the cabinet, so it holds a reference that can tell when the screen is
  // gone.
  watched.stick = [self = engine::Ref(*this)] { return self ? self->Watch() : cabinet::Stick(); };
  // In a game nothing but the score matters.
  const bool hasBalances = !_game || _wheel || _isOver;
  auto balances =
      hasBalances ? ui::Balances({ui::BalanceOf::Money, ui::BalanceOf::Tokens}) : Element("None").Size(0, 0);
  _stage = &cabinet::Cabinet(watched, screen)
                .With(over, pieces::Head(title, _close, balances.Keep(_balances)))
                .Build(GetNode());
  // Building is what fills _close, so the listener has to come after it. The prices are set right
  // away too, not first in the next frame.
  _close->OnClick.Add(this, &ArcadeScreen::Back);
  RefreshPrices();
}

static Element Backdrop(Color low, Color top) {
  return core::Drawn("Backdrop",
                     [=](const Pen& pen, Vec2 size) {
                       pen.Box({-size.x / 2, -size.y / 2, size.x, size.y}, low, top);
                     })
      .Fill();
}
static Element WheelRoom() {
  return make::Layer("Room").With(Backdrop(Color::Hex(0xC23A8C), Color::Hex(0x4B2A8F)));
}
// How much of its size the wheel has on this screen.
static float WheelScale() {
  // Shrinks the wheel when the height above the deck, in the canvas's units, is less than 884, and
  // never enlarges it. A free height of 663 gives 0.75.
  return std::min(1.0f, (engine::TheUi().ScreenSize().y / engine::Canvas::Scale() - kDeck) / 884);
}

// Makes both "Play" and "Retry" and keeps either in _start, so RefreshPrices need not know which
// one is up. A free game shows the word without a price.
Element ArcadeScreen::PriceOf(const char* name, WordIDs word, void (ArcadeScreen::*pressed)()) {
  const int price = _chosen->Price;
  const std::string text = Ln::Get(word) + (price > 0 ? "  <sprite=token> " + core::Number(price) : "");
  return pieces::ActButton(name, kAct, cabinet::kButton).Keep(_start).Do([=, this](engine::Node& node) {
    auto& view = node.Require<core::PriceButtonView>();
    view.SetText(text);
    view.OnBuyEvent.Add(this, pressed);
    view.OnTooDearEvent.Add(this, pressed);  // which tells him
  });
}

void ArcadeScreen::RefreshPrices() {
  const int tokens = _provider.GetInventoryMachine().GetTokenAmount();
  auto refresh = [tokens](const engine::Ref<core::PriceButtonView>& button, int price) {
    // Runs in every frame, so it touches a button only when its state really changes. A button
    // that is not on the present view has an empty reference and is passed over.
    if (button && button->IsAffordable() != (tokens >= price)) button->SetAffordable(tokens >= price);
  };
  refresh(_start, _chosen->Price);
  // Past this point the chosen config is the wheel's, which the cast below relies on.
  if (!_wheel) return;
  const auto& config = dynamic_cast<const WheelConfig&>(*_chosen);
  refresh(_one, config.Buy1CostMem);
  refresh(_ten, config.Buy10CostMem);
}

Element ArcadeScreen::Card(const Demo& demo) const {
  const MiniGameConfig& config = *demo.config;
  const bool isChosen = &config == _chosen;
  const Color ink = cabinet::WordColor(isChosen);
  // Building a card changes nothing, but its button needs a screen that it may change later.
  auto* self = const_cast<ArcadeScreen*>(this);
  const std::string name = config.Name(), title = Ln::Get(config.GameTitleTextKey);
  auto choose = [self, &config](engine::Node& node) {
    node.Require<engine::Button>().OnClick.Add(self, [self, &config] { self->Choose(config); });
  };
  if (auto* wheel = dynamic_cast<const WheelConfig*>(&config)) {
    const float scale = 0.84f * WheelScale();
    // 8 degrees a second, so a full turn takes 45 seconds.
    auto turn = [] { return std::fmod(engine::TheClock().UnscaledTime() * 8, 360.0f); };
    // A free spin that is due counts as one more, though it is not yet in the record: 2 owned and
    // no time left show "x3".
    const int spins = _provider.GetSpinsAmount() + (_provider.GetRemainingTimeToFreeSpin() < 1);
    auto note = pieces::Plate("Spins", "counter").Pad({18, 4}).At(Place::RightBottom, 24, 14);
    note.With(make::Text("x" + std::to_string(spins), "message"));
    if (spins == 0) note.Hidden();
    auto inside = WheelRoom().With(cabinet::Wheel(wheel->Layout, turn, scale).Center(0, -104 * scale));
    return cabinet::GameCard(name, title, config.light, inside, note, isChosen).Do(choose);
  }
  auto scene = core::Drawn("Scene", [view = engine::Ref(demo)](const Pen& pen, Vec2 size) {
    constexpr float kZoom = 0.8f;
    if (!view) return;
    // How far the view may move from the middle before it would show what is outside the field. A
    // scene 800 wide sees 800 / 0.8 = 1000 units, so room.x is (1888 - 1000) / 2 = 444, and a hero
    // at 700 is followed no further than that.
    const Vec2 field(1888, 868), room = (field - size / kZoom) / 2;
    const Vec2 at(engine::Clamp(view->focus.x, -room.x, room.x),
                  engine::Clamp(view->focus.y, -room.y, room.y));
    view->game->Draw(pen.At(-at * kZoom, 0, {kZoom, kZoom}));
  });
  auto record = make::Row(8).With(
      make::Icon("trophy", 36).Tint(ink),
      make::Text(core::Number(_provider.GetRecordByType(config.ArcadeType)), "number").Tint(ink));
  return cabinet::GameCard(name, title, config.light, scene.Fill(), record.At(Place::RightBottom, 28, 12),
                           isChosen)
      .Do(choose);
}

void ArcadeScreen::ShowList() {
  Tune("arcade/hum");
  auto cards = make::Row(20).Across(Align::Stretch).Fill({44, 156, 44, kDeck + 28});
  // Two cards to a column, in the order of _demos; Steer reckons with the same order. With an odd
  // number the last column has a single card.
  for (size_t i = 0; i < _demos.size(); i += 2) {
    auto column = make::Column(20).Across(Align::Stretch).Grow().With(Card(*_demos[i]));
    if (i + 1 < _demos.size()) column.With(Card(*_demos[i + 1]));
    cards.With(column);
  }
  Show({kPink,
        {cabinet::Says(Ln::Get(_chosen->GameDescriptionTextKey))},
        {PriceOf("Play", WordIDs::menu_play, &ArcadeScreen::Play)},
        {}},
       Backdrop(Color::Hex(0x2B3A9E), Color::Hex(0x141C52)), cards, Ln::Get(WordIDs::app_arcade));
}

// What the thumbs need for it.
static std::vector<Element> Painted(const MiniGameConfig& game) {
  return {make::Title(Ln::Get(game.GameTitleTextKey), "shout").FontSize(72).Tint(game.light)};
}
// Gives two neighbouring pads: from 0 left and right, from 2 down and up. Their places in `pads`
// are the numbers by which Steer asks for them.
static std::vector<Element> Ways(engine::Ref<engine::HoldButton>* pads, int first) {
  constexpr const char *kNames[] = {"Left", "Right", "Down", "Up"},
                       *kIcons[] = {"back", "next", "down", "up"};
  std::vector<Element> ways;
  for (int i = first; i < first + 2; ++i) ways.push_back(cabinet::Pad(kNames[i], kIcons[i]).Keep(pads[i]));
  return ways;
}

// Draws through a reference that empties itself with the game, because the view may outlive it for
// a moment. The size is not used here; the game has it from SetField.
static Element Field(const IMiniGame& game) {
  return core::Drawn("Field",
                     [view = engine::Ref(game)](const Pen& pen, Vec2) {
                       if (view) view->Draw(pen);
                     })
      .Fill();
}

void ArcadeScreen::ShowGame() {
  Tune(_chosen->tune);
  cabinet::Look look{_chosen->light, {}, {}, {}};
  auto act = [this](const char* icon) {
    return core::WithKeyCap(cabinet::Pad("Act", icon, true).Do([this](engine::Node& node) {
      // Acts when the pad goes down and not when it is let go, so a jump comes without delay.
      node.Require<engine::HoldButton>().OnDown.Add(this, [this] { _game->Act(); });
    }),
                            "Space");
  };
  // The noodle needs all four ways and no act, the yard two ways and an act. The rest have the act
  // alone, and their title fills the other side.
  switch (_chosen->ArcadeType) {
    case ArcadeTypes::Snake:
      look.left = Ways(_pads, 0), look.right = Ways(_pads, 2);
      break;
    case ArcadeTypes::BrickBreaker:
      look.left = Ways(_pads, 0), look.right = {act("up")};
      break;
    default:
      look.left = Painted(*_chosen),
      look.right = {act(_chosen->ArcadeType == ArcadeTypes::Dino ? "jump" : "up")};
  }
  auto row =
      make::Row(8).Pad({16, 6, 20, 6}).With(pieces::Plate("Back", "pill").Fill(), make::Icon("trophy", 40));
  row.With(make::Text(core::Number(_provider.GetRecordByType(_chosen->ArcadeType)), "number"));
  const auto* bricks = dynamic_cast<const BrickBreakerConfig*>(_chosen);
  // Sized once, before the hearts are built: each icon writes its reference into its own place in
  // this list, which must not move in between.
  _hearts.assign(bricks ? size_t(bricks->Lives) : 0, {});
  for (auto& heart : _hearts) row.With(make::Icon("heart", 40).Tint("danger").Keep(heart));
  auto score = make::Column(4).At(Place::LeftTop, 56, 40).Across(Align::Start);
  score.With(make::Text("0", "banner").Named("Score").FontSize(110).Keep(_number), row);
  auto hint = make::Title(Ln::Get(WordIDs::arcade_tap_to_start), "shout").FontSize(64).Center(0, 250);
  // "Tap to start" is answered wherever he taps.
  auto field = Field(*_game).Keep(_field).Do([this](engine::Node& node) {
    // Lets the bare field take touches, which the button on the next line lives on.
    node.Require<engine::Box>().blocksTouches = true;
    node.AddComponent<engine::HoldButton>().OnDown.Add(this, [this] { _game->Act(); });
  });
  Show(look, field, make::Layer("Over").With(score, hint.Keep(_hint)), "");
}

void ArcadeScreen::ShowEnd(int score, int money, bool isRecord) {
  // Read after FinishGame has run, so a new record already appears here as the best.
  const int best = _provider.GetRecordByType(_chosen->ArcadeType);
  auto panel = make::Panel("End").Width(720).Center(0, kDeck / 2).Across(Align::Center);
  panel.With(make::Title(Ln::Get(isRecord ? WordIDs::new_record_title : WordIDs::arcade_game_over), "shout"),
             make::Text(core::Number(score), "banner").Named("Score").FontSize(140),
             make::Text(Ln::Get(WordIDs::record, best), "number").Named("Record"));
  if (money > 0)
    panel.With(make::Text("+" + core::Strings::FormatMoney(money), "number").Named("Reward").FontSize(56));
  auto leave = make::Button("Leave", Ln::Get(WordIDs::races_leave)).Size(280, cabinet::kButton).FontSize(44);
  Show({_chosen->light,
        {leave.OnClick(this, &ArcadeScreen::Back)},
        {PriceOf("Retry", WordIDs::retry, &ArcadeScreen::Restart)},
        {}},
       Field(*_game).Keep(_field), panel, "");
  // His thumbs are still at work where the buttons are now.
  _calm = 0.8f;
  // Turned off for the 0.8 seconds of _calm; OnUpdate turns it on again.
  _stage->AddComponent<engine::CanvasGroup>().SetInteractable(false);
}

// --- the wheel -------------------------------------------------------------------------------------------------------

void ArcadeScreen::ShowWheel() {
  Tune("arcade/hum");
  const auto& config = dynamic_cast<const WheelConfig&>(*_chosen);
  auto spins = [this](const char* name, int count, int price, engine::Ref<core::PriceButtonView>& view) {
    const std::string text = "+" + std::to_string(count) + "  <sprite=token> " + core::Number(price);
    auto buy = [this, count, price] {
      // The answer may come later, when he has left the wheel or the whole screen, so both are
      // tested again before anything is bought.
      core::AskIfDear(price, core::PriceButtonView::Currency::Tokens, [self = engine::Ref(*this), count] {
        if (self && self->_wheel) self->BuySpins(count);
      });
    };
    return pieces::PriceButton(name, "normal")
        .Size(250, cabinet::kButton)
        .FontSize(44)
        .Keep(view)
        .Do([=, this](auto& node) {
          auto& button = node.template Require<core::PriceButtonView>();
          button.SetText(text);
          button.OnBuyEvent.Add(this, buy);
          // Goes the same way as an affordable press: BuySpins is refused, and the shop opens.
          button.OnTooDearEvent.Add(this, buy);
        });
  };
  auto spin = pieces::ActButton("Spin", kAct, cabinet::kButton).Keep(_act).Do([this](engine::Node& node) {
    auto& view = node.Require<core::PriceButtonView>();
    view.OnBuyEvent.Add(this, [this] { _game->Act(); });
    // With no spin left the press still goes to the wheel, which answers through OnNoSpins.
    view.OnTooDearEvent.Add(this, [this] { _game->Act(); });
  });
  const float scale = WheelScale();
  auto turn = [view = engine::Ref(*_wheel)] { return view ? view->Angle() : 0.0f; };
  auto room = WheelRoom().With(ui::Rays(2600, Color(1, 1, 1, 0.16f)),
                               cabinet::Wheel(_wheel->Sectors(), turn, scale).Center(0, -14 * scale));
  auto time =
      pieces::Countdown("FreeSpin").At(Place::LeftBottom, 56, kDeck + 40).Do([this](engine::Node& node) {
        _time = node.GetFirstBelow<core::CountdownText>(true);
      });
  auto won =
      make::Title("", "shout").Named("Won").FontSize(88).At(Place::RightBottom, 56, kDeck + 24).Keep(_won);
  // No real number of spins is -1, since PlaySpin holds it at 0 or more. So the call below is sure
  // to fill the new widgets, even if the number is the same as on the old view.
  _spins = -1;
  Show({_chosen->light,
        {spins("OneSpin", 1, config.Buy1CostMem, _one), spins("TenSpins", 10, config.Buy10CostMem, _ten)},
        {spin},
        {}},
       room, make::Layer("Over").With(time, won), Ln::Get(_chosen->GameTitleTextKey));
  RefreshWheel();
}

void ArcadeScreen::RefreshWheel() {
  // What it brings is his already, but the wheel shall tell him.
  _balances->SetActive(!_wheel->IsSpinning());
  const int spins = _provider.GetSpinsAmount();
  // The balances above are looked after in every frame; the texts below are set anew only when the
  // number of spins has changed.
  if (std::exchange(_spins, spins) == spins) return;
  _time->Count([this] { return core::TimeSpan::FromSeconds(_provider.GetRemainingTimeToFreeSpin()); },
               [](core::TimeSpan left) {
                 // Two digits each, 7 becoming "07". The longest cooldown, 86399 seconds, is
                 // 23:59:59 and so just fits into hours, minutes and seconds.
                 auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
                 return Ln::Get(WordIDs::freespin_timer, two(left.Hours()), two(left.Minutes()),
                                two(left.Seconds()));
               });
  _act->SetText(Ln::Get(WordIDs::arcade_spin) + "  x" + std::to_string(spins));
  _act->SetAffordable(spins > 0);
}

cabinet::Stick ArcadeScreen::Watch() const {
  constexpr float kLean = 14;  // degrees
  // Asks for _game as well, because _isOver stays set when he goes back to the list after an end.
  // The wheel comes before the general case, since _game is set for it too.
  if (_isOver && _game) return {{{0, 1}, 1, _isRecord ? 1.0f : 0.0f, !_isRecord}, 0};
  if (_wheel) return {{{0, 1}, 0.7f, _wheel->IsSpinning() ? 0.0f : 0.6f, _wheel->IsSpinning()}, 0};
  // The lean follows the way he steers, from -14 to 14 degrees, and is 0 when nothing is held.
  if (_game) return {{{_way.x * 0.6f, _way.y < 0 ? -0.6f : 1.0f}, 1, 0.6f}, kLean * _way.x};
  return {{{-0.8f, 0.8f}, 1, 0.8f}, -8};
}

void ArcadeScreen::Sound(const char* clip) const {
  engine::TheAudio().Play(engine::TheContent().Find<engine::AudioClip>(clip));
}

// An empty name stops the music.
void ArcadeScreen::Tune(const std::string& clip) {
  const auto* tune = clip.empty() ? nullptr : engine::TheContent().Find<engine::AudioClip>(clip);
  // A tune that is already set plays on. Without this the hum would begin anew with every card he
  // picks, because ShowList asks for it each time.
  if (_tune->clip == tune) return;
  _tune->Stop();
  _tune->clip = tune;
  _tune->loop = true;
  if (tune) _tune->Play();
}

}  // namespace machines
