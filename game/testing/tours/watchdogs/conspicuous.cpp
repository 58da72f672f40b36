/*
 * Searches the scenes for what a player would see or hear for as long as it lasts. Look walks down
 * a tree of nodes and asks of each component, by a test chosen for its type, whether it shows;
 * lists of name beginnings decide which branches are passed over. On this rest two answers: what
 * stands out in the world, and what the display shows. A separate walk finds out whether an opaque
 * picture covers the whole screen. The test chosen for a type is remembered from call to call.
 */
#include "game/testing/tours/watchdogs/conspicuous.h"

#include <span>
#include <typeindex>
#include <unordered_map>

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/render/trail.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/map/targets/radar_target.h"
#include "game/scene/damage/i_damage.h"
#include "game/testing/tours/sight.h"
#include "game/ui/hud/hit_sides.h"
#include "game/ui/hud/low_health.h"

namespace game::test::tours {
namespace {

using engine::Component;
using engine::Node;

constexpr float kFaint = 0.05f;  // of a picture that nobody sees

using Test = bool (*)(const Component&);

// Makes one plain function pointer out of a test for a particular type. The cast throws on a wrong
// type, so TestFor hands this out only after it has checked the type.
template <class T, bool (*IsShown)(const T&)>
bool TestAs(const Component& component) {
  return IsShown(dynamic_cast<const T&>(component));
}

// The first that fits.
Test TestFor(const Component& component) {
  // The empty type_identity value merely carries the type into the lambda, which answers whether
  // the component is of it or derived from it.
  auto is = [&]<class T>(std::type_identity<T>) { return dynamic_cast<const T*>(&component) != nullptr; };
  using std::type_identity;
  if (is(type_identity<engine::MeshRenderer>()))
    return TestAs<engine::MeshRenderer, [](const engine::MeshRenderer& mesh) {
      // A mesh that only casts a shadow is not seen itself.
      return mesh.GetModel() && !mesh.shadowOnly && mesh.tint.a > kFaint;
    }>;
  if (is(type_identity<engine::ParticleSystem>()))
    return TestAs<engine::ParticleSystem, [](const engine::ParticleSystem& cloud) {
      // A cloud that does not loop ends by itself and needs no watching; the same goes for sounds
      // below.
      return cloud.IsPlaying() && cloud.settings.loops;
    }>;
  if (is(type_identity<engine::AudioSource>()))
    return TestAs<engine::AudioSource,
                  [](const engine::AudioSource& sound) { return sound.loop && sound.IsPlaying(); }>;
  // Of the virtual cameras just the live one counts, since it alone decides the view.
  if (is(type_identity<engine::VirtualCamera>()))
    return [](const Component& camera) { return &camera == engine::VirtualCamera::Live(); };
  if (is(type_identity<engine::Label>()))
    return TestAs<engine::Label,
                  [](const engine::Label& text) { return !text.Text().empty() && text.color.a > kFaint; }>;
  if (is(type_identity<ui::HitSides>()))
    return TestAs<ui::HitSides, [](const ui::HitSides& sides) { return sides.IsGlowing(); }>;
  if (is(type_identity<ui::LowHealth>()))
    return TestAs<ui::LowHealth, [](const ui::LowHealth& edges) { return edges.EdgeStrength() > kFaint; }>;
  // A general test, so it stands below the particular ones: a type derived from Graphic that needs
  // its own rule must be asked for above this line.
  if (is(type_identity<engine::Graphic>()))
    return TestAs<engine::Graphic, [](const engine::Graphic& picture) { return picture.color.a > kFaint; }>;
  if (is(type_identity<engine::LineRenderer>()))
    return TestAs<engine::LineRenderer,
                  [](const engine::LineRenderer& line) { return line.points.size() > 1; }>;
  if (is(type_identity<engine::Ribbon>()))
    return TestAs<engine::Ribbon,
                  [](const engine::Ribbon& band) { return !band.edges.empty() && band.tint.a > kFaint; }>;
  // These have no finer test; being active is enough.
  if (is(type_identity<engine::Billboard>()) || is(type_identity<engine::PaintedSheet>()) ||
      is(type_identity<engine::GlowSprite>()) || is(type_identity<engine::GroundLight>()) ||
      is(type_identity<map::RadarTargetEntity>()))
    return [](const Component&) { return true; };
  // Null stands for a type that never shows, and CatchesTheEye must test for it before the call.
  return nullptr;
}

bool CatchesTheEye(const Component& component) {
  // Keyed by the real type of the component, not by its base. TestFor sees just the first
  // component of each type, so its choice may depend on the type alone; what changes from one to
  // the next belongs in the test itself.
  static std::unordered_map<std::type_index, Test> tests;
  auto [found, isNew] = tests.try_emplace(typeid(component), nullptr);
  if (isNew) found->second = TestFor(component);
  // Null is remembered too, which spares types that never show the whole row of casts next time.
  return component.IsActive() && found->second && found->second(component);
}

// What comes and goes as he moves about and takes things in his hands, by the beginning of its name.
constexpr std::string_view kOfTheTown[] = {"City",
                                           "Site",
                                           "Ambience",
                                           "actors/",
                                           "npc/",
                                           "NPC Pool",
                                           "dumpsters/",
                                           "PumpkinStand",
                                           "races/meeting_ring",
                                           "PlayerActor",
                                           "Stun Stars",
                                           "Tire Mark",
                                           "StoryPlaces",
                                           "Zones",
                                           "Hud",
                                           "PooledEffects",
                                           "ui/health_slider",
                                           "Biome",
                                           "EggBase",
                                           "shop/",
                                           "DreamPodiums",
                                           "hiding/",
                                           "verity/",
                                           "RentDisplay",
                                           "SkinGacha",
                                           "Nest_",
                                           "adventures/",
                                           "passes/attractor",
                                           "LootBox",
                                           "Rampage",
                                           "Coin rabbit",
                                           "Pet's panel",
                                           "Dock",
                                           "SkinCoins",
                                           "Skins"};
// What always shows where he is, how he is, what he holds and what leads him.
constexpr std::string_view kOfTheDisplay[] = {"GamePlayScreen", "VehicleScreen", "Hud"};
// What follows something near him, in his hands or on his mind, and menus that he can close.
constexpr std::string_view kOfTheMoment[] = {
    "Icons",    "Mission", "Sight", "Weapon",    "Hands",  "Map",    "Menus",     "RadarTile", "Key",
    "Pulse",    "Dock",    "Skin",  "WorldSign", "Advert", "Rent",   "Offer",     "Quest",     "EggHint",
    "Invasion", "Verity",  "Talk",  "Break",     "Popups", "Toasts", "Countdown", "Counter",   "Sale"};
// IsOfTheStory looks for these on a node and on its parents; AftermathWatch judges such markers by
// the story as well as by events.
constexpr std::string_view kOfTheStory[] = {"story/", "map/mission", "map/search_zone", "Tutorial"};

// Compares beginnings, with upper and lower case told apart: "Skin" also covers "SkinGacha", and
// "story/" does not cover a node named just "story". A short new entry may therefore leave out
// more than was meant.
bool IsAmong(std::span<const std::string_view> names, const Node& node) {
  return std::ranges::any_of(names, [&](std::string_view name) { return node.name.starts_with(name); });
}

// So do people, vehicles, and what has fallen down.
bool LivesItsOwnLife(const Node& node) {
  if (IsAmong(kOfTheTown, node) || IsAmong(kOfTheMoment, node)) return true;
  auto* body = node.GetComponent<engine::RigidBody>();
  // A body that physics moves counts as fallen; a kinematic one is moved by the game and stays
  // under watch.
  return node.GetComponent<scene::IDamage>() || (body && !body->IsKinematic());
}

// Collects the node before its children. A node that is inactive or left out takes its whole
// branch with it, so a name in the lists silences everything below it.
void Look(Node& node, std::vector<Node*>& found, bool (*isLeftOut)(const Node&)) {
  if (!node.IsActive() || isLeftOut(node)) return;
  auto* canvas = node.GetComponent<engine::Canvas>();
  auto* group = node.GetComponent<engine::CanvasGroup>();
  // A canvas that is switched off or a group that has faded hides its children too, though each of
  // them may still be active.
  if ((canvas && !canvas->IsActive()) || (group && group->alpha < kFaint)) return;
  if (std::ranges::any_of(node.Components(), [](auto& component) { return CatchesTheEye(*component); }))
    found.push_back(&node);
  // The children are searched even if the node itself was found, so one thing may yield several
  // nodes.
  for (auto& child : node.Children()) Look(*child, found, isLeftOut);
}

bool IsCurtain(const Node& node, float alpha) {
  // The slack forgives rounding at the edges: on a screen 1920 wide, a picture from 0.5 to 1919.5
  // still covers it.
  constexpr float kOpaque = 0.95f, kSlack = 1;  // pixels
  auto* picture = node.GetComponent<engine::Image>();
  // The picture's own alpha is multiplied by that of the groups above it: 0.98 times 0.98 is about
  // 0.96 and hides the world, 0.97 times 0.97 is about 0.94 and does not.
  if (!picture || !picture->IsActive() || picture->color.a * alpha < kOpaque) return false;
  const engine::Rect area = picture->GetBox().ScreenRect();
  const engine::Vec2 screen = engine::TheUi().ScreenSize();
  return area.x <= kSlack && area.y <= kSlack && area.Right() >= screen.x - kSlack &&
         area.Top() >= screen.y - kSlack;
}

bool HasCurtain(const Node& node, float alpha) {
  if (!node.IsActive()) return false;
  auto* canvas = node.GetComponent<engine::Canvas>();
  // A canvas in the world is a thing among others and cannot be a curtain before the screen.
  if (canvas && (!canvas->IsActive() || canvas->IsInWorld())) return false;
  // The alpha is a copy, so a group dims its own branch and not its neighbours.
  if (auto* group = node.GetComponent<engine::CanvasGroup>()) alpha *= group->alpha;
  return IsCurtain(node, alpha) ||
         std::ranges::any_of(node.Children(), [&](auto& child) { return HasCurtain(*child, alpha); });
}

}  // namespace

bool IsWorldHidden() {
  // Without a main camera nothing of the world is drawn, so that counts as hidden as well.
  if (engine::TheRenderer().isCovered || !engine::Camera::Main()) return true;
  // Each root starts with full alpha, and the search ends at the first curtain found in any scene.
  return std::ranges::any_of(engine::TheScenes().All(), [](auto& scene) {
    return std::ranges::any_of(scene->Roots(), [](auto& root) { return HasCurtain(*root, 1); });
  });
}

// Built from the root downwards. A nameless node below the root adds nothing: "Hud", a nameless
// one and "Map" give "Hud/Map".
std::string PathOf(const Node& node) {
  return node.Parent() ? PathOf(*node.Parent()) + (node.name.empty() ? "" : "/" + node.name) : node.name;
}

// The paths come sorted, and nodes with the same path merge into one entry, so two results can be
// compared directly.
std::set<std::string> WhatTheDisplayShows() {
  std::vector<Node*> found;
  // LivesItsOwnLife would not do here: it leaves out "Hud", which is part of the display.
  auto changesByItself = [](const Node& node) { return IsAmong(kOfTheMoment, node); };
  for (auto& root : engine::TheScenes().Active().Roots()) {
    if (IsAmong(kOfTheDisplay, *root)) Look(*root, found, changesByItself);
  }
  std::set<std::string> paths;
  for (const Node* node : found) paths.insert(PathOf(*node));
  // Something that nobody sees may keep his thumb from a button.
  for (engine::Box* button : Buttons()) {
    // A visible button gets a second entry beside its path. If it can no longer be reached but
    // still shows, that entry alone disappears, and the difference is noticed.
    if (const std::string path = PathOf(button->GetNode()); paths.contains(path))
      paths.insert(path + ", within reach of his thumb,");
  }
  return paths;
}

// Climbs through the parents, so a part of a marker belongs to the story even if its own name says
// nothing of it.
bool IsOfTheStory(const Node& node) {
  return IsAmong(kOfTheStory, node) || (node.Parent() && IsOfTheStory(*node.Parent()));
}

// Looks through all loaded scenes, not just the active one as the display does. The pointers are
// not owned and hold only as long as their nodes do.
std::vector<Node*> WhatCatchesTheEye() {
  std::vector<Node*> found;
  for (auto& scene : engine::TheScenes().All()) {
    for (auto& root : scene->Roots()) Look(*root, found, LivesItsOwnLife);
  }
  return found;
}

}  // namespace game::test::tours
