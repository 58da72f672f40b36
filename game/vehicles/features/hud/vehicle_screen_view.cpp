// How the driving screen is built. The left thumb steers, the right one has the pedals; between them lie the
// rev counter and the buttons that are seldom needed. The middle stays free for the vehicle.

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "engine/ui/finger_rules.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/text/word_ids.h"
#include "game/player/hud/settings_key.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/input/joystick_event_proxy.h"
#include "game/player/player_rig.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/ui/widgets/shiftable_control.h"
#include "game/vehicles/features/hud/nitro_reload_widget.h"
#include "game/vehicles/features/hud/reload_shade.h"
#include "game/vehicles/features/hud/take_off_tip.h"
#include "game/vehicles/features/hud/vehicle_screen.h"
#include "game/vehicles/features/hud/way_out.h"
#include "game/vehicles/features/input/vehicle_control_ui_view.h"
#include "game/vehicles/features/input/vehicle_controls.h"
#include "game/vehicles/features/weapons/i_vehicle_weapon.h"
#include "game/vehicles/physics/camera/vehicle_camera.h"

namespace vehicles {
namespace {

namespace make = engine::make;
using engine::Node;
using engine::Place;
using engine::Ref;
using engine::Vec2;
using make::Element;
using Controls = VehicleControlUiView;
using Hub = VehicleInputSystem;

constexpr float kSmall = core::ScreenPlan::kTouchSize, kDial = 192;
constexpr float kReach = 400;  // where the small buttons begin, beside what each thumb holds

// --- kinds of controls ---

Element Tap(const char* name, const char* icon, const char* key, std::function<void()> action,
            float size = kSmall) {
  // The lambda copies the size, because it runs when the node is built and Tap has returned by
  // then.
  return core::WithKeyCap(make::IconButton(name, icon, "hud")
                              .Size(size, size)
                              .OnClick(nullptr, std::move(action))
                              .Do([size](Node& node) { node.Require<engine::Image>().radius = size / 2; }),
                          key, Place::Top);
}

Element Pedal(const char* name, const char* icon, const char* key, float size,
              std::function<void(bool)> press) {
  // The press function hears both ends of the hold: true when it starts, false when it is over. A
  // control that only set a value on true would stay pressed.
  return core::WithKeyCap(make::HoldButton(name, icon, size)
                              .Component<VehiclePedal>(std::move(press))
                              .Component<core::KeepsMarkersOff>(),
                          key, Place::Top);
}

// Beside a pedal: a key works it too.
class HeldByKey : public engine::Component {
 public:
  HeldByKey(std::string action, std::function<void(bool)> press)
      : _action(std::move(action)), _press(std::move(press)) {}
  void OnUpdate() override {
    // A window over the game counts as letting go, so a key held while a menu opens does not keep
    // the vehicle climbing behind it.
    const bool held = engine::TheInput().IsDown(_action) && !core::IsGameCovered();
    // Stores the new state and compares it with the old one, so _press is called on a change and
    // not in each frame. Otherwise an idle key would send false all the time and cancel the thumb
    // on the pedal.
    if (std::exchange(_held, held) != held) _press(held);
  }

 private:
  std::string _action;
  std::function<void(bool)> _press;
  bool _held = false;
};

// A shot goes off when the finger comes down, not when it is lifted.
Element Trigger(const char* name, const char* icon, const char* key, float size, std::function<void()> fire) {
  // Unlike a pedal it passes on the press alone: holding it fires once, and lifting the finger
  // does nothing.
  return core::WithKeyCap(make::HoldButton(name, icon, size).Component<core::KeepsMarkersOff>(), key,
                          Place::Top)
      .Do([fire](Node& node) { node.Require<engine::HoldButton>().OnDown.Add(fire); });
}

Element Stick(Controls& c, const char* name, const char* icon, const char* keys,
              std::function<void(Vec2)> steer) {
  // The icon and the key hint are held as bare pointers until the node is built, so hand in
  // literals. The controls are held by reference and must live as long as the stick.
  return make::Joystick(name, 260).Size(560, 0).At(Place::LeftBottom).Do([=, &c](Node& node) {
    // Anchored from the bottom to half the height, with no height of its own: the area is 560 wide
    // and half as tall as its parent, far larger than the stick of 260 inside it.
    node.Require<engine::Box>().SetAnchors({}, {0, 0.5f});
    auto& stick = node.Require<engine::Joystick>();
    // The hint above the stick is just a picture; the joystick itself leaves the keys alone.
    stick.takesKeys = false;
    stick.base->SetPosition({-56, -48});
    stick.base->GetNode().AddComponent<core::KeepsMarkersOff>();
    make::Icon(icon, 72).Tint("panel").Center().Build(stick.knob->GetNode());
    core::pieces::KeyHint(keys).At(Place::Top, 0, -20).Build(stick.base->GetNode());
    auto& proxy = node.AddComponent<player::JoystickEventProxy>();
    proxy.joystick = stick;
    proxy.onHandleDirection.Add(&c, steer);
  });
}

// A swipe across a lever is meant to look round, and leaves it where it was.
class StaysForSwipes : public engine::Component {
 public:
  void OnUpdate() override {
    constexpr float kAcross = 5;  // mm
    auto& lever = *GetNode().GetFirstBelow<engine::Slider>();
    const engine::Rect area = GetNode().Require<engine::Box>().ScreenRect();
    const auto& touches = engine::TheInput().Touches();
    // Goes by where the touch began, not where it is now. A finger that slides in from outside
    // does not count, and one that started here still counts after it has left.
    auto touch = std::ranges::find_if(touches, [&](const auto& one) { return area.Contains(one.start); });
    if (touch == touches.end()) {
      // Follows the lever as long as no finger is on it, and so holds the value from just before
      // the touch when one lands.
      _before = lever.Value();
      return;
    }
    const Vec2 way = touch->position - touch->start;
    const float across = std::fabs(way.x);
    // Both rules must hold, measured from the start of the touch: 6 mm across and 2 mm up is a
    // swipe, and the lever goes back; 6 mm across and 4 mm up still moves it, as 6 is less than
    // twice 4. The test runs again in each frame, so the slider cannot creep on during a swipe.
    if (across > kAcross * engine::Millimetre() && across > 2 * std::fabs(way.y)) lever.SetValue(_before);
  }

 private:
  float _before = 0;
};

// Stands upright under the right thumb and stays where it is put.
Element Lever(const char* name, const char* icon, float least, Ref<engine::Slider>& slider) {
  // The slider is 360 - 48 = 312 long and, turned upright, sits 24 below the middle of the plate.
  // It thus ends at the plate's lower edge and leaves 48 free at the top for the icon.
  constexpr float width = 128, length = 360, way = 208;
  // A thumb also takes it below its knob, down to the plate's edge.
  auto track = make::Slider(name, least, 1).Size(length - 48, width).Center(0, -24).Turn(90).Keep(slider);
  return core::pieces::Plate("Lever")
      .Size(width, length)
      .At(Place::RightBottom, 56, 40)
      .Component<core::KeepsMarkersOff>()
      .Component<StaysForSwipes>()
      .With(make::Icon(icon, 48).At(Place::Top, 0, 28), core::pieces::KeyHint("Space").At(Place::Top, 0, -20),
            core::pieces::KeyHint("Shift").At(Place::Bottom, 0, -20), track.MinSize(0, 0).Do([](Node& node) {
              // Starts at rest, which is not the same place on both levers: from -1 to 1 it is the
              // middle, from -0.2 to 1 it is a sixth of the way up.
              node.Require<engine::Slider>().SetValue(0, false);
              // The size is relative to the slider: 208 - 312 = -104, which leaves a drawn track
              // of 208 while the whole 312 can still be touched.
              node.Find("Track")->Require<engine::Box>().SetSize({way - (length - 48), 16});
            }));
}

// Hidden until VehicleScreen::OnVehicleTypeChanged finds its kind; `set` is the reference that it
// switches.
Element Set(const char* name, Ref<Node>& set) { return make::Layer(name).Hidden().Keep(set); }

// --- one set for each kind of vehicle ---

Element CarControls(VehicleScreen& screen, Controls& c) {
  // Gas and reverse write the same value, 1 or -1, and 0 when let go. Nitro and its reload button
  // have the same size and place, because one stands in for the other: move them together.
  return Set("Car", screen.carControls)
      .With(Stick(c, "Steer", "steering", "A  D", [&c](Vec2 to) { c.SetSteering(to.x); }),
            Pedal("Gas", "up", "W", 184, [&c](bool held) { c.SetAcceleration(held ? 1 : 0); })
                .At(Place::RightBottom, 48, 48),
            Pedal("Reverse", "down", "S", 136, [&c](bool held) { c.SetAcceleration(held ? -1 : 0); })
                .At(Place::RightBottom, 248, 32),
            Pedal("HandBrake", "driving/hand brake", "Space", 112, [&c](bool held) { c.SetBraking(held); })
                .At(Place::RightBottom, 240, 200),
            Pedal("Nitro", "bolt", "Shift", 120, [&c](bool held) { c.SetShifting(held); })
                .At(Place::RightBottom, 80, 264)
                .Keep(screen.NitroButton),
            NitroReloadWidget::Make(120).At(Place::RightBottom, 80, 264).Keep(screen.NitroReloadWidget));
}

Element HelicopterControls(VehicleScreen& screen, Controls& c) {
  // The lift goes both ways from its middle, hence -1 as the least value.
  return Set("Helicopter", screen.helicopterControls)
      .With(Stick(c, "Fly", "driving/rotor", "W A S D", [&c](Vec2 to) { c.SetPrimaryAxis(to); }),
            Lever("Lift", "driving/rotor", -1, c.helicopterSlider));
}

Element PlaneControls(VehicleScreen& screen, Controls& c) {
  // The side is copied into the inner lambda: it is a parameter of this one and is gone by the
  // time the pedal is pressed.
  auto rudder = [&c](const char* name, const char* icon, const char* key, float side) {
    return Pedal(name, icon, key, 136, [&c, side](bool held) { c.SetSteeringAir(held ? side : 0); });
  };
  // The throttle reaches a little below zero, to -0.2. Its slider belongs to the plane's own view,
  // which has to be set in the controls before this runs.
  return Set("Plane", screen.planeControls)
      .With(Stick(c, "Fly", "driving/wings", "W Q S E", [&c](Vec2 to) { c.SetPlaneAxis(to); }),
            rudder("RudderLeft", "back", "A", -1).At(Place::RightBottom, 360, 168),
            rudder("RudderRight", "next", "D", 1).At(Place::RightBottom, 208, 168),
            Lever("Throttle", "driving/wings", -0.2f, c.planeControlUiView->planeSlider));
}

Element RobotControls(VehicleScreen& screen, Controls& c) {
  // The leap travels on the brake's input, the same call that the car's hand brake makes. The
  // crosshair is more than a picture: VehicleScreen takes the aim from its middle on the display,
  // so moving it here moves the shots.
  return Set("Robot", screen.robotControls)
      .With(
          Stick(c, "Walk", "walk", "W A S D", [&c](Vec2 to) { c.SetPrimaryAxis(to); }),
          make::Icon("aim", 88).Named("Crosshair").Center(0, 80).Keep(screen.robotCrosshair),
          Pedal("Leap", "jump", "Space", 184, [&c](bool held) { c.SetBraking(held); })
              .At(Place::RightBottom, 48, 48),
          Trigger("Stomp", "crouch", "X", 136, [] { Hub::FireExtraSecondary(IVehicleWeapon::kOnOwnButton); })
              .With(ReloadShade::Make(136).Keep(screen.stompReload))
              .Component<core::UsesKeys>(std::vector<std::string>{"VehicleStomp"})
              .At(Place::RightBottom, 248, 32));
}

Element DragonControls(VehicleScreen& screen, Controls& c) {
  auto climb = [&c](const char* name, const char* icon, const char* key, const char* action, float way) {
    // One function serves the pedal and the key beside it, so both give the same climb: 1 to rise,
    // -1 to sink, 0 when let go. `way` is copied, as it does not outlive this call.
    std::function<void(bool)> press = [&c, way](bool held) { c.SetAccelerationAir(held ? way : 0); };
    return Pedal(name, icon, key, 152, press).Component<HeldByKey>(std::string(action), press);
  };
  return Set("Dragon", screen.dragonControls)
      .With(Stick(c, "Ride", "pet", "W A S D", [&c](Vec2 to) { c.SetPrimaryAxis(to); }),
            climb("Rise", "up", "Space", "LeverUp", 1).At(Place::RightBottom, 56, 216),
            climb("Sink", "down", "Shift", "LeverDown", -1).At(Place::RightBottom, 56, 40));
}

// --- what all kinds share ---

// In the corner where he has his phone on foot: no thumb that fires or steers comes there.
Element WaysOut(VehicleScreen& screen, Controls& c, CarUIClass& dashboard) {
  // The click is reported before the exit is asked for.
  auto eject = [&screen] {
    screen.OnEjectionControlClick();
    Hub::EjectionExitVehicle();
  };
  auto wayOut = [&c](const char* name, const char* icon, const char* key, float size,
                     std::function<void()> leave) {
    // The button's own action is empty on purpose: leaving is handed to WayOut, together with a
    // question that tells it whether the vehicle is high up. An action put into Tap would run
    // beside that.
    return WayOut::Make(
               Tap(
                   name, icon, key, [] {}, size),
               size, [&c] { return c.IsHighUp(); }, leave)
        .Component<core::KeepsMarkersOff>();
  };
  return make::Layer().With(core::ScreenPlan::kWayOut(wayOut("Exit", "exit", "F", 112, Hub::ExitVehicle))
                                .Keep(screen.exitButton)
                                .Do([&dashboard](Node& node) {
                                  // Two owners know this button: the screen keeps the whole node
                                  // to switch it, the dashboard just the picture inside. Renaming
                                  // "Icon" breaks the second.
                                  dashboard.exitButton = node.Find("Icon")->Require<engine::Image>();
                                }),
                            core::ScreenPlan::kJumpOut(wayOut("Eject", "driving/eject", "H", kSmall, eject))
                                .Component<core::PressedByKey>(std::string("Eject"))
                                .Keep(screen.ejectionButton));
}

Element Weapons(VehicleScreen& screen, Controls& c) {
  // One press also fires the extra weapons that are set to share this button; those with a button
  // of their own are left to the robot's stomp.
  auto firePrimary = [] {
    Hub::FirePrimary();
    Hub::FireExtraSecondary(IVehicleWeapon::kOnPrimaryButton);
  };
  // Both start hidden and appear on the observer's events. The primary one fires once for each
  // press, the secondary one for as long as it is held.
  return make::Layer().With(
      Trigger("FirePrimary", "driving/rocket", "R", 128, firePrimary)
          .With(ReloadShade::Make(128).Keep(screen.primaryReload))
          .At(Place::RightBottom, 216, 344)
          .Hidden()
          .Keep(screen.firePrimaryButton)
          .Do([&screen](Node& node) {
            // The two places overlap: from the right edge the primary takes 216 to 344 and the
            // secondary 200 to 320. While both show, the primary moves 140 to the left, to 356,
            // and is clear of the other.
            screen.secondaryFireNeighbours.emplace_back(
                node.AddComponent<ui::ShiftableControl>(Vec2(-140, -40)));
          }),
      Pedal("FireSecondary", "fire", "T", 120, [&c](bool held) { c.SetSecondaryFire(held); })
          .At(Place::RightBottom, 200, 368)
          .Hidden()
          .Keep(screen.fireSecondaryButton));
}

Element Dial(CarUIClass& dashboard) {
  // The needle's picture is as large as the dial and has the same centre, so it can turn without
  // being moved. Needle, speed and gear are kept in the dashboard; "0" and "N" stand there until
  // something else is written.
  return Element("Tachometer")
      .Size(kDial, kDial)
      .Component<core::KeepsMarkersOff>()
      .At(Place::LeftBottom, 440, 168)
      .With(make::Icon("driving/dial", kDial).Center(),
            make::Icon("driving/needle", kDial).Center().Keep(dashboard.tachometerNeedle),
            make::Text("0", "number")
                .Named("Speed")
                .FontSize(56)
                .Size(140, 64)
                .Align(Place::Center)
                .Center(0, 4)
                .Keep(dashboard.speedText),
            core::pieces::Word(core::WordIDs::unit_speed, "small")
                .Size(128, 36)
                .Align(Place::Center)
                .Center(0, -34),
            make::Text("N", "heading")
                .Named("Gear")
                .Size(60, 44)
                .Align(Place::Center)
                .Center(0, -68)
                .Keep(dashboard.gearText))
      .Keep(dashboard.tachometer);
}

// On both sides of the gauges, and no farther from the edges than a child's thumb reaches.
Element SmallButtons(VehicleScreen& screen, CarUIClass& dashboard) {
  // The picture inside the button is kept, not the button, since VehicleScreen::RefreshMusic swaps
  // its sprite.
  auto radio = Tap("Radio", "music", "Z", Hub::ToggleVehicleMusic).Do([&screen](Node& node) {
    screen.musicButton = node.Find("Icon")->Require<engine::Image>();
  });
  // One place for both, at the end; it stays where a vehicle has neither, and so the gauges keep theirs.
  Element signal =
      Element("Signal")
          .Size(kSmall, kSmall)
          .Component<core::UsesKeys>(std::vector<std::string>{"Horn"})
          .With(Tap("Horn", "driving/horn", "E", Hub::ActivateHorn).Center().Keep(dashboard.hornButton),
                Tap("Siren", "driving/siren", "I", Hub::ToggleSiren)
                    .Center()
                    .Hidden()
                    .Keep(dashboard.sirenButton));
  // A thumb in a hurry lands 4 mm beside the button that it means. On a tablet they are larger, and the reach is short.
  const float gap = core::IsNarrowScreen() ? 14 : 44;
  // Outer means nearer to the edge of the display. The screen's width is asked once, while the
  // scene is built, so the gap does not follow a later change.
  auto beside = [gap](Place corner, const Element& outer, const Element& inner) {
    auto row = make::Row(gap).Component<core::KeepsMarkersOff>();
    // A row fills from left to right, so the right corner needs the opposite order: there the
    // camera comes first and the horn ends up nearest to the edge.
    corner == Place::LeftBottom ? row.With(outer, inner) : row.With(inner, outer);
    return row.At(corner, kReach, core::ScreenPlan::kMargin);
  };
  return make::Layer().With(
      // It stops the car: not where somebody in a hurry sounds the horn.
      beside(Place::LeftBottom, radio, Tap("Reset", "reload", "G", Hub::ResetVehicle)),
      beside(Place::RightBottom, signal, Tap("Camera", "camera", "C", Hub::SwitchCamera)));
}

const scene::ScenePart part("VehicleScreen", [](scene::SceneBuild& build) {
  Node& node = build.Add("VehicleScreen");
  // Off from the start, so the screen is not seen while it is put together; nothing in this block
  // switches it on.
  node.SetActive(false);
  auto& screen = node.AddComponent<VehicleScreen>();
  auto& controls = node.AddComponent<Controls>();
  // Must be set before PlaneControls is called below, which reaches through it for the slider.
  controls.planeControlUiView = node.AddComponent<PlaneControlUiView>();
  screen.VehicleControlUi = controls;
  // Holds on to the game itself and not to `build`, which is only lent for this call.
  node.AddComponent<player::SettingsKey>([&game = build.game] { game.UIManager->OpenSettings(); });
  // The dashboard belongs to the vehicle camera, so the rig and its camera must be there before
  // this part is built. The builders below fill in its references.
  CarUIClass& dashboard = build.game.Bindings<player::PlayerRig>().vehicleCamera->carUI;
  // What thumbs work lies in one layer and is sized for them together. Gauges, exits and the
  // take-off tip stay outside it and keep their own size.
  make::Screen("Driving", core::CanvasOrder::kControls)
      .With(make::Layer("Thumbs").Component<core::SizedForThumbs>().With(
                CarControls(screen, controls), HelicopterControls(screen, controls),
                PlaneControls(screen, controls), RobotControls(screen, controls),
                DragonControls(screen, controls), Weapons(screen, controls), Dial(dashboard),
                SmallButtons(screen, dashboard)),
            // What the display shows between them.
            core::ScreenPlan::kVehicleGauges(
                Element("Gauges").Size(256, 128).Component<core::KeepsMarkersOff>()),
            WaysOut(screen, controls, dashboard), TakeOffTip::Make().Keep(screen.takeOffTip))
      .Build(node);
});

}  // namespace
}  // namespace vehicles
