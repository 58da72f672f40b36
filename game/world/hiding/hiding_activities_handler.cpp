// Hides the places of locked features, or puts a force field over them, and frees them when their level is reached.

#include <algorithm>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/material.h"
#include "game/core/config/service_container_data.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/start/provider_container.h"
#include "game/player/player_handler.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/physics/vehicle_data.h"
#include "game/vehicles/physics/vehicle_part.h"
#include "game/world/hiding/force_field_view.h"
#include "game/world/hiding/hiding_activities_provider.h"
#include "game/world/hiding/hiding_activity_view.h"

namespace world {
namespace {

// Applies the rules to the registered places. Init checks those the provider has already; the
// listeners then catch places that register later, features that are unlocked and changes of
// camera. All these checks end in CheckActivity.
class HidingActivitiesHandler : public engine::Tracked {
 public:
  HidingActivitiesHandler(const HidingActivitiesConfig& config,
                          profile::ProfileLevelingProvider& profileLeveling,
                          HidingActivitiesProvider& provider, player::PlayerHandler& playerHandler,
                          scene::IInstantiator& instantiator)
      : _config(config),
        _profileLeveling(profileLeveling),
        _provider(provider),
        _playerHandler(playerHandler),
        _instantiator(instantiator) {}

  void Init() { _provider.CheckActivities(Checker()); }

  void AddListeners() {
    _listening.Add(_profileLeveling.OnFeatureUnlockedEvent,
                   [this](Feature feature) { _provider.CheckActivities(feature, Checker()); });
    _listening.Add(_playerHandler.OnCameraChangedEvent, [this](engine::Camera* camera) {
      // Without a camera the target is cleared, and the labels stop turning until there is a new
      // one.
      _provider.SetLookTarget(camera ? &camera->GetNode() : nullptr);
    });
    _listening.Add(_provider.OnRegisteredEvent, [this](HidingActivityView& view) {
      // A place that was checked before keeps its state when it registers again.
      if (!view.Initialized) CheckActivity(view);
    });
  }
  void RemoveListeners() { _listening.Clear(); }

 private:
  HidingActivitiesProvider::Checker Checker() {
    return [this](HidingActivityView& view) { CheckActivity(view); };
  }

  // A place that refuses the field is hidden instead; the other types pass unchanged.
  HidingActivitiesType GetEffectiveHidingType(const HidingActivityView& view) const {
    HidingActivitiesType type = _config.RuleOf(view.feature).hidingType;
    return type == HidingActivitiesType::ForceField && view.ignoreForceField ? HidingActivitiesType::Hiding
                                                                             : type;
  }

  // Hiding switches the node on or off by the lock. For the other types an unlocked feature frees
  // the place, and a locked one gets a field only if its type asks for it. A locked place of type
  // None is left as it is.
  void CheckActivity(HidingActivityView& view) {
    view.Initialized = true;
    HidingActivitiesType type = GetEffectiveHidingType(view);
    bool isUnlocked = _profileLeveling.FeatureUnlocked(view.feature);
    if (type == HidingActivitiesType::Hiding) {
      view.GetNode().SetActive(isUnlocked);
    } else if (isUnlocked) {
      view.Unlock();
    } else if (type == HidingActivitiesType::ForceField) {
      HandleForceField(view);
    }
  }

  void HandleForceField(HidingActivityView& view) {
    // The place's own settings win as a whole once they name a type; they are not mixed with the
    // rule's.
    const ForceFieldsSettings& settings = view.ForceFieldSettings.IsNotNone()
                                              ? view.ForceFieldSettings
                                              : _config.RuleOf(view.feature).forceField;
    const engine::Template* source = TemplateOf(settings.type);
    // Without a template for the shape the place is locked with the material alone.
    if (!source)
      return view.Lock(engine::TheContent().Find<engine::Material>(_config.LockedMaterial.key), nullptr);

    const engine::Node& place = view.GetNode();
    // The field is created unturned, because Init applies the place's rotation to its offsets
    // itself.
    auto& field =
        _instantiator.InstantiateTemplate(*source, place.Position(), {}, nullptr).Require<ForceFieldView>();
    const auto* reward = _profileLeveling.GetFeatureReward(view.feature);
    // A feature that no reward unlocks gets level 0, and with it a field without a label.
    int level = reward ? _profileLeveling.LevelOfReward(reward) : 0;
    field.Init(place.Rotation(), settings, level, _playerHandler.GetCameraTransform());
    // Lock gets either a material or a field, not both.
    view.Lock(nullptr, &field);
  }

  // Gives null when there is no config or no item of this type, which sends HandleForceField to
  // the material. The first item of a type counts.
  const engine::Template* TemplateOf(ForceFieldsType type) const {
    if (!_config.ForceFieldsConfig) return nullptr;
    const auto& items = _config.ForceFieldsConfig->Items;
    auto item = std::ranges::find(items, type, &ForceFieldsConfig::Item::type);
    return item == items.end() ? nullptr : engine::TheContent().Find<engine::Template>(item->view.key);
  }

  // The handler owns none of these, so they have to outlive it.
  const HidingActivitiesConfig& _config;
  profile::ProfileLevelingProvider& _profileLeveling;
  HidingActivitiesProvider& _provider;
  player::PlayerHandler& _playerHandler;
  scene::IInstantiator& _instantiator;
  core::Subscriptions _listening;
};

const scene::SceneObject<HidingActivitiesHandler> row(
    "HidingActivitiesHandler",
    [](scene::GamePlayHandler& game) -> std::unique_ptr<HidingActivitiesHandler> {
      core::ProviderContainer& services = *game.ProviderContainer;
      const HidingActivitiesConfig* config = services.Data->HidingActivitiesConfig();
      if (!config) return nullptr;  // it has failed to load, and said so
      // The game itself is passed last, as the instantiator that creates the fields.
      return std::make_unique<HidingActivitiesHandler>(*config, *services.ProfileLevelingProvider,
                                                       *services.HidingActivitiesProvider,
                                                       *game.PlayerHandler, game);
    },
    [](scene::GamePlayHandler&, HidingActivitiesHandler& self) { self.Init(); });

// The vehicles of the jobs. Templates are also built where the deferred assets are not loaded.
const vehicles::VehiclePart part("Hiding", [](vehicles::VehicleBuild& build) {
  auto* config = engine::TheContent().Find<HidingActivitiesConfig>("settings/hidden_places");
  if (!config) return;
  for (const HidingActivitiesConfig::Rule& rule : config->rules) {
    // The vehicle is compared by its key, and each rule that lists it adds a view for that rule's
    // feature.
    if (std::ranges::any_of(rule.vehicles, [&](auto& vehicle) { return vehicle.key == build.data.Key(); }))
      build.root.AddComponent<HidingActivityView>(rule.feature, /*requireManualActivation=*/true);
  }
});

}  // namespace
}  // namespace world
