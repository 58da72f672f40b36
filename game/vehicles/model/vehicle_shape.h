#pragma once
// How each vehicle is built: its meshes, and where wheels, lamps and seats are. Metres from the point on the ground in
// its middle; z points forwards.

#include <optional>
#include <string>
#include <vector>

#include "engine/math/vec.h"
#include "engine/model/mesh.h"
#include "engine/render/model.h"

namespace vehicles {

struct WheelSpot {
  engine::Vec3 center;
  bool steers = false;
};

struct RotorSpot {
  engine::Vec3 center;
  float radius = 1;
  bool isFlat = true;         // turns about the upright axis
  bool facesForward = false;  // else about the one that runs across
  engine::Quat Turn() const {
    return isFlat         ? engine::Quat()
           : facesForward ? engine::Quat::FromEuler(90, 0, 0)
                          : engine::Quat::FromEuler(0, 0, 90);
  }
};

struct LampSpot {
  enum class Kind : uint8_t { Head, Tail, Reverse, BlueBeacon, RedBeacon };
  Kind kind = Kind::Head;
  engine::Vec3 position;
  float size = 1;  // of its lens; 0: the body has one of its own
};

struct BodyBox {  // what one bumps into
  engine::Vec3 center, size;
};

// What a body falls into when it is dented.
enum class BodyPart : uint8_t { Shell, Glass, FrontBumper, RearBumper, Bonnet, Turret };

// A mesh that can be changed for one vehicle, and the model that all others share.
struct BodyPiece {
  BodyPart part = BodyPart::Shell;
  engine::Vec3 pivot;  // its origin in the shape
  engine::Mesh mesh;
  engine::ModelRef model;  // of glass: only what is seen of it from afar
};

struct VehicleShape {
  std::string name;         // of the unit, without its folder: "pico", "taxi"
  engine::ModelRef body;    // without its glass; painted with the tint where the owner may choose the colour
  engine::ModelRef glass;   // null where there is none to look through
  engine::ModelRef wheel;   // its axle runs along x, the outer side is +x
  engine::ModelRef turret;  // null for the unarmed
  engine::Vec3 glassCenter, turretPivot;  // the origins of those two
  engine::ModelRef rim, tire;             // the same wheel in two, its axle along z
  engine::ModelRef rotor;                 // 1 m long blades, turning about y
  float wheelRadius = 0.36f, wheelWidth = 0.24f;
  std::vector<WheelSpot> wheels;  // front left, front right, rear left, rear right
  std::vector<RotorSpot> rotors;
  std::vector<LampSpot> lamps;
  std::vector<BodyBox> boxes;
  engine::Vec3 driver;  // where his hips are
  engine::Vec3 passenger;
  engine::Vec3 eyes, bonnetView, motor;
  std::optional<engine::Vec3> steeringWheel;
  std::vector<engine::Vec3> exhausts;

  engine::Bounds Bounds() const;  // of all its boxes
  float Length() const { return boxes.front().size.z; }
  float Width() const { return boxes.front().size.x; }
};

// Made when it is first asked for and then kept; null when there is none of this name. Any thread.
const VehicleShape* FindVehicleShape(const std::string& name);
const std::vector<std::string>& VehicleShapeNames();

// Its near body in pieces, with a corner at least every 0.3 m. Made when first asked for. Any thread.
const std::vector<BodyPiece>& PiecesOf(const VehicleShape& shape);
void MakeAhead(const std::string& name);  // both of them

// Small things that all vehicles share.
struct VehicleFittings {
  BodyPiece headLens, tailLens, reverseLens;           // they look along z
  engine::ModelRef steeringWheel;                      // turns about z
  engine::ModelRef arm, spring;                        // 1 m along z
  engine::ModelRef hoverPad;                           // blows along z
  const BodyPiece* LensOf(LampSpot::Kind kind) const;  // null for a beacon
};
const VehicleFittings& Fittings();

// The whole vehicle in one mesh, for those that only stand there. Any thread. level: 0 near, 1 middle, 2 far.
engine::Mesh MakeParkedVehicle(const std::string& name, int level);

}  // namespace vehicles
