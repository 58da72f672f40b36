#pragma once
// Puts the city into a scene around somebody who walks through it: pieces come and go by distance, made on worker
// threads; beyond them stands a simpler picture of the whole island, so that nothing appears out of nowhere.
//
//   CityView& view = node.AddComponent<CityView>(city);
//   co_await view.Prepare(start, progress);   // all that one sees and touches there
//   view.SetFocus(player);                    // from now on it follows him

#include <functional>
#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "game/world/city/pieces/city_cell.h"

namespace engine {
class NavSurface;
}

namespace world {

class CityView : public engine::Component {
 public:
  explicit CityView(std::shared_ptr<const City> city);
  ~CityView() override;

  const City& GetCity() const { return *_city; }

  // Ends when everything within reach of this place stands in the scene. Call it before a teleport too: the place is
  // kept for some seconds, also while the focus is still elsewhere.
  engine::Task<> Prepare(Vec3 at, City::Progress progress = nullptr);
  // Whose surroundings are shown; the last place counts while there is nobody.
  void SetFocus(engine::Ref<engine::Node> focus) { _focus = focus; }
  // One can stand there.
  bool IsReadyAt(Vec3 at) const;

  // Unseen walls at the water's edge, for as long as nobody can swim. On at first.
  void SetWaterWalls(bool on);

  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  struct Cell;
  void MakeSlots();
  void Want();
  float DistanceTo(const Cell& cell) const;
  void Show(Cell& cell, CityCell shapes);
  void Hide(Cell& cell);
  static engine::Task<> LoadSurroundings(engine::Ref<CityView> view);
  static engine::Task<> LoadFar(engine::Ref<CityView> view, size_t from, size_t to);
  static engine::Task<> LoadNear(engine::Ref<CityView> view, size_t index);

  std::shared_ptr<const City> _city;
  std::shared_ptr<ShapeStore> _shapes;
  std::vector<std::unique_ptr<Cell>> _cells;
  engine::Ref<engine::NavSurface> _ways;
  engine::Ref<engine::Node> _focus;
  Vec3 _middle, _prepared;
  float _preparedUntil = -1;  // unscaled time
  int _loading = 0;
  bool _hasPlace = false, _waterWalls = true, _hasSurroundings = false;
};

}  // namespace world
