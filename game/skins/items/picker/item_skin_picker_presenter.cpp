// The row of patterns for what he holds or drives, and the small button on the display that opens it.

#include <fmt/core.h>

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/screens/display_slots.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/signs.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/screens/top_message.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/hud/busy_hands.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/objects/scene_object.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/skins/items/picker/item_skin_cells.h"
#include "game/skins/items/player_item_skins_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/weapons/kit/item_manager.h"

namespace skins {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Place;
using state::ItemObject;

namespace {

// Where it was opened from, as reports know it.
constexpr const char *kSourceHud = "hud", *kSourceCar = "car", *kSourceInventory = "inventory";

constexpr core::ScreenSpot kButton{Place::RightTop, 160, 400};             // beside who calls
constexpr core::ScreenSpot kButtonOnLongPhone{Place::RightTop, 592, 168};  // beside the weapon
constexpr core::ScreenSpot kWindow{Place::Top, 0, 280};                    // below the weapon
constexpr float kWidth = 1240;                                             // five patterns

}  // namespace

class ItemSkinPickerPresenter : public engine::Tracked, public scene::IUpdatable {
 public:
  explicit ItemSkinPickerPresenter(scene::GamePlayHandler& game)
      : _game(game), _skins(*game.ProviderContainer->ItemSkinsProvider) {}

  void Init() {
    _display = scene::GameObjects::GetSceneObject<core::DisplaySlots>()->GetNode();
    make::Screen("Skins", core::CanvasOrder::kDisplay)
        .With(core::WithKey(make::IconButton("SkinButton", "skin", "hud").Size(96, 96), "Patterns",
                            Place::RightBottom)
                  .Component<core::SpotByLength>(kButton, kButtonOnLongPhone)
                  .Keep(_button)
                  .Hidden())
        .Build(*_display)  // gone with it in cut scenes and behind bars
        .AddComponent<player::BusyHands>(*_game.PlayerHandler,
                                         player::BusyHands::AtTheWheel::OpenWhileItStands);
    auto outside = make::Button("Outside", "", "plain").Fill(-400).OnClick(this, [this] { Close(); });
    auto close = core::WithKey(make::IconButton("ClosePatterns", "close", "hud"), "RejectCall")
                     .Component<core::PressedByKey>(std::string("Menu"));
    auto head = make::Row().With(make::Text("", "heading").Named("Title").Grow().Keep(_title),
                                 close.OnClick(this, [this] { Close(); }));
    _window = make::Screen("SkinPicker", core::CanvasOrder::kMenus)
                  .Component<core::FreesCursor>()
                  .Component<core::TakesMenuKey>()
                  .With(outside, kWindow(make::Panel("Window", "panel").Width(kWidth))
                                     .Component<core::TopMessage>(core::TopRank::Answer)
                                     .With(head, ItemSkinCells::Make().Keep(_cells)))
                  .Hidden()
                  .Build();
    Refresh();
  }

  void AddListeners() {
    _listening.Add(_skins.OnPickerRequestedEvent, this, &ItemSkinPickerPresenter::Open);
    auto refresh = [this](auto&&...) { Refresh(); };
    _listening.Add(_skins.OnSkinAddedEvent, refresh);
    _listening.Add(_skins.OnEquippedChangedEvent, refresh);
    _listening.Add(_skins.OnSeenChangedEvent, refresh);
    _listening.Add(_game.PlayerWalkingCamera->ItemManager()->OnWeaponChangedEvent, refresh);
    _listening.Add(_game.PlayerHandler->OnPlayerVehicleEnterEvent, refresh);
    _listening.Add(_game.PlayerHandler->OnPlayerVehicleExitEvent, refresh);
    _listening.Add(_button->OnClick, this, &ItemSkinPickerPresenter::OnHudButtonClicked);
    _listening.Add(_cells->OnClickedEvent, this, &ItemSkinPickerPresenter::OnCellClicked);
    _uiHidden = IsHidden();
    _game.RegisterUpdater(*this);
  }
  void RemoveListeners() {
    _listening.Clear();
    _game.UnregisterUpdater(*this);
  }

  void UpdateFrame() override {
    _skins.PollEnabled();
    if (const bool isHidden = IsHidden(); isHidden != _uiHidden) {
      _uiHidden = isHidden;
      if (isHidden) Close();
      Refresh();
    }
    if (_item && _source != kSourceInventory && !_display->IsActive()) Close();
    if (!_item) return;
    const engine::Input& input = engine::TheInput();
    if (input.WentDown("SecondLeft")) _cells->Step(-1);
    if (input.WentDown("SecondRight")) _cells->Step(1);
  }

 private:
  bool IsHidden() const {  // a swimmer's hands are empty, and a racer's are full
    return _skins.UiHidden() || !_skins.Enabled() || _game.PlayerHandler->IsSwimming() ||
           _game.EventMachine->HasPreparedRace();
  }

  void Refresh() {
    ItemObject* item = _game.PlayerItemSkinsHandler->GetItemInHand();
    const bool isShown = item && !_uiHidden && _skins.ShowsSkinButton(item);
    _button->GetNode().SetActive(isShown);
    if (!isShown) return;
    pieces::SetCount(_button->GetNode(), _skins.GetOwnedCount(item), {-12, 62});
    pieces::SetAlert(_button->GetNode(), _skins.HasUnseen(item));
  }

  void OnHudButtonClicked() {
    if (_item) return Close();
    ItemObject* item = _game.PlayerItemSkinsHandler->GetItemInHand();
    if (item) Open(item, _game.PlayerItemSkinsHandler->VehicleItem() ? kSourceCar : kSourceHud);
  }

  void Open(ItemObject* item, const std::string& source) {
    if (!_skins.ShowsSkinButton(item)) return;
    _item = item;
    _source = source;
    _title->SetText(core::Ln::Get(core::WordIDs::skin_picker_title, item->GetNameTranslation()));
    // Over the window that asked for it. On foot it has the arrows, and he stands; at the wheel he drives on.
    _window->Require<engine::Canvas>().SetOrder(source == kSourceCar ? core::CanvasOrder::kMenus
                                                                     : core::CanvasOrder::kWindows + 1);
    _window->SetActive(true);
    _cells->Show(*item, _game.PlayerItemSkinsHandler->GetShown(item));
    _skins.MarkSeen(item);
  }

  void Close() {
    _window->SetActive(false);
    _item = nullptr;
  }

  // A locked one is only marked: he must win it first.
  void OnCellClicked(ItemSkinCells::Cell& cell) {
    _cells->SetSelected(&cell);
    if (cell.isLocked || cell.pattern == _game.PlayerItemSkinsHandler->GetShown(_item)) return;
    _skins.Equip(_item, cell.pattern);
    _game.PlayerItemSkinsHandler->MarkPicked(_item);
    engine::TheAudio().Play(engine::TheContent().Find<engine::AudioClip>("interface/skin_on"));
    if (_source == kSourceInventory) _game.EventMachine->FireButtonClick("skin_inventory_switch");
    _cells->SetEquipped(cell.pattern);
    if (cell.pattern) _skins.NotifyPickerEquipped(_item, cell.pattern, _source);
  }

  scene::GamePlayHandler& _game;
  ItemSkinsProvider& _skins;
  engine::Ref<engine::Button> _button;
  engine::Ref<engine::Node> _display, _window;
  engine::Ref<engine::Label> _title;
  engine::Ref<ItemSkinCells> _cells;
  core::Subscriptions _listening;
  ItemObject* _item = nullptr;  // that it is open for
  std::string _source;
  bool _uiHidden = false;
};

static const scene::SceneObject<ItemSkinPickerPresenter> row(
    "ItemSkinPickerPresenter",
    [](scene::GamePlayHandler& game) { return std::make_unique<ItemSkinPickerPresenter>(game); },
    [](scene::GamePlayHandler&, ItemSkinPickerPresenter& self) { self.Init(); });

}  // namespace skins
