// The icons on the map: which there are, which lies on top, and where and how large each is.

#include <algorithm>
#include <ranges>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui.h"
#include "game/core/screens/screen_plan.h"
#include "game/map/places/radar_places_tab_view.h"
#include "game/map/radar/radar_icon_view.h"
#include "game/map/radar/radar_map_controller.h"
#include "game/map/radar/radar_map_data.h"
#include "game/map/radar/radar_map_view.h"
#include "game/map/radar/radar_path_graphic.h"
#include "game/map/targets/radar_target_registry.h"
#include "game/profile/profile_leveling_provider.h"

namespace map {

using engine::Vec2;

bool RadarMapController::IsAvailable(const IRadarTarget* target) const {
  if (!target || !target->IsAvailable() || !target->Icon()) return false;
  // Without a leveling provider no icon is held back by its feature.
  return !_profileLeveling || _profileLeveling->FeatureUnlocked(target->Icon()->RequiredFeature);
}

// Whoever was there before keeps his view: police come and go all the time, and a finger may rest on an icon.
// Among equals the nearest comes first, in the list of places too.
void RadarMapController::BuildIcons() {
  std::vector<IRadarTarget*> targets = RadarTargetRegistry::Items();
  std::erase_if(targets, [this](const IRadarTarget* target) { return !IsAvailable(target); });
  std::ranges::stable_sort(targets, {}, [this](const IRadarTarget* target) {
    return (target->Position() - _listedFrom).Flat().SqrLength();
  });
  // Added after the sort by distance, so that the stable sort in RefreshDrawingOrder puts the
  // player last, and so on top, among icons with equal keys.
  if (_playerTarget->Icon()) targets.push_back(_playerTarget.get());

  std::vector<IconEntry> old = std::exchange(_icons, {});
  for (IRadarTarget* target : targets) {
    // The icon must match as well, since the view was built from that icon's template. A reused
    // entry is blanked in the old list, so whatever still holds a view there belongs to a target
    // that is gone.
    auto known = std::ranges::find_if(
        old, [&](const IconEntry& entry) { return entry.Target == target && entry.Icon == target->Icon(); });
    _icons.push_back(known != old.end() ? std::exchange(*known, {}) : MakeEntry(*target));
  }
  for (const IconEntry& gone : old) {
    if (gone.View) gone.View->GetNode().Destroy();
  }

  RefreshDrawingOrder(true);
  // RefreshDrawingOrder has sorted the entries, and there is one for each target, so the list of
  // places takes over the same order.
  for (size_t i = 0; i < _icons.size(); ++i) targets[i] = _icons[i].Target.Get();
  if (placesTab) placesTab->Build(targets);
  RefreshIcons(false);
}

RadarMapController::IconEntry RadarMapController::MakeEntry(IRadarTarget& target) {
  const RadarPlaceIconData& icon = *target.Icon();
  const engine::Template& look = icon.Template ? *icon.Template : *map.iconTemplate;
  auto& view =
      engine::Node::Build("Icon " + icon.Id, &map.iconsRoot->GetNode(), look.build).Require<RadarIconView>();
  view.Bind(target);
  if (&target == _playerTarget.get() && _playerIconOverride && view.Image)
    view.Image->SetSprite(_playerIconOverride);
  view.Clicked.Add(this, &RadarMapController::OnIconClicked);
  return {target, &icon, view};
}

void RadarMapController::SetPlayerIcon(const engine::Sprite* sprite) {
  // Kept as well as applied, because MakeEntry needs it for a player view that is built later.
  // With null, the sprite comes from playerIcon, which must then be set.
  _playerIconOverride = sprite;
  for (const IconEntry& entry : _icons) {
    if (entry.Target != _playerTarget.get() || !entry.View->Image) continue;
    sprite ? entry.View->Image->SetSprite(sprite) : entry.View->Image->SetSprite(playerIcon->Sprite);
  }
}

void RadarMapController::OnIconClicked(IRadarTarget* target) {
  if (!target || !target->Icon()) return;
  IconClicked(target->Icon()->Id);
  FocusTarget(target, true);
}

// A finger is larger than an icon: beside one it means the nearest. Any other place comes under the crosshair.
void RadarMapController::OnTapped(Vec2 pixels) {
  const Vec2 at = map.iconsRoot->FromScreen(pixels);
  float reach = core::ScreenPlan::kTouchSize / 2;
  IRadarTarget* nearest = nullptr;
  for (const IconEntry& entry : _icons) {
    // The reach shrinks to the best distance so far. At an equal distance the later entry wins,
    // which is the one drawn on top.
    const float distance = Vec2::Distance(entry.View->Rect->Position(), at);
    if (distance > reach || !entry.View->IsActive() || !entry.Target || !entry.Target->IsInteractable())
      continue;
    reach = distance;
    nearest = entry.Target.Get();
  }
  if (nearest) return OnIconClicked(nearest);
  // From units around the middle of the map to a map coordinate: on a root 2000 wide, (500, -250)
  // becomes (0.75, 0.375). The width serves both axes, so the root has to be square.
  CenterOn(data->ToWorld(at / map.root->Size().x + Vec2(0.5f, 0.5f)));
  Unselect();
}

// --- what lies on top ---

bool RadarMapController::IconEntry::ReadRenderKeys() {
  // Targets of another kind have no such keys and stay at order 0, in front of the route.
  auto* behaviour = dynamic_cast<const RadarTargetBehaviour*>(Target.Get());
  if (!behaviour || (RenderOrder == behaviour->RenderOrder() && BehindRoute == behaviour->IsBehindRoute()))
    return false;
  RenderOrder = behaviour->RenderOrder();
  BehindRoute = behaviour->IsBehindRoute();
  return true;
}

void RadarMapController::RefreshDrawingOrder(bool force) {
  // Unlike ||, this does not stop at the first change, so every entry has its keys up to date
  // before the sort.
  for (IconEntry& entry : _icons) force |= entry.ReadRenderKeys();
  if (!force) return;
  std::ranges::stable_sort(_icons, {}, [](const IconEntry& entry) {
    // False sorts before true, so icons behind the route come first and lie lowest. Equal keys
    // keep their earlier order.
    return std::tuple(!entry.BehindRoute, entry.Icon->RenderPriority(), entry.Icon->Priority,
                      entry.RenderOrder);
  });
  std::vector<engine::Node*> nodes;
  for (const IconEntry& entry : _icons) nodes.push_back(&entry.View->GetNode());
  if (_route.Foreground) {
    // The route goes right after the icons behind it: with three of them it becomes child 3, under
    // all the others.
    nodes.insert(nodes.begin() + std::ranges::count(_icons, true, &IconEntry::BehindRoute),
                 &_route.Foreground->GetNode());
  }
  for (size_t i = 0; i < nodes.size(); ++i) {
    // Going upwards, a move to place i shifts only later children, so those already placed stay.
    // Nodes in their right place are not touched.
    if (&map.iconsRoot->GetNode().Child(int(i)) != nodes[i]) nodes[i]->SetSiblingIndex(int(i));
  }
}

// --- place and look ---

bool RadarMapController::IsFrequent(const IconEntry& entry) const {
  return entry.Icon->IsSticky || entry.Target == _playerTarget.get();
}

void RadarMapController::RefreshIcons(bool frequent) {
  // The small map turns with the camera, so the opposite angle keeps these icons upright; the full
  // map needs none.
  float upright = IsFullMapVisible() ? 0 : -CameraYaw();
  for (const IconEntry& entry : _icons) {
    if (IsFrequent(entry) == frequent) UpdateIcon(entry);
    // In every frame, or they would wobble while he turns.
    if (entry.Icon->RotationType == RadarIconRotationType::HeadingUp && entry.View->IsActive())
      entry.View->SetRotation(upright);
  }
  if (!frequent && IsFullMapVisible()) KeepNamesApart();
}

static bool Overlap(const engine::Rect& a, const engine::Rect& b) {
  // Strict comparisons: areas that only share an edge do not overlap.
  return a.x < b.Right() && b.x < a.Right() && a.y < b.Top() && b.y < a.Top();
}

// Of names that would lie on each other only the upper icon's is shown, and none that another icon lies on.
void RadarMapController::KeepNamesApart() {
  std::vector<engine::Rect> shown;
  // From the top down, so that an upper name is settled before the lower ones are tested against
  // it. A name that is hidden does not enter the list and so hides no other.
  for (const IconEntry& entry : std::views::reverse(_icons)) {
    const std::optional<engine::Rect> name = entry.View->NameArea();
    if (!name) continue;
    const bool isCovered =
        std::ranges::any_of(shown, [&](const engine::Rect& other) { return Overlap(*name, other); }) ||
        std::ranges::any_of(_icons, [&](const IconEntry& other) {
          return other.View != entry.View && other.View->IsActive() && Overlap(*name, other.View->Middle());
        });
    entry.View->SetNameCovered(isCovered);
    if (!isCovered) shown.push_back(*name);
  }
}

void RadarMapController::UpdateIcon(const IconEntry& entry) {
  RadarIconView& view = *entry.View;
  // This also guards what follows, which uses the target and its icon without asking again. The
  // entry itself stays until BuildIcons runs.
  if (!IsAvailable(entry.Target.Get())) return view.SetVisible(false);
  // Comes before the size is read, since it may change the view's size or scale.
  ApplyAppearance(view, *entry.Target);
  Vec2 position = ToContent(entry.Target->Position()), half = view.Size() / 2;
  if (entry.Icon->KeepsBesidePlayer && !IsFullMapVisible()) position = BesidePlayer(position, half.x);
  // After the push away from the player, so that the edge of the viewport has the last word.
  // Sticky icons are held inside it and therefore skip the overlap test below.
  if (entry.Icon->IsSticky) position = ClampToViewport(position, half);
  engine::Rect area{position.x - half.x, position.y - half.y, 2 * half.x, 2 * half.y};
  bool isSeen = entry.Icon->IsSticky ||
                RadarViewportCulling::Overlaps(*map.iconsRoot, area, ActiveView().Viewport.Get());
  if (isSeen) view.SetPosition(position);
  view.SetVisible(isSeen);
}

void RadarMapController::ApplyAppearance(RadarIconView& view, const IRadarTarget& target) {
  const RadarPlaceIconData& icon = *target.Icon();
  bool isFull = IsFullMapVisible();
  view.SetRaycastEnabled(isFull);
  if (auto* behaviour = dynamic_cast<const RadarTargetBehaviour*>(&target)) {
    view.SetAnimationPlaying(behaviour->IsAnimationPlaying());
    view.SetColor(behaviour->ColorOverride());
  }
  if (icon.RotationType == RadarIconRotationType::Rotate) {
    engine::Vec3 forward = target.Rotation().Forward();
    view.SetRotation(-YawOf(forward));
  }
  float zoom = NormalizedZoom();
  view.SetDetailsVisible(zoom >= icon.MinZoomDetails);

  if (icon.SizeMode == RadarIconSizeMode::World) {
    Vec2 span = data->WorldMax - data->WorldMin;
    // Metres become a share of the map, then units: 100 m of a 4000 m span on a root 2000 wide is
    // 50 units. The icon thus grows with the map.
    view.SetSize(Vec2(target.Size() / span.x, target.Size() / span.y) * map.root->Size().x);
  } else if (!icon.ScaleWithZoom) {
    view.SetScale(1);
  } else {
    // The icon's own curve turns the zoom into a share between the two scales: 0.5 between 0.6 and
    // 1 gives 0.8. The clamp holds a curve that leaves 0 to 1 within them.
    view.SetScale(isFull ? engine::Lerp(icon.MinScale, icon.MaxScale, engine::Clamp01(icon.ZoomToScale(zoom)))
                         : icon.MiniMapScale);
  }
}

// What neither a notch nor the open list covers.
engine::Rect RadarMapController::FreeArea(engine::Box& viewport) const {
  engine::Rect safe = engine::TheUi().SafeArea(), area = viewport.LocalRect();
  const bool isListOpen = IsFullMapVisible() && placesTab && placesTab->IsExpanded();
  const float left = isListOpen ? placesTab->GetNode().Require<engine::Box>().ScreenRect().Right() : safe.x;
  // Only the left and right edges are narrowed; bottom and top stay those of the viewport.
  const float from = std::max(area.x, viewport.FromScreen({left, 0}).x);
  const float to = std::min(area.Right(), viewport.FromScreen({safe.Right(), 0}).x);
  return {from, area.y, to - from, area.height};
}

// On the side where he finds it. Only what lies at his very feet lies on him.
Vec2 RadarMapController::BesidePlayer(Vec2 position, float radius) const {
  constexpr float kPush = 6, kOverlap = 0.85f;
  if (!_playerTarget->IsAvailable() || !_playerTarget->Icon()) return position;
  const Vec2 player = ToContent(_playerTarget->Position()), way = position - player;
  const float clear = (_playerTarget->Size() / 2 + radius) * kOverlap;
  const float distance = way.Length();
  // With a player size of 40 and a radius of 15, clear is 29.75. An icon 10 away is moved out to
  // 29.75, but one 2 away only to 12, because the factor stops at 6. At distance 0 there is no
  // direction, so it stays on him, and the 0.01 prevents a division by zero.
  return distance >= clear ? position : player + way * std::min(clear / std::max(distance, 0.01f), kPush);
}

Vec2 RadarMapController::ClampToViewport(Vec2 position, Vec2 margin) const {
  engine::Box& viewport = *ActiveView().Viewport;
  engine::Rect area = FreeArea(viewport);
  // Clamped in the viewport's own units, because the icons' root may be turned against it, and
  // carried back afterwards.
  Vec2 seen = viewport.FromScreen(map.iconsRoot->ToScreen(position));
  // The lower bound is applied last and wins where the area is too narrow: from 0 to 20 with a
  // margin of 15, x becomes 15, not 5.
  seen.x = std::max(std::min(seen.x, area.Right() - margin.x), area.x + margin.x);
  seen.y = std::max(std::min(seen.y, area.Top() - margin.y), area.y + margin.y);
  return map.iconsRoot->FromScreen(viewport.ToScreen(seen));
}

}  // namespace map
