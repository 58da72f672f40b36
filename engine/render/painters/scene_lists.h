#pragma once
// All that can be drawn at the moment: components enter when they are switched on and leave when they are
// switched off.

#include <vector>

namespace engine {

class Billboard;
class Camera;
class FaceLight;
class GlowSprite;
class GroundLight;
class LineRenderer;
class MeshRenderer;
class PaintedSheet;
class ParticleSystem;
class Ribbon;
class RoomLight;
class StaticBatch;
class Sea;
class SeaMask;
class TownLight;

struct SceneLists {
  std::vector<MeshRenderer*> meshes;
  std::vector<StaticBatch*> batches;
  std::vector<Camera*> cameras;
  std::vector<LineRenderer*> lines;
  std::vector<Ribbon*> ribbons;
  std::vector<Billboard*> billboards;
  std::vector<PaintedSheet*> sheets;
  std::vector<GlowSprite*> glows;
  std::vector<GroundLight*> groundLights;
  std::vector<ParticleSystem*> particles;
  std::vector<TownLight*> lights;
  std::vector<RoomLight*> rooms;
  std::vector<FaceLight*> faces;
  std::vector<Sea*> seas;
  std::vector<SeaMask*> seaMasks;
  unsigned lightVersion = 0, stillVersion = 0;  // grow when the town's lamps or its still things change

  template <class T>
  static void Remove(std::vector<T*>& list, T* item) {
    for (size_t i = list.size(); i-- > 0;) {
      if (list[i] != item) continue;
      list.erase(list.begin() + long(i));
      return;
    }
  }
};

SceneLists& TheSceneLists();

}  // namespace engine
