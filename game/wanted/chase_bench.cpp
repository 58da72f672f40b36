// The busiest minute: five stars through Downtown at 100 km/h by night, with traffic, people, the mini map and the radio.
// His pet is out, lava flows over his car, an advert and two quests stand on the display, and again and again ten rockets
// burst before him at once.

#include <fmt/core.h>
#include <sys/resource.h>

#include <algorithm>
#include <map>
#include <optional>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/renderer.h"
#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "engine/ui/ui.h"
#include "game/core/base/tags_layers.h"
#include "game/core/start/provider_container.h"
#include "game/passes/quests/sbp_dq_provider.h"
#include "game/passes/sbp_provider.h"
#include "game/pets/mind/pet_controller.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/markers/markers.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/testing/background_work.h"
#include "game/testing/driver.h"
#include "game/vehicles/features/extras/vehicle_music_player.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/wanted/pursuit_fixture.h"

namespace wanted::test {
namespace {

using engine::QualityLevel;
using engine::test::Figure;
using engine::test::Median;

constexpr float kMidnight = 0.75f;  // of a day that begins at sunrise
constexpr float kSpeed = 100;       // km/h
constexpr QualityLevel kPlayersLow = QualityLevel::Medium, kPlayersMedium = QualityLevel::High;
constexpr double kLength = 60;         // s
constexpr float kBeforeCorner = 7.5f;  // m; who turns there comes out between the lanes, not in the wrong one
const std::vector<engine::Vec2> kLap{{600, -300}, {600, -600}, {300, -600}, {300, -300}};

// What else he has with him, and whether it was there all the time.
struct Company {
  explicit Company(Pursuit& chase) : game(chase.game) {
    game.InventoryMachine->AddItem(engine::TheContent().Find<state::ItemObject>("items/pet_dog_armed"), 1);
    chase.run.WaitFor("the pet", [this] { return Pets().Unit(); });
    WearLava();
    core::ProviderContainer& services = *game.ProviderContainer;
    services.SaveMachine->AdvertsStorage->GetData().bannerCooldown = engine::TheClock().UnixSeconds() - 5000;
    services.AdvertsProvider->UpdateConfigDependencies();  // the strip's time has come
    quests = services.SbpProvider->GetQuests().GetTrackers();
    std::erase_if(quests, [](const auto& quest) { return quest->IsFinished(); });
    quests.resize(2);
    for (const passes::QuestPtr& quest : quests) quest->CreateProgress(1000000);
  }
  // The dearest of all patterns.
  void WearLava() {
    skins::ItemSkinsProvider& patterns = *game.ProviderContainer->ItemSkinsProvider;
    auto* comet = engine::TheContent().Find<state::ItemObject>("items/comet");
    patterns.AddOwnedWithoutSave(comet, patterns.Config().GetPattern("lava"));
    patterns.Equip(comet, patterns.Config().GetPattern("lava"));
  }
  // Once a second. The quests go on all the time, so their cards stay.
  void Look(engine::Node& car) {
    ++looks;
    if (const engine::Node* pet = Pets().GetAttacker()) pet->Require<scene::IDamage>().SetImmortal(true);
    seen["pet"] += Pets().Unit() && !Pets().IsUnitDead();
    seen["pattern"] += std::ranges::any_of(car.GetBelow<engine::MeshRenderer>(true), [](auto* part) {
      return part->material && part->material->pattern;
    });
    seen["advert"] += engine::TheUi().FindElement("Strip") != nullptr;
    const engine::Node* cards = engine::TheUi().FindElement("QuestCards");
    seen["quest"] += cards && cards->ChildCount() > 0;
    for (const passes::QuestPtr& quest : quests) quest->OnChangedEvent(*quest, true);
  }
  void Check() const {
    for (const auto& [what, times] : seen) {
      const int least =
          what == "quest" ? looks / 2 : looks * 9 / 10;  // its card gives way to what matters more
      if (times < least)
        throw engine::InvalidOperation(fmt::format("His {} was there {} of {} times.", what, times, looks));
    }
  }
  pets::PetController& Pets() const { return *game.Find<pets::PetController>(); }

  scene::GamePlayHandler& game;
  std::vector<passes::QuestPtr> quests;
  std::map<std::string, int> seen;
  int looks = 0;
};

// Keeps the chase going, and tells afterwards whether it was the chase that it should be.
struct Witness : engine::Component {
  Witness(Pursuit& chase, game::test::Driver& driver, Company& company)
      : chase(chase), driver(driver), company(company), street(chase.walker) {}
  void OnUpdate() override {
    chase.SetStars(5);
    topSpeed = std::max(topSpeed, driver.Speed());
    metres += std::fabs(driver.Speed()) / 3.6f * engine::TheClock().DeltaTime();
    mostPolice = std::max(mostPolice, chase.PoliceLeft());
    if (++frames % 60 == 0) street.Look(), company.Look(*driver.Vehicle()->GetTransform());
    if (frames % 90 == 0) Blast();
    KeepHimMoving();
  }
  // All that is seen and heard of them; they harm nobody, or the chase would be over.
  void Blast() {
    for (int i = 0; i < 10; ++i)
      chase.game.EffectsHandler->PlayEffect(
          core::EffectName::RocketExplosion,
          driver.Vehicle()->GetTransform()->ToWorld({i % 2 ? 5.0f : -5.0f, 0, 15 + 4.0f * float(i)}));
  }
  // He steers round nobody. When they have slowed him down, he slips through them until he is under way again.
  void KeepHimMoving() {
    standing = std::fabs(driver.Speed()) < 25 ? standing + engine::TheClock().DeltaTime() : 0;
    if (driver.Vehicle() && standing > 2) PutBackOnTheLap();
    if (!driver.Vehicle() || (driver.Speed() > 40 && driver.Speed() < 80)) return;
    const auto others = core::TagsLayers::MaskOf({"Vehicles", "AICharacter", "AIRagdoll"});
    driver.Vehicle()->GetTransform()->GetBelow<engine::RigidBody>().at(0)->SetExcludedLayers(
        engine::LayerMask(driver.Speed() < 80 ? others : 0));
  }
  void PutBackOnTheLap() {
    const engine::Vec2 here(driver.Position().x, driver.Position().z);
    engine::Vec2 best, ahead;
    for (size_t i = 0; i < kLap.size(); ++i) {
      const engine::Vec2 from = kLap[i], way = kLap[(i + 1) % kLap.size()] - from;
      const engine::Vec2 on =
          from + way * engine::Clamp01(engine::Vec2::Dot(here - from, way) / way.SqrLength());
      if ((on - here).SqrLength() < (best - here).SqrLength()) best = on, ahead = way.Normalized();
    }
    driver.Vehicle()->GetTransform()->SetPose({best.x, 0.8f, best.y},
                                              engine::Quat::LookRotation({ahead.x, 0, ahead.y}));
    standing = 0;
  }
  void Check() const {
    company.Check();
    if (topSpeed > 0.95f * kSpeed && metres > 1000 && mostPolice >= 10 && street.mostPedestrians >= 10 &&
        street.mostRiders >= 5)
      return;
    throw engine::InvalidOperation(
        fmt::format("That was no chase: {:.0f} m at up to {:.0f} km/h, {} police, {} people, {} cars.",
                    metres, topSpeed, mostPolice, street.mostPedestrians, street.mostRiders));
  }

  Pursuit& chase;
  game::test::Driver& driver;
  Company& company;
  game::test::StreetWatch street;
  float topSpeed = 0, metres = 0, standing = 0;
  size_t mostPolice = 0;
  int frames = 0;
};

struct Chase : Pursuit {
  // Without a quality nothing is drawn.
  explicit Chase(std::optional<QualityLevel> quality = {})
      : Pursuit(
            [=](engine::EngineOptions& options) {
              options.draws = quality.has_value();
              if (quality) options.quality = int(*quality);
            },
            false),
        driver(run, walker) {
    engine::TheRenderer().skipsFrames = true;
    game::test::FinishBackgroundWork({450, 0, -450});
    NeverHarmOrArrestHim();
    game.DayNightCycleHandler->SetDayPercent(kMidnight);
    PutAt({310, -310});
    run.Seconds(20);                                                     // the streets fill
    engine::Node& car = driver.Park("units/comet", {320, 0, -294}, 90);  // its door at the kerb
    car.Require<scene::IDamage>().SetImmortal(true);
    car.AddComponent<scene::Immortal>();  // or a tank's shell throws it over the houses, and he loses his way
    company.emplace(*this);
    run.Seconds(0.5);
    driver.PutBeside(car);
    if (!driver.GetIn(car)) throw engine::InvalidOperation(driver.Where());
    run.WaitFor("the radio", [this] { return game.Find<vehicles::VehicleMusicPlayer>()->IsPlayingMusic(); });
    SetStars(5);
    run.Seconds(5);
  }

  // Returns how far he came, in metres.
  float Drive() {
    auto& witness = engine::Node::Create("Witness").AddComponent<Witness>(*this, driver, *company);
    std::vector<engine::Vec2> route{{350, -300}};  // from the kerb to between the lanes
    for (int lap = 0; lap < 2; ++lap) route.insert(route.end(), kLap.begin(), kLap.end());
    driver.Follow(route, kSpeed, kLength, kBeforeCorner);
    witness.Check();
    return witness.metres;
  }

  game::test::Driver driver;
  std::optional<Company> company;
};

// Counts what every frame of the chase draws.
struct DrawCounter : engine::Component {
  void OnUpdate() override {
    engine::TheRenderer().skipsFrames = false;
    engine::test::FillNoPixels();
    if (++frame <= 2) return;  // the first picture of a world belongs to its loading screen
    const auto& last = engine::TheRenderer().GetStatistics();
    calls.push_back(last.drawCalls);
    triangles.push_back(last.triangles + last.shadowTriangles);
  }

  int frame = 0;
  std::vector<double> calls, triangles;
};

// Times some frames in a row now and then. Only the first doesn't count: it makes up for those that were not drawn.
struct Photographer : engine::Component {
  static constexpr int kPeriod = 300, kDrawn = 20;  // frames

  void OnUpdate() override {
    engine::Renderer& renderer = engine::TheRenderer();
    const int step = frame++ % kPeriod;
    if (step > 1 && step <= kDrawn) {
      milliseconds.push_back(renderer.GetStatistics().milliseconds);
      processorMilliseconds.push_back(renderer.GetStatistics().processorMilliseconds);
    }
    renderer.measures = true;
    renderer.skipsFrames = step >= kDrawn;
  }

  int frame = 0;
  std::vector<double> milliseconds, processorMilliseconds;
};

ENGINE_BENCH(chase_frame) {
  Chase chase;
  engine::test::FrameTimes frames;
  const float metres = chase.Drive();
  Figure("chase_frame", frames.Median(), "ms");
  Figure("chase_frame_p99", frames.Percentile(99), "ms");
  Figure("chase_frame_worst", frames.Worst(), "ms");
  Figure("chase_length", metres, "m");
}

ENGINE_BENCH(chase_draw_medium) {
  Chase chase(kPlayersMedium);
  auto& drawn = engine::Node::Create("DrawCounter").AddComponent<DrawCounter>();
  chase.Drive();
  Figure("chase_draw_calls", Median(drawn.calls), "calls");
  Figure("chase_draw_calls_most", std::ranges::max(drawn.calls), "calls");
  Figure("chase_triangles", Median(drawn.triangles) / 1000, "thousand");
  Figure("chase_triangles_most", std::ranges::max(drawn.triangles) / 1000, "thousand");
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  Figure("chase_memory", double(usage.ru_maxrss) / 1024, "MB");
}

ENGINE_BENCH(chase_draw_low) {
  Chase chase(kPlayersLow);
  auto& photographer = engine::Node::Create("Photographer").AddComponent<Photographer>();
  chase.Drive();
  Figure("chase_draw_low", Median(photographer.milliseconds), "ms");
  // Hardly more on a busy machine. Without a graphics card the processors share nine tenths of it.
  Figure("chase_draw_low_processors", Median(photographer.processorMilliseconds), "ms");
}

}  // namespace
}  // namespace wanted::test
