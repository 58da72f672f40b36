#pragma once
// A giant's parts as nodes, and the poses that they take.
//
//   GiantBody& giant = node.AddComponent<GiantBody>(GiantNamed("Grumlo"));
//   giant.Take("Strike", 0.5f);     // half way from standing to the blow
//   giant.Get("Muzzle").Position()

#include "engine/base/object.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "game/npc/giants/giant_shape.h"

namespace engine {
class MeshRenderer;
}

namespace npc {

// How all parts lie, in the order of the shape.
struct GiantPosture {
  struct Part {
    Quat turn;
    Vec3 shift, size{1, 1, 1};
  };
  struct Reach {
    int upper = 0, lower = 0, on = -1;
    float length = 0, lowerLength = 0;
    Vec3 target, elbow;
    float share = 1;
  };
  std::vector<Part> parts;
  std::vector<Reach> reaches;  // one after the other

  void Mix(const GiantPosture& other, float share);
};

class GiantBody : public engine::Component {
 public:
  explicit GiantBody(const GiantShape& shape) : _shape(shape) {}
  void Build();  // or else when it comes to life
  void OnCreated() override { Build(); }

  const GiantShape& Shape() const { return _shape; }
  bool Has(const std::string& pose) const { return _shape.poses.contains(pose); }
  bool HasPart(const std::string& part) const;
  engine::Node& Get(const std::string& part) const;
  // From now on the part turns as this node does, whatever the pose; hands that hold it go along.
  void Lead(const std::string& part, engine::Node& leader) { _leads.emplace_back(Get(part), leader); }
  const std::vector<engine::Node*>& Parts() const { return _nodes; }  // in the order of the shape
  std::vector<engine::MeshRenderer*> Renderers() const;

  // All but "Stand" are to be mixed into that one. `mirrored`: left for right, as every other step is.
  GiantPosture PostureOf(const std::string& pose, bool mirrored = false) const;
  void Show(const GiantPosture& posture);
  void Take(const std::string& pose, float share = 1, bool mirrored = false);
  // How far a cycle of two steps carries: what its feet cover in the pose "Step".
  float Stride() const { return _stride; }

 private:
  int IndexOf(const std::string& part) const;
  void Bring(const GiantPosture::Reach& reach);
  float MeasureStride();

  const GiantShape& _shape;
  std::vector<engine::Node*> _nodes;
  std::vector<std::pair<engine::Ref<engine::Node>, engine::Ref<engine::Node>>> _leads;
  float _stride = 1;
};

}  // namespace npc
