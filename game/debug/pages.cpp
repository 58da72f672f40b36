// The panel's first four pages.

#include <SDL2/SDL_clipboard.h>
#include <fmt/chrono.h>
#include <malloc.h>

#include "engine/app/application.h"
#include "engine/async/routine.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "game/core/config/game_config_provider.h"
#include "game/core/device/review_provider.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/core/settings/adaptive_quality_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/localisation.h"
#include "game/core/time/registration_provider.h"
#include "game/debug/debug_tools.h"
#include "game/debug/fps_measure.h"
#include "game/debug/rigs.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/quests/quests_storage.h"
#include "game/passes/sbp_provider.h"
#include "game/passes/seasons/battle_pass_storage.h"
#include "game/passes/seasons/sbp_storage.h"
#include "game/player/camera/camera_look.h"
#include "game/profile/exp_gain_data.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/services/adverts/max_sdk_provider.h"
#include "game/shop/segments/segmentation_data.h"
#include "game/shop/segments/segmentation_provider.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/skins/items/rabbit/rabbit_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/world/streaming/world_traverse.h"
#include "game/world/world_module.h"

namespace debug {

using engine::Environment;

namespace {

passes::DailyQuestsProvider& Quests() { return Services().SbpProvider->dailyQuestsProvider; }

passes::IQuestTracker* FirstQuest() {
  for (const auto& quest : Quests().GetTrackers()) {
    if (!quest->IsFinished()) return quest.get();
  }
  return nullptr;
}

void Ask(const char* question, std::function<void()> onYes) {
  core::YesNoDialog::Ask({.title = question, .text = "It cannot be undone.", .onYes = std::move(onYes)});
}

void ChangeLanguage(int step) {
  core::Localisation& words = core::Localisation::Current();
  const auto& all = NamesOf(core::SupportedLanguages()).All();
  const auto now = std::ranges::find(all, int(words.CurrentLanguage()), [](auto& one) { return one.first; });
  const int count = int(all.size()), next = (int(now - all.begin()) + step + count) % count;
  words.SetCurrentLanguage(core::SupportedLanguages(all[size_t(next)].first));
  Say(std::string(engine::NameOf(words.CurrentLanguage())));
}

engine::Task<> CleanGarbage() {
  Say("Очистка запущена...");
  co_await engine::TheContent().UnloadUnused();
  malloc_trim(0);
  Say("Очистка звершена");
}

Environment& Air() { return engine::TheRenderer().environment; }

// The hours would write it again.
void Hold() { Game().DayNightCycleHandler->Stop(); }

Level Light(const char* name, engine::Light Environment::*light) {
  return {name, 0, 3, [light] { return (Air().*light).intensity; },
          [light](float value) { Hold(), (Air().*light).intensity = value; }};
}
Level Whiteness(const char* name, engine::Light Environment::*light) {
  return {name, 0, 1, [light] { return (Air().*light).color.r; },
          [light](float value) {
            Hold(), (Air().*light).color = {value, value, value};
          }};
}
Level Value(const char* name, float least, float most, float Environment::*value) {
  return {name, least, most, [value] { return Air().*value; },
          [value](float to) { Hold(), Air().*value = to; }};
}
// A light has no switch of its own.
Switch LightSwitch(const char* name, engine::Light Environment::*light) {
  auto kept = std::make_shared<float>(1);
  return {name, [light] { return (Air().*light).intensity > 0; },
          [light, kept](bool on) {
            Hold();
            float& intensity = (Air().*light).intensity;
            if (!on && intensity > 0) *kept = intensity;
            intensity = on ? *kept : 0;
          }};
}

}  // namespace

Page PlayerPage() {
  Page page{"Player"};
  auto gain = [](const char* name, float amount) {
    return Tool{name, {}, [amount](const Typed&) {
                  Services().EventMachine->FireExpGained({.Amount = amount, .Placement = "Debug"});
                }};
  };
  page.tools = {{"Add money",
                 {"500"},
                 [](const Typed& typed) {
                   Game().InventoryMachine->AddItem(Game().InventoryMachine->GetMoneyItem(), typed.Whole(0));
                 }},
                {"Add skin coins",
                 {"3"},
                 [](const Typed& typed) {
                   skins::SkinGachaProvider& gacha = *Services().SkinGachaProvider;
                   if (!gacha.IsActive()) return Say("Skin gacha is off or every skin is owned");
                   gacha.AddCoins(typed.Whole(0), "debug");
                   Say(fmt::format("Skin coins: {}", gacha.Coins()));
                 }},
                {"Set skin coins",
                 {"3"},
                 [](const Typed& typed) {
                   skins::SkinGachaProvider& gacha = *Services().SkinGachaProvider;
                   gacha.DebugSetCoins(typed.Whole(0));
                   Say(fmt::format("Skin coins: {}", gacha.Coins()));
                 }},
                {"Rabbit chance, %",
                 {"10"},
                 [](const Typed& typed) {
                   typed.Number(0);  // it only shows what the content says
                   const skins::RabbitHandler& rabbits = *Game().RabbitHandler;
                   const float percent = std::round(rabbits.Chance() * 1000) / 10;
                   Say(fmt::format("Rabbit chance: {}% every {:.0f} s", percent, rabbits.RollInterval()));
                 },
                 Game().RabbitHandler != nullptr},
                {"Spawn a rabbit",
                 {},
                 [](const Typed&) {
                   const std::string reason = Game().RabbitHandler->TrySpawnNow();
                   Say(reason.empty() ? fmt::format("Rabbit spawned behind you ({} out)",
                                                    Game().RabbitHandler->RabbitCount())
                                      : "No rabbit: " + reason);
                 },
                 Game().RabbitHandler != nullptr},
                {"One more star",
                 {},
                 [](const Typed&) {
                   state::GameMachine& machine = *Game().Machine;
                   machine.WantedState.IsActive() ? machine.IncrementWantedLevel(1) : machine.Wanted();
                 }},
                gain("100 experience", 100),
                gain("1000 experience", 1000),
                gain("5000 experience", 5000),
                gain("Next profile level", 9999999),
                {"Copy id",
                 {Services().RegistrationProvider->GetId()},
                 [](const Typed& typed) { SDL_SetClipboardText(typed.Text(0).c_str()); }},
                {"Next language", {}, [](const Typed&) { ChangeLanguage(1); }},
                {"Previous language", {}, [](const Typed&) { ChangeLanguage(-1); }},
                {"Ask for a rating", {}, [](const Typed&) {
                   engine::TheRoutines().Start(Services().ReviewProvider->Show(), nullptr);
                 }}};
  return page;
}

Page ProgressPage() {
  Page page{"Progress"};
  auto quest = [](const char* name, void (passes::IQuestTracker::*change)()) {
    return Tool{name, {}, [change](const Typed&) {
                  if (auto* first = FirstQuest()) (first->*change)();
                }};
  };
  // Not built yet: the pass at its last level, and the quests of its next one. They come with its seasons.
  page.tools = {{"Win the mission", {}, [](const Typed&) { Game().MissionsHandler->FireMissionComplete(); }},
                {"Fail the mission", {}, [](const Typed&) { Game().MissionsHandler->FireMissionFail(); }},
                {"Quests of the checkup list", {}, [](const Typed&) { Quests().CreateCheckupBundle(false); }},
                {"Quests of every rule", {}, [](const Typed&) { Quests().CreateCheckupBundle(true); }},
                {"The day's quests again", {}, [](const Typed&) { Quests().RestoreAfterCheckup(); }},
                quest("One step of the first quest", &passes::IQuestTracker::TriggerIncrement),
                quest("Finish the first quest", &passes::IQuestTracker::Skip),
                {"Finish all quests",
                 {},
                 [](const Typed&) {
                   for (const auto& each : Quests().GetTrackers()) each->Skip();
                 }},
                {"End the quests' day", {}, [](const Typed&) { Quests().Expire(); }},
                {"Wipe the passes",
                 {},
                 [](const Typed&) {
                   Ask("Wipe the passes?", [] {
                     Game().SaveMachine->BattlePassStorage->Clear();
                     Game().SaveMachine->SbpStorage->Clear();
                     Game().SaveMachine->QuestsStorage->Clear();
                   });
                 }},
                {"Save", {}, [](const Typed&) { Game().SaveMachine->SaveAll(); }},
                {"Clear", {}, [](const Typed&) {
                   Ask("Delete the whole saved game?", [] { Game().SaveMachine->ClearAll(); });
                 }}};
  return page;
}

Page WorldPage() {
  Page page{"World"};
  page.switches = {LightSwitch("Sun", &Environment::mainLight),
                   LightSwitch("Back light", &Environment::backLight)};
  page.levels = {
      Light("Sun's strength", &Environment::mainLight),
      Whiteness("Sun's whiteness", &Environment::mainLight),
      Light("Back light's strength", &Environment::backLight),
      Whiteness("Back light's whiteness", &Environment::backLight),
      Value("Contrast", -50, 50, &Environment::contrast),
      Value("Exposure", -3, 3, &Environment::exposure),
      {"Sensitivity", 1, 20,
       [] { return scene::GameObjects::GetSceneObject<player::CameraLook>()->sensitivity; },
       [](float value) { scene::GameObjects::GetSceneObject<player::CameraLook>()->sensitivity = value; }}};
  page.tools = {{"Streaming",
                 {"120", "180", "0.5", "30", "2", "8"},
                 [](const Typed& typed) {
                   const float radius = typed.Number(0), unload = typed.Number(1), rate = typed.Number(2),
                               expire = typed.Number(3);
                   const int siblings = typed.Whole(4), cells = typed.Whole(5);
                   Game().WorldModule->GetTraverse().OverrideSettings(siblings, radius, unload, rate, expire,
                                                                      cells);
                 }},
                {"Lower quality",
                 {},
                 [](const Typed&) { Services().AdaptiveQualityProvider->SelectQualityProfileDown(); }},
                {"Quality level, 0 to 3",
                 {"2"},
                 [](const Typed& typed) {
                   engine::TheApplication().performance.quality =
                       engine::QualityLevel(std::clamp(typed.Whole(0), 0, 3));
                 }},
                {"Clean up", {}, [](const Typed&) { npc::SpawnTasks::Observe(CleanGarbage()); }},
                {"Restart the scene", {}, [](const Typed&) { Services().SceneProvider->LoadGameplay(); }},
                {"Mediation debugger", {}, [](const Typed&) { Services().MaxSdkProvider->ShowDebugger(); }}};
  return page;
}

Page FiguresPage() {
  Page page{"Figures"};
  page.text = [] {
    const core::RegistrationProvider& user = *Services().RegistrationProvider;
    const services::AdvertsStorage& adverts = Services().SaveMachine->AdvertsStorage->GetData();
    const shop::SegmentationProvider& segments = *Services().SegmentationProvider;
    const shop::SegmentationData& record = Services().SaveMachine->SegmentationStorage->GetData();
    const shop::SegmentRemoteData settings = segments.GetConfigSettings();
    auto flag = [](bool on) { return on ? "True" : "False"; };
    return fmt::format(
        "day: {}\nsession: {}\nplaytime: {} min\nrw_completed: {}\nrw_paid: {}\n\n"
        "Enabled: {}\nSegment: {}\nUse timers: {}\nTimer banner disabled before UTC date: {:%F %T}\n"
        "Timer inter disabled before UTC date: {:%F %T}\nSegment enabled: {}\n\n{}\n\n{}",
        user.GetDayCalendar(), user.GetSessions(), user.GetPlayTimeMinutes(), adverts.rewardedComplete,
        adverts.rewardedPaid, flag(segments.IsEnabled()), segments.GetCurrentSegment(),
        flag(settings.useTimers), fmt::gmtime(std::time_t(record.dateBannerActivation)),
        fmt::gmtime(std::time_t(record.dateInterstitialActivation)), flag(settings.enabled),
        Services().GameConfigProvider->AdStats(), Services().AdaptiveQualityProvider->Stats());
  };
  page.switches = {{"Frame counter", [] { return FpsMeasure::IsShown(); }, &FpsMeasure::ShowCounter}};
  return page;
}

Page TestersPage() {
  Page page{"Testers"};
  AddServiceTesters(page.tools);
  AddPrinters(page.tools);
  AddScreenTesters(page.tools);
  AddPeopleTesters(page.tools);
  page.switches = DevelopmentSwitches();
  for (Switch& rig : RigSwitches()) page.switches.push_back(std::move(rig));
  return page;
}

}  // namespace debug
