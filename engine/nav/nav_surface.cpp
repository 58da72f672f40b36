/*
 * Fills a fixed grid of tiles with navigation meshes. On a running clock Start begins the
 * coroutine Make, which has the shared Maker compute a tile on another thread and hands the result
 * to Show, then looks for the next nearest tile. On a simulated clock MakeNow does the same work
 * at once, called through onNeed. Solids and the boxes of resting obstacles enter each build
 * through Cuts, and a change there restarts the tiles already begun. Version numbers tell a late
 * result from the current one.
 */
#include "engine/nav/nav_surface.h"

#include <cstring>
#include <set>

#include "engine/async/background.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/nav/nav_crowd.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/nav/tile_builder.h"

namespace engine {
namespace {

constexpr uint64_t kFormat = 3;        // raise it when the same triangles would give other tiles
constexpr int kAtOnce = 2;             // tiles under way in the background
constexpr size_t kMostFiles = 12000;   // a few versions of a world
constexpr float kStillToCarve = 0.4f;  // s
constexpr float kWidestAgent = 4;      // m

template <class T>
uint64_t HashOf(const std::vector<T>& values, uint64_t hash) {
  return HashBytes(std::as_bytes(std::span(values)), hash);
}

// For each agent type its size, then its bytes.
std::vector<std::byte> Pack(const NavTile& tile) {
  // An empty part still writes its size of 0, so the position in the file tells the agent type:
  // parts of 0 and 100 bytes give 4 + 4 + 100 = 108 bytes.
  std::vector<std::byte> bytes;
  for (const NavTileBytes& part : tile) {
    uint32_t size = uint32_t(part.size());
    auto head = std::as_bytes(std::span(&size, 1));
    bytes.insert(bytes.end(), head.begin(), head.end());
    bytes.insert(bytes.end(), part.begin(), part.end());
  }
  return bytes;
}

NavTile Unpack(std::span<const std::byte> bytes) {
  NavTile tile;
  for (uint32_t size = 0; bytes.size() >= sizeof size; bytes = bytes.subspan(sizeof size + size)) {
    std::memcpy(&size, bytes.data(), sizeof size);
    // A size beyond what is left means broken bytes. The empty tile then fails Make's count of
    // agent types and is built afresh.
    if (size > bytes.size() - sizeof size) return {};
    tile.emplace_back(bytes.begin() + sizeof size, bytes.begin() + sizeof size + size);
  }
  return tile;
}

}  // namespace

// All that a worker needs.
struct NavSurface::Maker {
  Maker(const NavSettings& settings, Geometry geometry, DiskCache cache)
      : settings(settings), geometry(std::move(geometry)), cache(std::move(cache)) {
    for (const NavAgentType& agent : settings.agents) {
      // Whatever shapes a tile must be in this list, or a file built under other settings would be
      // taken. The mask is cut to 16 bits, which a float holds exactly.
      std::vector<float> numbers{agent.radius,
                                 agent.height,
                                 agent.climb,
                                 agent.slope,
                                 agent.cell,
                                 settings.tileSize,
                                 float(AreasOf(agent, settings) & 0xFFFF)};
      settingsHash = HashOf(numbers, settingsHash);
    }
  }

  NavTile Make(int x, int z, const NavSource& cuts) const {
    float size = settings.tileSize, border = NavBorder(settings);
    // Ground beyond the edge is asked for too: tile 2 of 64 m with a border of 4 m covers x from
    // 124 to 196.
    NavSource world =
        geometry({float(x) * size - border, float(z) * size - border, size + 2 * border, size + 2 * border});
    world.Add(cuts.Corners(), kNotWalkable);
    // About the tile's own corner, so that all tiles of an open sea are one file.
    NavSource source = TileSource(world, settings, x, z);
    uint64_t key =
        HashOf(source.Corners(), HashOf(source.Areas(), HashOf(std::vector{source.deepest}, settingsHash)));
    if (auto kept = cache.Read(key)) {
      if (NavTile tile = Unpack(*kept); tile.size() == settings.agents.size()) return tile;
    }
    NavTile tile = BuildNavTile(source, settings);
    cache.Write(key, Pack(tile));
    return tile;
  }

  NavSettings settings;
  Geometry geometry;
  DiskCache cache;
  uint64_t settingsHash = kFormat;
};

NavSurface::NavSurface(const Rect& area, Geometry geometry, DiskCache cache)
    : _maker(std::make_shared<Maker>(TheNavigation().Settings(), std::move(geometry), std::move(cache))) {
  // The area grows to whole tiles: with 64 m, x from -10 to 130 gives columns -1 to 2, four of
  // them.
  auto tile = [size = TheNavigation().TileSize()](float v) { return int(std::floor(v / size)); };
  _columns = tile(area.Right()) - tile(area.x) + 1, _rows = tile(area.Top()) - tile(area.y) + 1;
  for (int i = 0; i < _columns * _rows; ++i) {
    // Row by row, as ForEachTile counts. The vector must not grow later, since Make holds pointers
    // into it.
    _tiles.push_back({.x = tile(area.x) + i % _columns, .z = tile(area.y) + i / _columns});
  }
  _missing = int(_tiles.size());
}
NavSurface::~NavSurface() = default;

void NavSurface::OnEnabled() {
  if (TheClock().IsSimulated()) TheNavigation().onNeed = [this](const Bounds& bounds) { MakeNow(bounds); };
}

void NavSurface::OnDisabled() {
  TheNavigation().onNeed = nullptr;
  for (Tile& tile : _tiles) {
    if (tile.isThere) TheNavigation().SetTile(tile.x, tile.z, {});
    // The version falls back to 0 while _lastVersion runs on, so a job that ends after this finds
    // itself outdated, even if the tile has been started again.
    tile = {.x = tile.x, .z = tile.z};
  }
  _missing = int(_tiles.size());
}

template <class Use>
void NavSurface::ForEachTile(const Bounds& bounds, Use use) {
  if (!bounds.min.IsFinite() || !bounds.max.IsFinite()) return;
  // The clamp keeps huge values within what an int can hold; the loops then cut the range to the
  // grid.
  auto tile = [&](float v) { return int(std::floor(Clamp(v / _maker->settings.tileSize, -1e6f, 1e6f))); };
  int left = _tiles[0].x, front = _tiles[0].z;
  for (int z = std::max(tile(bounds.min.z) - front, 0); z <= std::min(tile(bounds.max.z) - front, _rows - 1);
       ++z) {
    for (int x = std::max(tile(bounds.min.x) - left, 0);
         x <= std::min(tile(bounds.max.x) - left, _columns - 1); ++x) {
      use(_tiles[size_t(z * _columns + x)]);
    }
  }
}

// --- making tiles ------------------------------------------------------------------------------------------------

void NavSurface::MakeNow(const Bounds& bounds) {
  std::vector<Tile*> wanted;
  ForEachTile(bounds, [&](Tile& tile) {
    if (!tile.isThere) wanted.push_back(&tile);
  });
  if (wanted.empty()) return;
  NavSource cuts = Cuts();
  std::vector<NavTile> made(wanted.size());
  // Each worker writes only its own element, and the cuts were gathered beforehand on this thread.
  // The mesh itself changes afterwards, in Show.
  OnAllCores(wanted.size(), [&](size_t i) { made[i] = _maker->Make(wanted[i]->x, wanted[i]->z, cuts); });
  for (size_t i = 0; i < wanted.size(); ++i) {
    wanted[i]->version = ++_lastVersion;
    Show(*wanted[i], made[i]);
  }
}

void NavSurface::Start(Tile& tile, bool isAwaited) {
  tile.version = ++_lastVersion;
  tile.making = Make(Ref<NavSurface>(this), &tile, isAwaited);
}

Task<> NavSurface::Make(Ref<NavSurface> surface, Tile* tile, bool isAwaited) {
  int version = tile->version;
  auto work = [maker = surface->_maker, x = tile->x, z = tile->z, cuts = surface->Cuts()] {
    return maker->Make(x, z, cuts);
  };
  ++surface->_underWay;
  NavTile made;
  try {
    made = co_await (isAwaited ? OnWorker(work) : InBackground(work));
  } catch (...) {
    LogError("a tile of the navigation mesh", std::current_exception());  // it stays empty; the others go on
  }
  // The tile lies in the surface, so neither may be touched once the surface is gone.
  if (!surface) co_return;
  --surface->_underWay;
  // When a tile is started as 7 and again as 9, the job of 7 drops its result and waits for that
  // of 9.
  const bool isOld = tile->version != version;
  if (!isOld) surface->Show(*tile, made);
  if (surface->IsActive() && !TheClock().IsSimulated()) surface->StartNearest();
  // Whoever waits for the tile needs the newer one.
  if (Task<> newer = isOld ? tile->making : Task<>(); !newer.IsEmpty()) co_await newer;
}

void NavSurface::Show(Tile& tile, const NavTile& made) {
  TheNavigation().SetTile(tile.x, tile.z, made);
  // A rebuilt tile is not counted twice. A failed one does count, so _missing still reaches 0.
  if (std::exchange(tile.isThere, true)) return;
  if (--_missing == 0) InBackground([cache = _maker->cache] { cache.Trim(kMostFiles); }).Forget();
}

void NavSurface::AddSolids(const NavSource& solids) {
  _solids.Add(solids.Corners(), kNotWalkable);
  std::set<Tile*> begun;
  for (Vec3 corner : solids.Corners()) {
    ForEachTile(Bounds::FromCenter(corner, Vec3::One() * (2 * kWidestAgent)), [&](Tile& tile) {
      // Tiles not yet begun take up the solids at their turn, through Cuts. The set starts a tile
      // once, however many corners touch it.
      if (tile.version != 0) begun.insert(&tile);
    });
  }
  for (Tile* tile : begun) Start(*tile, true);
}

Task<> NavSurface::Prepare(Vec3 position, float reach) {
  _focus = position;
  if (TheClock().IsSimulated()) return Task<>::Done();
  std::vector<Task<>> work;
  ForEachTile(Bounds::FromCenter(position, Vec3::One() * (2 * reach)), [&](Tile& tile) {
    if (tile.isThere) return;
    // Tiles asked for here ignore kAtOnce but count in _underWay, so background ones hold back
    // meanwhile. One already begun is waited for, not started again.
    if (tile.version == 0) Start(tile, true);
    work.push_back(tile.making);
  });
  return WhenAll(std::move(work));
}

void NavSurface::OnUpdate() {
  WatchObstacles();
  if (_missing > 0 && !TheClock().IsSimulated()) StartNearest();
}

void NavSurface::StartNearest() {
  // Half a tile off, so that distances run to the centres: x = 100 gives 100 / 64 - 0.5 = 1.06,
  // nearest to tile 1.
  Vec2 focus = Vec2(_focus.x, _focus.z) / _maker->settings.tileSize - Vec2(0.5f, 0.5f);
  auto distance = [&](const Tile& tile) { return (Vec2(float(tile.x), float(tile.z)) - focus).SqrLength(); };
  while (_underWay < kAtOnce) {
    Tile* nearest = nullptr;
    for (Tile& tile : _tiles) {
      if (tile.version == 0 && (!nearest || distance(tile) < distance(*nearest))) nearest = &tile;
    }
    if (!nearest) return;
    Start(*nearest, false);
  }
}

// --- obstacles that carve ----------------------------------------------------------------------------------------

NavSource NavSurface::Cuts() const {
  NavSource source = _solids;
  for (const Cut& cut : _cuts) {
    if (cut.isMade) source.AddBox(cut.pose, cut.size, kNotWalkable);
  }
  return source;
}

void NavSurface::WatchObstacles() {
  for (NavObstacle* obstacle : TheNavigation().Crowd().Obstacles()) {
    if (!obstacle->carves ||
        std::ranges::any_of(_cuts, [&](const Cut& cut) { return cut.obstacle == obstacle; }))
      continue;
    _cuts.push_back({obstacle, obstacle->WorldPose(), obstacle->WorldSize()});
  }
  for (Cut& cut : _cuts) {
    constexpr float mostTurn = 5;  // degrees
    const NavObstacle* obstacle = cut.obstacle.Get();
    // Measured from where the cut began, not from the last frame, so slow creep adds up: at 0.03 m
    // a frame a threshold of 0.1 m is passed after four. A moved obstacle loses its cut and gets a
    // new one, its time at zero, at the next look.
    bool stays =
        obstacle && obstacle->IsActive() && obstacle->carves &&
        Vec3::Distance(obstacle->WorldPose().position, cut.pose.position) <= obstacle->carvingMoveThreshold &&
        Quat::Angle(obstacle->WorldPose().rotation, cut.pose.rotation) <= mostTurn;
    cut.stillFor += TheClock().DeltaTime();
    if (!stays) cut.obstacle.Clear();
    bool isWanted = stays && cut.stillFor >= kStillToCarve;
    // The flag must change before Remake, since the builds that it starts take their boxes from
    // Cuts.
    if (std::exchange(cut.isMade, isWanted) != isWanted) Remake(cut);
  }
  std::erase_if(_cuts, [](const Cut& cut) { return cut.obstacle.IsEmpty(); });
}

void NavSurface::Remake(const Cut& cut) {
  // The flat diagonal holds the box at any turn: 3 by 4 m gives a cube of 5 + 4 = 9 m, 4.5 m to
  // each side of the centre.
  ForEachTile(Bounds::FromCenter(cut.pose.position, Vec3::One() * (cut.size.Flat().Length() + kWidestAgent)),
              [&](Tile& tile) {
                if (tile.version != 0) Start(tile, true);
              });
}

}  // namespace engine
