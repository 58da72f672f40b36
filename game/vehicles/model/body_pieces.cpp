// Bodies cut up so that they can dent and lose parts, and the small things that all vehicles share.

#include <map>

#include "engine/base/made_once.h"
#include "game/vehicles/model/bodywork.h"

namespace vehicles {

using engine::Mesh;
using engine::Model;
using engine::Quat;
using engine::Vec3;
using engine::Vertex;

namespace {

constexpr float kLongestEdge = 0.42f;                                    // m: the diagonal of 0.3 by 0.3
constexpr float kDentReach = 45, kPieceReach = 350, kFittingReach = 60;  // m

// Halves every edge that is too long. Neighbours halve their common edge alike, so no cracks open when it is bent.
class Subdivider {
 public:
  // The index list is emptied and filled anew, while vertices are only appended, so the old
  // indices stay valid throughout.
  explicit Subdivider(Mesh& mesh) : _mesh(mesh) {
    std::vector<uint32_t> coarse = std::exchange(mesh.indices, {});
    for (size_t i = 0; i + 2 < coarse.size(); i += 3) Add(coarse[i], coarse[i + 1], coarse[i + 2]);
  }

 private:
  float Length(uint32_t a, uint32_t b) const {
    return Vec3::Distance(_mesh.vertices[a].position, _mesh.vertices[b].position);
  }
  void Add(uint32_t a, uint32_t b, uint32_t c) {
    float ab = Length(a, b);
    // Turns the corners round until ab is the longest edge, which keeps the winding. Equal edges
    // do not count as longer, so this ends. A right triangle with legs of 0.5 is cut at its 0.71
    // edge, then both halves at their 0.5 edge, which leaves four with no edge above 0.36.
    if (Length(b, c) > ab || Length(c, a) > ab) return Add(b, c, a);
    if (ab <= kLongestEdge) {
      _mesh.indices.insert(_mesh.indices.end(), {a, b, c});
      return;
    }
    uint32_t middle = Middle(a, b);
    Add(a, middle, c);
    Add(middle, b, c);
  }
  uint32_t Middle(uint32_t a, uint32_t b) {
    // The smaller index goes first, so a-b and b-a find the same middle. A new one gets the index
    // that the push_back below will fill.
    auto [place, isNew] = _middles.try_emplace(std::minmax(a, b), uint32_t(_mesh.vertices.size()));
    if (isNew) {
      Vertex middle = _mesh.vertices[a], other = _mesh.vertices[b];
      middle.position = (middle.position + other.position) * 0.5f;
      middle.normal = (middle.normal + other.normal).Normalized();
      middle.uv = (middle.uv + other.uv) * 0.5f;
      _mesh.vertices.push_back(middle);
    }
    return place->second;
  }

  Mesh& _mesh;
  std::map<std::pair<uint32_t, uint32_t>, uint32_t> _middles;
};

// The front is at +z, so the hinge of a bonnet is its top edge at the smallest z. The shell keeps
// the origin of the vehicle.
Vec3 PivotOf(BodyPart part, const engine::Bounds& bounds) {
  if (part == BodyPart::Shell) return {};
  return part == BodyPart::Bonnet ? Vec3(0, bounds.max.y, bounds.min.z)
                                  : bounds.Center();  // a bonnet at its hinge
}

std::vector<BodyPiece> MakePieces(const std::string& name) {
  Bodywork work(0);
  Build(work, name);
  std::vector<BodyPiece> pieces;
  using enum BodyPart;
  for (BodyPart part : {Shell, Glass, FrontBumper, RearBumper, Bonnet}) {
    Mesh mesh = work.Cut([&](BodyPart other) { return other == part; });
    // Not every vehicle has all these parts.
    if (mesh.indices.empty()) continue;
    const Vec3 pivot = PivotOf(part, mesh.GetBounds());
    for (Vertex& vertex : mesh.vertices) vertex.position -= pivot;
    // Copied before the cutting, so that the far detail keeps the coarse triangles. Bumpers stay
    // coarse in both.
    const Mesh whole = mesh;
    if (part != FrontBumper && part != RearBumper) Subdivider{mesh};
    // No simpler body from afar: there, too, one sees that the bonnet is gone.
    const Model::Detail near =
        part == Glass ? Model::Detail{{}, kGlassReach} : Model::Detail{mesh, kDentReach};
    // The near detail has its own copy of the mesh by now, so it can be moved away. Glass has an
    // empty near detail, but its piece still carries the mesh.
    pieces.push_back({part, pivot, std::move(mesh), Model::Make({near, {whole, kPieceReach}})});
  }
  return pieces;
}

VehicleFittings MakeFittings() {
  Bodywork work(0);
  engine::MeshBuilder& b = work.b;
  // Hands over what was built since the last call, so the shapes of one fitting must all stand
  // before its take.
  auto take = [&](float reach = kFittingReach) { return Model::Make({{b.Take(), reach}}); };
  auto lens = [&](LampSpot::Kind kind) {
    work.Lens(kind);
    // The piece needs the mesh as well as the model, so it is read before take empties the
    // builder.
    BodyPiece piece{.part = BodyPart::Glass, .mesh = b.Get()};
    piece.model = take();
    return piece;
  };
  VehicleFittings all{lens(LampSpot::Kind::Head), lens(LampSpot::Kind::Tail), lens(LampSpot::Kind::Reverse)};
  // Holds until the function returns: everything below is built upright along y and comes out
  // along z.
  auto alongZ = b.At({}, Quat::FromEuler(90, 0, 0));

  b.Paint(0x2E3442);
  b.Turned({{0.16f, -0.015f}, {0.18f, 0}, {0.16f, 0.015f}, {0.145f, 0}, {0.16f, -0.015f}}, 14, true);
  b.Paint(0xD8D5D2);
  b.Box({}, {0.3f, 0.02f, 0.05f}, 0);
  b.Box({0, 0, 0.08f}, {0.05f, 0.02f, 0.15f}, 0);
  all.steeringWheel = take(15);

  b.Paint(0x8A93A3, engine::Surface::Metal);
  b.Rod({}, {0, 1, 0}, 0.03f, 0.03f, 5);
  all.arm = take();

  b.Paint(0xFFC531);
  std::vector<Vec3> coil;
  // Six turns in 36 steps, 60 degrees each. Like the arm, the spring is 1 m long and starts at the
  // origin, so its length can be set by scaling.
  for (float t = 0; t <= 1; t += 1 / 36.0f) coil.push_back(Quat::Yaw(t * 6 * 360) * Vec3(0.06f, t, 0));
  b.Tube(coil, {0.018f}, 4);
  all.spring = take();

  b.Paint(0x39435A);
  b.Turned({{0, -0.14f}, {0.26f, -0.14f}, {0.36f, 0.02f}, {0.34f, 0.08f}}, 12);
  b.Paint(0x42D9E8, engine::Surface::Lamp, 3);
  b.Turned({{0.34f, 0.08f}, {0.28f, 0.14f}, {0, 0.14f}}, 12);
  all.hoverPad = take(120);
  return all;
}

}  // namespace

// Kept by name, so shapes that share a name share their pieces. The store is never deleted, so no
// destructor runs at exit.
const std::vector<BodyPiece>& PiecesOf(const VehicleShape& shape) {
  static auto& known = *new engine::MadeOnce<std::vector<BodyPiece>>;
  return known.Get(shape.name, [&] { return MakePieces(shape.name); });
}

const BodyPiece* VehicleFittings::LensOf(LampSpot::Kind kind) const {
  using enum LampSpot::Kind;
  // Null for any other kind of lamp, which callers have to expect.
  return kind == Head ? &headLens : kind == Tail ? &tailLens : kind == Reverse ? &reverseLens : nullptr;
}

const VehicleFittings& Fittings() {
  // Made at the first call, not at program start, and never deleted.
  static const VehicleFittings& fittings = *new VehicleFittings(MakeFittings());
  return fittings;
}

}  // namespace vehicles
