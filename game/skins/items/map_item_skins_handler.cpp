// Keeps the showpieces in the city in his rarest patterns, but for the vehicles that his own handler dresses.

#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/skins/items/map_item_skins.h"
#include "game/skins/items/pattern_tile.h"
#include "game/skins/items/player_item_skins_handler.h"
#include "game/world/hiding/hiding_activity_view.h"

namespace skins {

using engine::Node;
using state::ItemObject;

class MapItemSkinsHandler : public engine::Tracked {
 public:
  MapItemSkinsHandler(ItemSkinsProvider& skins, PlayerItemSkinsHandler& player)
      : _skins(skins),
        _player(player),
        _wrecks([this](Node& model) { OnBurned(model); }, [this](Node& model) { ApplyAgain(model); }) {}

  void AddListeners() {
    MapItemSkins::OnRegisteredEvent.Add(this, &MapItemSkinsHandler::Apply);
    MapItemSkins::OnUnregisteredEvent.Add(this, &MapItemSkinsHandler::OnUnregistered);
    _skins.OnSkinAddedEvent.Add(this, &MapItemSkinsHandler::OnSkinAdded);
    _skins.OnEnabledChangedEvent.Add(this, &MapItemSkinsHandler::OnEnabledChanged);
    _player.OnVehicleReleasedEvent.Add(this, &MapItemSkinsHandler::ApplyAgain);
    world::HidingActivityView::OnMaterialsChangedEvent.Add(this, &MapItemSkinsHandler::ApplyAgain);
    for (auto& [node, shown] : MapItemSkins::All()) ApplyTo(shown);
  }
  // His own handler has taken everything off already.
  void RemoveListeners() {
    MapItemSkins::OnRegisteredEvent.Remove(this, &MapItemSkinsHandler::Apply);
    MapItemSkins::OnUnregisteredEvent.Remove(this, &MapItemSkinsHandler::OnUnregistered);
    _skins.OnSkinAddedEvent.Remove(this, &MapItemSkinsHandler::OnSkinAdded);
    _skins.OnEnabledChangedEvent.Remove(this, &MapItemSkinsHandler::OnEnabledChanged);
    _player.OnVehicleReleasedEvent.Remove(this, &MapItemSkinsHandler::ApplyAgain);
    world::HidingActivityView::OnMaterialsChangedEvent.Remove(this, &MapItemSkinsHandler::ApplyAgain);
    _wrecks.UnwatchAll();
  }

 private:
  void Apply(Node& model, ItemObject* item) {
    _wrecks.Watch(&model, ItemSkinWreckWatch::FindDamage(model));
    if (_player.Shows(&model)) return;
    const ItemSkinPattern* pattern = _skins.GetRarestOwned(item);
    const auto fit = pattern ? FitOf(*item) : std::nullopt;
    if (fit) _player.Applier().Apply(model, *fit, *pattern, _wrecks.IsBurned(&model));
  }
  void ApplyTo(const MapItemSkins::Model& shown) {
    if (shown.model) Apply(*shown.model, shown.item);
  }
  void ApplyAgain(Node& model) {
    auto found = MapItemSkins::All().find(&model);
    if (found != MapItemSkins::All().end()) ApplyTo(found->second);
  }
  void OnSkinAdded(ItemSkin skin) {
    for (auto& [node, shown] : MapItemSkins::All()) {
      if (shown.item == skin.Item) ApplyTo(shown);
    }
  }
  void OnEnabledChanged() {
    for (auto& [node, shown] : MapItemSkins::All()) {
      if (_player.Shows(node)) continue;
      if (_skins.Enabled()) {
        ApplyTo(shown);
      } else {
        _player.Applier().Revert(node);
      }
    }
  }
  void OnUnregistered(Node& model) {
    _wrecks.Unwatch(&model);
    if (!_player.Shows(&model)) _player.Applier().Revert(&model);
  }
  void OnBurned(Node& model) {
    if (!_player.Shows(&model)) _player.Applier().SetBurned(model, true);
  }

  ItemSkinsProvider& _skins;
  PlayerItemSkinsHandler& _player;
  ItemSkinWreckWatch _wrecks;
};

static const scene::SceneObject<MapItemSkinsHandler> row("MapItemSkinsHandler",
                                                         [](scene::GamePlayHandler& game) {
                                                           return std::make_unique<MapItemSkinsHandler>(
                                                               *game.ProviderContainer->ItemSkinsProvider,
                                                               *game.PlayerItemSkinsHandler);
                                                         });

}  // namespace skins
