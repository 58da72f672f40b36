/*
 * Draws the outlines of the colliders near its node, one line per convex piece. Each late update
 * visits the pieces in a cube around the node and fills the renderers in _lines from the front,
 * adding child nodes when they run out and emptying those left over. Disabling destroys these
 * nodes.
 */
#include "engine/physics/collider_view.h"

#include "engine/engine.h"
#include "engine/physics/world.h"
#include "engine/render/effects.h"

namespace engine {
namespace {

constexpr size_t kMost = 2000;  // pieces
constexpr int kRound = 16;      // corners of a circle

// The edges of a piece in one stroke.
std::vector<Vec3> Outline(const Convex& piece) {
  switch (piece.kind) {
    case Convex::Kind::Box: {
      std::vector<Vec3> points;
      // Bits 1, 2 and 4 of a number choose the side along x, y and z. Neighbours in the list
      // differ in one bit, so each stroke is an edge: 15 strokes cover all 12, three of them
      // twice.
      for (int i : {0, 1, 3, 2, 0, 4, 5, 1, 5, 7, 3, 7, 6, 2, 6, 4}) {
        points.push_back(piece.a + piece.axes[0] * (i & 1 ? piece.b.x : -piece.b.x) +
                         piece.axes[1] * (i & 2 ? piece.b.y : -piece.b.y) +
                         piece.axes[2] * (i & 4 ? piece.b.z : -piece.b.z));
      }
      return points;
    }
    case Convex::Kind::Triangle:
      return {piece.a, piece.b, piece.c, piece.a};
    case Convex::Kind::Round: {
      std::vector<Vec3> points;
      // A ball has both ends in one place and so no direction to turn to.
      Quat turn = Quat::FromToRotation(Vec3::Up(), piece.b == piece.a ? Vec3::Up() : piece.b - piece.a);
      for (Vec3 side : {Vec3(1, 0, 0), Vec3(0, 0, 1)}) {  // two outlines that cross at the top
        for (int i = 0; i <= kRound; ++i) {
          float angle = 2 * kPi * float(i) / kRound;
          Vec3 way = Vec3::Up() * std::cos(angle) + side * std::sin(angle);
          // Steps 0 to 4 and 12 to 16 circle around b, 5 to 11 around a; the strokes between them
          // are the straight sides.
          points.push_back((i * 4 <= kRound || i * 4 >= 3 * kRound ? piece.b : piece.a) +
                           turn * way * piece.radius);
        }
      }
      return points;
    }
    case Convex::Kind::Other:
      break;
  }
  Convex box;  // the box around a hull
  box.a = piece.bounds.Center(), box.b = piece.bounds.Extents();
  box.axes[0] = {1, 0, 0}, box.axes[1] = {0, 1, 0}, box.axes[2] = {0, 0, 1};
  return Outline(box);
}

Color ColorOf(const btCollisionObject& object) {
  // Asked first, so a trigger that stands still shows as a trigger.
  if (object.getUserIndex() & kIsTrigger) return Color::Hex(0xFF5AC8);
  if (object.isStaticObject()) return Color::Hex(0x50E070);
  return object.isActive() ? Color::Hex(0xFF9A30) : Color::Hex(0x4AA0FF);
}

}  // namespace

void ColliderView::OnLateUpdate() {
  size_t count = 0;
  Vec3 center = GetNode().Position(), reach(radius, radius, radius);
  ThePhysics().GetWorld().VisitPieces(
      {center - reach, center + reach}, layers, Triggers::Include, [&](const Convex& piece) {
        if (count >= kMost) return;
        if (count == _lines.size()) {
          LineRenderer& added = Node::Create("outline", &GetNode()).AddComponent<LineRenderer>();
          added.width = added.endWidth = 0.03f;
          _lines.push_back(&added);
        }
        // The node may have been destroyed elsewhere; its slot is then used up without a drawing.
        if (LineRenderer* line = _lines[count++].Get()) {
          // Each corner twice: then a line keeps its width around sharp ones.
          line->points.clear();
          for (Vec3 corner : Outline(piece)) line->points.insert(line->points.end(), 2, corner);
          line->color = line->endColor = ColorOf(*piece.object);
        }
      });
  // Otherwise outlines of pieces no longer in reach would stay in the picture.
  for (; count < _lines.size(); ++count) {
    if (LineRenderer* line = _lines[count].Get()) line->points.clear();
  }
}

void ColliderView::OnDisabled() {
  for (Ref<LineRenderer>& line : _lines) {
    if (line) line->GetNode().Destroy();
  }
  _lines.clear();
}

}  // namespace engine
