#pragma once
// What a crash does to a vehicle's looks and parts; on its root. It takes over the sound and sparks of its
// VehicleParent, and repairs everything when the health beside it is reset. Hit points are not its business.

#include <span>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/model/mesh.h"
#include "engine/render/model.h"
#include "engine/scene/component.h"

namespace engine {
class ConvexCollider;
class MeshRenderer;
}  // namespace engine

namespace vehicles {

class DetachablePart;
class Suspension;
class VehicleParent;

class VehicleDamage : public engine::Component {
 public:
  // A renderer and the mesh that it shows. The mesh is never changed, and must stay for good: workers read it.
  struct DeformMesh {
    engine::Ref<engine::MeshRenderer> renderer;
    const engine::Mesh* source = nullptr;
  };

  float strength = 0;  // 1: nothing harms it
  float damageFactor = 1;
  float maxCollisionMagnitude = 100;  // m/s
  int maxCollisionPoints = 2;
  float collisionIgnoreHeight = 0;  // m in the vehicle's space: only blows above it count
  bool ignoreGroundedWheels = false;
  float collisionTimeGap = 0.1f;  // s
  bool seamlessDeform = false, usePerlinNoise = true, calculateNormals = true;
  std::vector<engine::Node*> damageParts;  // with an engine or a transmission
  std::vector<DeformMesh> deformMeshes;
  std::vector<engine::ConvexCollider*> deformColliders;
  std::vector<engine::Ref<engine::Node>> displaceParts;  // moved, torn off or bent

  engine::Event<bool> OnDamagedChanged;  // at its first mark, and at its repair
  bool IsDamaged() const { return _isDamaged; }

  // The force is a speed in m/s, towards the vehicle.
  void ApplyDamage(const engine::Vec3& damagePoint, engine::Vec3 damageForce,
                   float damageForceLimit = INFINITY);
  void ApplyDamage(std::span<const engine::Vec3> damagePoints, engine::Vec3 damageForce,
                   float damageForceLimit = INFINITY);
  void Repair();

  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnFixedUpdate() override;
  void OnContactEnter(const engine::Contact& collision) override;

 private:
  struct Blow;
  struct Dents {
    std::vector<engine::Vec3> corners;  // of the mesh; empty until the first one
    engine::ModelRef whole;
    int version = 0;  // a model that was made for an older one is dropped
    bool isChanged = false;
  };
  struct Hull {
    std::vector<engine::Vec3> verts, initialVerts;
    bool isChanged = false;
  };

  void Strike(engine::Vec3 point, engine::Vec3 force, float limit, engine::Vec3 normal, float massShare);
  void HarmParts(const Blow& blow);
  void DentMeshes(const Blow& blow);
  void DentColliders(const Blow& blow);
  void Displace(const Blow& blow, engine::Node& part);
  void Bend(const Blow& blow, Suspension& suspension, engine::Vec3 move, float amount);
  void FinalizeDamage();
  static engine::Task<> ShowDents(engine::Ref<VehicleDamage> self, size_t index);
  void RepairPart(engine::Node& part, engine::Vec3 position);
  void SetDamaged(bool damaged);
  std::vector<DetachablePart*> DetachedParts() const;

  VehicleParent* _vp = nullptr;
  std::vector<Dents> _dents;  // as the meshes
  std::vector<Hull> _hulls;   // as the colliders
  std::vector<engine::Vec3> _initialPartPositions;
  float _hitTime = 0;
  bool _isDamaged = false;
};

}  // namespace vehicles
