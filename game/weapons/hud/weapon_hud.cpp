// What the walking player's HUD has for his weapons. Each group lies in a layer of its own, which comes and goes
// with what he is doing; what is in it comes and goes with the weapon.

#include "engine/ui/make.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/player/hud/action_button.h"
#include "game/player/hud/ui_manager.h"
#include "game/scene/markers/ui_propagate_over_touch.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/objects/scene_part.h"
#include "game/ui/offers/ammo_recharge_widget.h"
#include "game/ui/widgets/buttons.h"
#include "game/weapons/hud/fp_item_info_ui.h"
#include "game/weapons/hud/player_ui_controls_state_manager.h"
#include "game/weapons/picker/weapon_picker_hint_view.h"
#include "game/weapons/picker/weapon_picker_view.h"

namespace weapons {
namespace {

namespace make = engine::make;
using engine::Node;
using engine::Place;
using make::Element;

constexpr const char* kFireIcon = "weapons/shoot";
// Each as wide as a thumb needs; beside the last one lies the phone's button.
constexpr float kIconWidth = 112, kPreviousWidth = 86, kNextWidth = 102, kPanelHeight = 120;
// Both the panel and the weapon picker take their position from this spot, so moving it moves them
// together.
constexpr core::ScreenSpot kPlace{core::ScreenPlan::kHeldItem.place, core::ScreenPlan::kHeldItem.x + 32,
                                  core::ScreenPlan::kHeldItem.y};

// Sets up a hold button whose behaviour comes from the component type Button. Once the node is
// built, that component is put on it and entered in hud.actions, so a button made through here
// needs no registration by its caller.
template <class Button>
Element ActionButton(player::UIManager& hud, const char* name, const char* icon, float size) {
  return make::HoldButton(name, icon, size).Do([&hud](Node& node) {
    hud.actions.emplace_back(node.AddComponent<Button>());
  });
}

// Lays a "Cooldown" picture of the button's own size over an ordinary action button, then hands
// the icon and the cooldown to controls. Both fire buttons enter the same two lists, so whatever
// walks those lists reaches the left one as well as the right one.
Element FireButton(player::UIManager& hud, PlayerUIControlsStateManager& controls, const char* name,
                   float size) {
  return ActionButton<player::FireButton>(hud, name, kFireIcon, size)
      .With(make::Picture("Cooldown", size, size).Center().Tint("track"))
      .Do([&controls, size](Node& node) {
        auto& button = node.Require<engine::HoldButton>();
        // The name must match the picture added above, since the result is dereferenced at once.
        auto& overlay = node.Find("Cooldown")->Require<engine::Image>();
        // Half the side as radius makes the square picture round: 88 for the button of 176, 58 for
        // the one of 116.
        overlay.radius = size / 2;
        overlay.filling = engine::Image::Filling::Radial;
        controls.fireIcons.push_back(button.icon);
        controls.fireButtonCooldowns.emplace_back(node.AddComponent<ui::UIButtonCooldown>(button, overlay));
      });
}

// The second fire button lets the right thumb look round while the left one fires. Who doesn't want it switches it off.
Element Buttons(player::UIManager& hud, PlayerUIControlsStateManager& controls,
                core::SettingsProvider& settings) {
  return make::Layer("Weapon buttons")
      .With(FireButton(hud, controls, "Fire", 176)
                .At(Place::RightBottom, 216, 232)
                .Component<scene::UIPropagateOverTouch>(),  // the thumb that fires also looks round
            FireButton(hud, controls, "LeftFire", 116)
                .At(Place::LeftBottom, 24, 348)  // clear of where the thumb lands that walks
                .Do([&settings](Node& node) {
                  auto show = [&node](bool on) { node.SetActive(on); };
                  // The event calls show when the setting changes; the call after it applies the
                  // setting as it stands while the HUD is built. Without that call a player who
                  // has switched the button off would see it until he touched the setting again.
                  settings.OnLeftFireStateChanged.Add(&node.Require<engine::HoldButton>(), show);
                  show(settings.GetLeftFireState());
                }),
            ActionButton<player::ADSButton>(hud, "Aim", "aim", 112)
                .At(Place::RightBottom, 248, 432)
                .Keep(hud.aimUI)
                .Hidden(),
            ActionButton<player::ReloadButton>(hud, "Reload", "reload", 104)
                .At(Place::RightBottom, 400, 152)
                .Keep(hud.ammoReloadUI)
                .Hidden());
}

// As high as the held icon between the two, so that the row has one straight lower edge for the
// picker to hang from.
Element StepButton(const char* name, const char* icon, float width) {
  return make::IconButton(name, icon, "plain").Size(width, kPanelHeight);
}

// Builds the row of previous button, held icon and next button, 86 + 112 + 102 = 300 wide, and
// wires it to the FPItemInfoUI on the row's node. The reference in kept is filled when the element
// is built, not when this function returns. The row starts hidden; HeldWeapon::ShowInItemFrame
// switches it on when a weapon has something to show in it.
Element ItemPanel(engine::Ref<FPItemInfoUI>& kept) {
  Element icon =
      make::Button("HeldIcon", "", "hud")
          .Size(kIconWidth, kPanelHeight)
          .With(make::Picture("Picture", 88, 88).At(Place::Top, 0, 2),
                make::Text("", "hud small").Named("Ammunition").FontSize(30).At(Place::Bottom, 0, 4),
                core::pieces::KeyHint("Q").At(Place::LeftTop, -12, -12));
  return make::Row(0)
      .Named("HeldItem")
      .Component<core::KeepsMessagesLeft>()
      .Component<core::KeepsMarkersOff>()
      .Component<core::UsesKeys>(std::vector<std::string>{"NextWeapon", "PreviousWeapon"})
      .With(StepButton("PreviousWeapon", "back", kPreviousWidth), icon,
            StepButton("NextWeapon", "next", kNextWidth))
      .Do([](Node& node) {
        // Picture and label lie inside HeldIcon and so are looked up with FindBelow, while the
        // three buttons are direct children of the row. The lookups go by name: whoever renames an
        // element above must rename it here too.
        auto& panel = node.AddComponent<FPItemInfoUI>();
        panel.itemIcon = node.FindBelow("Picture")->Require<engine::Image>();
        panel.totalAmmunition = node.FindBelow("Ammunition")->Require<engine::Label>();
        // The return type is a reference so that the handlers are added to the button's own event;
        // a plain auto would return by value.
        auto clicks = [&](const char* name) -> auto& {
          return node.Find(name)->Require<engine::Button>().OnClick;
        };
        clicks("PreviousWeapon").Add(&panel, &FPItemInfoUI::PreviousWeaponClick);
        clicks("NextWeapon").Add(&panel, &FPItemInfoUI::NextWeaponClick);
        clicks("HeldIcon").Add(&panel, &FPItemInfoUI::ItemIconClick);
      })
      .Keep(kept)
      .Hidden();
}

// Assembles the weapon part of the HUD. The scene must already hold a UIManager with its
// touchControls, and the provider container a SettingsProvider. The order matters: first the state
// manager that the fire buttons register with, then the two layers, and last the picker, which
// needs the finished item panel.
const scene::ScenePart part("WeaponHud", [](scene::SceneBuild& build) {
  player::UIManager& hud = *build.scene.FindComponent<player::UIManager>();
  auto& controls = hud.GetNode().AddComponent<PlayerUIControlsStateManager>();
  // The same sprite that the fire buttons are built with, so going back to the default restores
  // their first look.
  controls.defaultFireIcon = engine::FindSprite(kFireIcon);

  // The buttons go under the touch controls but the display goes beside them, under the same
  // parent. Switching the touch controls off therefore leaves the crosshair and the item panel
  // alone.
  Node& touch = hud.touchControls->GetNode();
  Node& buttons = Buttons(hud, controls, *core::ProviderContainer::Instance->SettingsProvider).Build(touch);
  Node& display =
      make::Layer("Weapon display")
          .With(make::Icon("weapons/crosshair", 68).Named("Crosshair").Center().Keep(hud.crosshair),
                make::Layer("Thumbs").Component<core::SizedForThumbs>().With(
                    ui::AmmoRechargeWidget::Make("BuyAmmunition")
                        .At(Place::RightBottom, 400, 152)
                        .Keep(hud.ammoWidget)
                        .Hidden()),
                kPlace(ItemPanel(hud.FPItemInfoUI)))
          .Build(touch.Parent());

  const core::ScreenSpot& spot = kPlace;
  // Starts kPanelHeight, 120, further along y than the item panel, which puts it at the panel's
  // edge instead of over it.
  hud.WeaponPicker = BuildWeaponPicker(hud.GetNode(), {spot.x, spot.y + kPanelHeight});
  // Possible from here on, because building the display layer has filled hud.FPItemInfoUI through
  // Keep.
  hud.FPItemInfoUI->picker = hud.WeaponPicker;
  // From below, lest the finger lie on the ammunition.
  hud.WeaponPickerHint =
      BuildWeaponPickerHint(hud.GetNode(), {spot.x + kNextWidth + kIconWidth / 2, spot.y + kPanelHeight});

  // The picker too, which closes when it is switched off.
  for (core::ElementsState* state : {&hud.all, &hud.normalWalking, &hud.hiddenWhileSwimming})
    state->group.insert(state->group.end(), {buttons, display, hud.WeaponPicker->GetNode()});
});

}  // namespace
}  // namespace weapons
