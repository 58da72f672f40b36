// How the display is built, and how it joins the scene.

#include "engine/feedback/feedback.h"
#include "game/core/screens/display_slots.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/player/health/player_immortal_feature.h"
#include "game/player/hud/player_damage_screen_gfx.h"
#include "game/player/sights/player_nearest_interest_point_observer.h"
#include "game/player/swimming/player_map_limiter.h"
#include "game/profile/cards/memes_hint_controller.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/rent/police/rent_spawn_provider.h"
#include "game/skins/items/gacha/skin_gacha_presenter.h"
#include "game/state/counters/counter_widget.h"
#include "game/story/missions/widget/target_controller.h"
#include "game/ui/animation/shows.h"
#include "game/ui/hud/feature_dock.h"
#include "game/ui/hud/game_play_screen.h"
#include "game/ui/hud/hit_sides.h"
#include "game/ui/hud/low_health.h"
#include "game/ui/hud/status_views.h"
#include "game/ui/screens/screen_row.h"
#include "game/ui/widgets/amount_text_observers.h"
#include "game/ui/widgets/animated_slider.h"
#include "game/ui/widgets/balances.h"
#include "game/ui/widgets/fitters.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::ScreenPlan;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

constexpr float kBarWidth = ScreenPlan::kRadarSize;

// The pause button names its key only while that key pauses.
class MenuKeyHint : public engine::Component {
 public:
  void OnCreated() override { _hint = GetNode().FindBelow("Key"); }
  void OnLateUpdate() override { _hint->SetActive(!core::TakesMenuKey::IsTaken()); }

 private:
  engine::Ref<Node> _hint;
};

// White, stronger towards the edges: the middle of the picture stays clear. Faint beside the side that a hit came from.
engine::TextureRef MakeEdges() {
  constexpr int kSize = 64;
  std::vector<uint8_t> pixels;
  for (int i = 0; i < kSize * kSize; ++i) {
    float x = float(i % kSize) / (kSize - 1) * 2 - 1, y = float(i / kSize) / (kSize - 1) * 2 - 1;
    float edge = engine::Clamp01((std::hypot(x, y) - 0.45f) / 0.9f);
    pixels.push_back(uint8_t(edge * 110));
  }
  return engine::Texture::FromPixels(kSize, kSize, std::move(pixels), engine::Texture::Format::Alpha);
}

// On a canvas of its own, which reaches under a notch and lies below the controls.
make::Element DamageFlash(engine::Ref<player::PlayerDamageScreenGFX>& flash, engine::Ref<HitSides>& sides,
                          engine::Ref<LowHealth>& lowHealth) {
  auto picture = make::Picture("Hurt", 0, 0).Fill().Tint("danger").Do([](Node& node) {
    node.Require<engine::Image>().texture = MakeEdges();
  });
  return make::Screen("Damage", core::CanvasOrder::kControls - 1)
      .With(picture.Component<player::PlayerDamageScreenGFX>().Keep(flash),
            make::Layer("LowHealth")
                .Component<engine::FeedbackPlayer>(std::string("ui/heartbeat"))
                .Component<LowHealth>()
                .Tint("danger")
                .Keep(lowHealth),
            make::Layer("HitSides").Component<HitSides>().Tint("danger").Keep(sides))
      .Do([](Node& node) { node.Require<engine::Canvas>().safeArea = false; });
}

make::Element GlidingBar(const char* name, const char* icon, const char* color, float width = kBarWidth) {
  return pieces::Gauge(name, icon, color, width, 32).Component<AnimatedSlider>();
}

make::Element AirBar() {
  return GlidingBar("Air", "air", "sea").Component<AirSlider>().Hidden().Do([](Node& node) {
    auto& air = node.Require<AirSlider>();
    air.show = shows::PopIn(node);
    air.hide = shows::FadeOut(node);
    air.show->Events().onStarted.Add([&node] { node.SetActive(true); });
    air.hide->Events().onComplete.Add([&node] { node.SetActive(false); });
  });
}

make::Element NearestSight() {
  return pieces::Plate("Sight", "pill")
      .Pad({12, 6, 20, 6})
      .With(make::Row(8).With(make::Icon("pin", 28), make::Text("", "message")))
      .Component<PlayerPointOfInterestView>()
      .Hidden();
}

make::Element VehicleHealthBar() {
  return GlidingBar("VehicleHealth", "hud/wrench", "confirm", 224)
      .With(make::Text("", "hud small").Fill({56, 0, 16, 0}).Align(Place::Center))
      .Component<VehicleHealthView>()
      .Do([](Node& node) {
        node.Require<VehicleHealthView>().value = node.GetFirstBelow<engine::Label>(true);
      })
      .Hidden();
}

make::Element LiveBalance(const char* name, const char* icon, float height,
                          engine::Ref<ItemAmountTextObserver>& amount) {
  return Balance(name, icon, height).Do([&amount](Node& node) {
    amount = node.GetFirstBelow<engine::Label>(true)->GetNode().AddComponent<ItemAmountTextObserver>();
  });
}

// One of the two stands beside the radar. On a long phone that is the mission, which has no room above the left thumb;
// elsewhere the sight, which comes and goes on the way and would push the mission up and down.
class BesideRadar : public engine::Component {
 public:
  explicit BesideRadar(engine::Ref<Node>* mission) : _mission(*mission) {}
  void OnCreated() override { _sight = GetNode().FindBelow("Sight"); }
  void OnUpdate() override {
    engine::Canvas* canvas = _mission->Require<engine::Box>().GetCanvas();
    const bool isLow = canvas && canvas->ActualSize().y < kLow;
    constexpr engine::Vec2 kBeside(ScreenPlan::kRadarSize + 8, 0), kOnItsFoot(4, 52 - ScreenPlan::kRadarSize);
    Put(*_mission, isLow, kBeside);
    // On a narrow screen stars and adverts reach the radar.
    Put(*_sight, !isLow, core::IsNarrowScreen() ? kOnItsFoot : kBeside);
  }

 private:
  static void Put(Node& node, bool isBeside, engine::Vec2 spot) {
    auto& box = node.Require<engine::Box>();
    if (isBeside == box.ignoresGroup && (!isBeside || box.Position() == spot)) return;
    box.ignoresGroup = isBeside;
    box.SetPlace(Place::LeftTop, spot);
    box.MarkLayout();
  }

  static constexpr float kLow = 1040;
  engine::Ref<Node> _mission, _sight;
};

const ScreenRow<GamePlayScreen> row("GamePlayScreen", [](scene::GamePlayHandler& game, GamePlayScreen& self) {
  core::ProviderContainer& services = *game.ProviderContainer;
  self.Init({*game.InventoryMachine, *game.PlayerMachine, *game.EventMachine, *game.PlayerHandler,
             *game.Find<player::PlayerImmortalFeature>(), *game.Find<player::PlayerMapLimiter>(),
             *services.UniteShopProvider, *services.CountersProvider, *services.DiscountOfferProvider,
             *services.SbpProvider, *services.ProfileLevelingProvider, *game.MissionsHandler,
             game.MiniMapModule->Navigator(), *game.Find<player::PlayerNearestInterestPointObserver>(),
             game.RentProvider, game.Find<shop::RentSpawnProvider>(),
             game.Find<profile::MemesHintController>()});
  auto& sight = *self.GetNode().GetFirstBelow<PlayerPointOfInterestView>(true);
  game.Find<skins::SkinGachaPresenter>()->OnSeenEvent.Add(&sight, &PlayerPointOfInterestView::SetSuppressed);
});

}  // namespace

GamePlayScreen& GamePlayScreen::Build(Node& node) {
  auto& self = node.AddComponent<GamePlayScreen>();
  auto status = make::Column(4)
                    .Named("Status")
                    .Component<core::KeepsMarkersOff>()
                    .Across(Align::Start)
                    .With(make::Element("Radar")
                              .Size(ScreenPlan::kRadarSize, ScreenPlan::kRadarSize)
                              .Hidden()
                              .Keep(self._radarSlot),
                          GlidingBar("Health", "heart", "danger")
                              .Component<PlayerHealthView>()
                              .Keep(self._playerHealthView)
                              .Keep(self._healthContainer),
                          GlidingBar("Immortality", "shield", "accent")
                              .Hidden()
                              .Keep(self._immortalSlider)
                              .Keep(self._immortalContainer),
                          AirBar().Keep(self._airBar), NearestSight(),
                          make::Column(8).Named("Mission").Component<core::KeepsMarkersOff>().Hidden().Keep(
                              self._missionSlot))
                    .Component<BesideRadar>(&self._missionSlot);
  auto balances = make::Column(8)
                      .Named("Balances")
                      .Component<core::KeepsMarkersOff>()
                      .Across(Align::End)
                      .With(LiveBalance("Money", "money", 60, self._moneyObserver),
                            LiveBalance("Tokens", "token", 50, self._tokenObserver));
  // Each shows once its feature is open.
  using Dock = FeatureDock;
  auto counter = state::CounterWidget::Look().At(Place::RightTop, 0, 4).Keep(self._shopCounterWidget);
  auto dock = Dock::Make({Dock::Feature("Shop", "cart", "Shop").With(counter).Keep(self._shopButton),
                          Dock::Feature("ProfileLevel", "star", "Levels"),
                          Dock::Feature("StarterPass", "trophy", "Pass").Keep(self._sbpEntryButtonView),
                          Dock::Feature("Progression", "pet", "Upgrades")},
                         {Dock::Caller("DiscountGifts", "gift").Keep(self._discountGiftsButton),
                          Dock::Caller("DiscountShop", "gem").Keep(self._discountShopButton),
                          Dock::Caller("Invasion", "warning"), Dock::Caller("Verity", "question")});
  // The driving screen has its small buttons on both sides of these.
  auto vehicle = make::Column(28).Named("Vehicle").With(VehicleHealthBar().Keep(self._vehicleHealthView),
                                                        pieces::Gauge("NitroBar", "bolt", "sky", 224, 32)
                                                            .Component<VehicleNitroView>()
                                                            .Hidden()
                                                            .Keep(self._vehicleNitroView));

  DamageFlash(self._damageGfx, self._hitSides, self._lowHealth).Build(node);
  make::Screen("Display", core::CanvasOrder::kDisplay)
      .Keep(self._root)
      .With(make::Layer("Safe").Component<SafeAreaFitter>().Component<AdvertRoomKeeper>().With(
          ScreenPlan::kStatus(status), ScreenPlan::kBalances(balances),
          ScreenPlan::kPause(make::IconButton("Pause", "pause", "hud"))
              .With(pieces::KeyHint("Esc").At(Place::Top, 0, -28))
              .Component<MenuKeyHint>()
              .Keep(self._pauseButton),
          dock, Dock::SkinCoins(), ScreenPlan::kVehicleGauges(vehicle)))
      .Build(node);
  self._targetController = story::TargetController::Build(*self._missionSlot);
  node.AddComponent<core::DisplaySlots>().radar = self._radarSlot;
  return self;
}

}  // namespace ui
