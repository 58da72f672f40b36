#include "game/npc/model/loft.h"

namespace npc {

using engine::Vec3;

void Loft(engine::MeshBuilder& b, const std::vector<Ring>& rings, int segments, float corners) {
  auto at = [&](size_t ring, int segment) {
    const Ring& r = rings[ring];
    float angle = 2 * engine::kPi * (float(segment) + 0.5f) / float(segments), c = std::cos(angle),
          s = std::sin(angle);
    float out = std::pow(std::pow(std::fabs(c), corners) + std::pow(std::fabs(s), corners), -1 / corners);
    return Vec3(r.x + c * out * r.rx, r.y, r.z + s * out * r.rz);
  };
  std::vector<uint32_t> last, now;
  for (size_t i = 0; i < rings.size(); ++i) {
    size_t below = i > 0 ? i - 1 : i, above = std::min(i + 1, rings.size() - 1);
    now.clear();
    for (int s = 0; s <= segments; ++s) {
      Vec3 along = at(above, s) - at(below, s), round = at(i, s + 1) - at(i, s - 1);
      Vec3 normal = Vec3::Cross(along, round).Normalized(), middle(rings[i].x, rings[i].y, rings[i].z);
      if (rings[i].rx <= 0 || rings[i].rz <= 0) {
        normal = Vec3(0, i == 0 ? -1.0f : 1.0f, 0);
      } else if (Vec3::Dot(normal, at(i, s) - middle) < 0) {
        normal = -normal;
      }
      b.SetBone(int(at(i, s).z < rings[i].z ? rings[i].back : rings[i].bone));
      now.push_back(b.Point(at(i, s), normal));
    }
    for (size_t s = 0; i > 0 && s < size_t(segments); ++s) b.Quad(last[s], last[s + 1], now[s + 1], now[s]);
    last.swap(now);
  }
}

}  // namespace npc
