#pragma once
// Shows the city around somebody: in full near him, then as a far picture, with the sea around it and navigation meshes
// over it. What is shown in full is solid too. In the game the WorldModule loads much more ground than that, and the
// things that stand on it. An engine that does not draw makes nothing that is only looked at.
//
//   CityView& view = node.AddComponent<CityView>(city);
//   co_await view.Prepare(start);   // all that one sees and touches there
//   view.SetFocus(player);          // from now on it follows him

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "game/world/city/pieces/city_solids.h"

namespace engine {
class NavSurface;
}

namespace world {

class FarPicture;

class CityView : public engine::Component {
 public:
  explicit CityView(std::shared_ptr<const City> city);
  ~CityView() override;

  const City& GetCity() const { return *_city; }
  CitySolids& Solids();

  // Ends when everything within reach of this place stands in the scene. The place is kept for some seconds, also while
  // the focus is still elsewhere.
  engine::Task<> Prepare(Vec3 at);
  // Whose surroundings are shown; the last place counts while there is nobody.
  void SetFocus(engine::Ref<engine::Node> focus) { _focus = focus; }
  // One can stand there and look around.
  bool IsReadyAt(Vec3 at) const;
  // The far picture has caught up too.
  bool IsComplete() const;

  // All props of a kind in the city that nobody has broken, with their nodes as far as they are in the scene. A
  // WoodFence is a Fence, too.
  struct StandingProp {
    Vec3 position;
    engine::Node* node;
  };
  std::vector<StandingProp> FindStanding(const std::string& kind) const;

  void OnUpdate() override;

 private:
  struct Cell;
  void Want();
  Vec3 Expected() const;
  void Show(size_t index, CellDetail detail, engine::LightTile light);
  void AddBreakables(size_t index, const std::vector<Breakable>& breakables);
  void AddBreakable(const PlacedProp& prop, const Shape& shape, engine::Node& parent);
  void OnBroken(const PlacedProp& prop, bool isLamp);
  void Hide(size_t index);
  static engine::Task<> LoadSurroundings(engine::Ref<CityView> view);
  static engine::Task<> LoadNear(engine::Ref<CityView> view, size_t index);
  static engine::Task<> Relight(engine::Ref<CityView> view, size_t index);

  std::shared_ptr<const City> _city;
  std::shared_ptr<ShapeStore> _shapes;
  CellGrid _grid;
  std::vector<Cell> _cells;
  BrokenProps _broken;  // they stay away until the scene ends
  std::unordered_map<const PlacedProp*, engine::Ref<engine::Node>> _breakables;  // as far as they were shown
  engine::Ref<CitySolids> _solids;
  engine::Ref<FarPicture> _far;  // only where the engine draws
  engine::Ref<engine::NavSurface> _ways;
  engine::Task<> _surroundings;  // empty until the first place is prepared
  engine::Ref<engine::Node> _focus;
  Vec3 _middle, _prepared;
  float _preparedUntil = -1;  // unscaled time
  int _preparing = 0;
};

}  // namespace world
