// How a path becomes a route: sharp corners are cut by quadratic curves, and cubic spans join what lies between.

#include "game/vehicles/physics/traffic/traffic_route.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

namespace vehicles {

using engine::Vec3;

namespace {

constexpr size_t kMostPoints = 4096;
constexpr float kSamePoint = 0.05f;  // m
// Degrees of a corner.
constexpr float kStraight = 1, kAlwaysCut = 45, kSharp = 70, kUndrivable = 135;
// Two curves on one leg take at most 90% of it, so they never overlap.
constexpr float kLegShare = 0.45f;  // of a leg may go to the curve at each of its ends

struct Derivatives {
  Vec3 first, second;
  // Signed bend seen from above: heading along z and bending towards x is positive. A slope near
  // zero has no heading, so it counts as straight.
  float Curvature() const {
    float square = first.Flat().SqrLength();
    return square > 0.0001f ? (first.z * second.x - second.z * first.x) / (square * std::sqrt(square)) : 0;
  }
};

// From `start` to `start + span`; the control points count from `start` too.
struct Cubic {
  Vec3 start, c1, c2, span;

  Vec3 At(float t) const {
    float w = 1 - t;
    return start + c1 * (3 * w * w * t) + c2 * (3 * w * t * t) + span * (t * t * t);
  }
  Derivatives Slopes(float t) const {
    float w = 1 - t;
    return {(c1 * (w * w) + (c2 - c1) * (2 * t * w) + (span - c2) * (t * t)) * 3,
            ((c2 - c1 * 2) * w + (span - c2 * 2 + c1) * t) * 6};
  }
  // The way along the control points is never shorter than the curve, so a step count taken from
  // it errs towards too many.
  float HullLength() const { return c1.Length() + (c2 - c1).Length() + (span - c2).Length(); }
  // Pulls both control points towards their own ends. The headings at the ends stay, and the
  // deviation from the chord shrinks by the same share.
  Cubic Flattened(float share) const { return {start, c1 * share, span + (c2 - span) * share, span}; }
};

struct Quadratic {
  Vec3 a, b, c;

  Vec3 At(float t) const {
    float w = 1 - t;
    return a + (b - a) * (2 * t * w) + (c - a) * (t * t);
  }
  Derivatives Slopes(float t) const {
    return {((b - a) * (1 - t) + (c - b) * t) * 2, ((a - b) + (c - b)) * 2};
  }
  float HullLength() const { return (b - a).Length() + (c - b).Length(); }
};

// How far a cubic lies beside its chord, when its control points lie `start` and `end` beside it.
float SpanDeviation(float start, float end, float t) {
  // A root outside the span lands on an end, where the deviation is 0.
  t = engine::Clamp01(t);
  return std::fabs(3 * t * (1 - t) * ((1 - t) * start + t * end));
}

float MaximumSpanDeviation(float start, float end) {
  // The deviation peaks where its derivative, in proportion to a * t * t + b * t + start, is zero.
  // With both control points 1 m beside the chord, a is 0 and b is -2, so t is 0.5 and the
  // deviation 0.75 m.
  float a = 3 * (start - end), b = 2 * (end - 2 * start);
  if (std::fabs(a) < 0.0001f) return std::fabs(b) < 0.0001f ? 0 : SpanDeviation(start, end, -start / b);
  float discriminant = b * b - 4 * a * start;
  if (discriminant < 0) return 0;
  float root = std::sqrt(discriminant);
  return std::max(SpanDeviation(start, end, (-b + root) / (2 * a)),
                  SpanDeviation(start, end, (-b - root) / (2 * a)));
}

// An uncut corner has both `entry` and `exit` at its point, and the spans on either side share
// `tangent`.
struct Corner {
  Vec3 entry, exit, tangent;
  bool IsCut() const { return (exit - entry).SqrLength() > 0.0001f; }
};

}  // namespace

// Fills the route in three steps, each needing the one before: points, then corners, then samples.
// A failure can leave the route half filled, so TryCreate drops it.
class TrafficRoute::Builder {
 public:
  Builder(TrafficRoute& route, const TrafficVehicleSettings& settings, float maximumCurvature)
      : _route(route), _points(route._points), _settings(settings), _maximumCurvature(maximumCurvature) {}

  bool Build(std::span<const Vec3> path) { return KeepPoints(path) && ShapeCorners() && SampleSpans(); }

 private:
  bool KeepPoints(std::span<const Vec3> path) {
    for (Vec3 point : path) {
      if (!point.IsFinite()) return false;
      if (!_points.empty()) {
        Vec3 step = point - _points.back();
        // Measured from the last point kept. A step of 3 cm that also climbs 1 m fails the path;
        // one of 3 cm on the level is skipped.
        bool stacked = step.Flat().Length() < kSamePoint && std::fabs(step.y) > kSamePoint;
        if (stacked) return false;
        if (step.Length() <= kSamePoint) continue;
      }
      _points.push_back(point);
    }
    // A loop may repeat its first point at the end; the closing span is made anyway.
    if (_route._looped && Vec3::Distance(_points.front(), _points.back()) < kSamePoint) _points.pop_back();
    return _points.size() >= (_route._looped ? 3u : 2u);
  }

  bool ShapeCorners() {
    const size_t n = _points.size();
    for (size_t i = 0; i < n; ++i) {
      Vec3 point = _points[i], in = point - _points[(i + n - 1) % n], out = _points[(i + 1) % n] - point;
      Corner& corner = _corners.emplace_back(Corner{point, point, {}});
      if (!_route._looped && (i == 0 || i == n - 1)) {
        corner.tangent = (i == 0 ? out : in).Normalized();
        continue;
      }
      // The shorter leg has more say.
      corner.tangent = (in.Normalized() * std::sqrt(out.Length()) + out.Normalized() * std::sqrt(in.Length()))
                           .Normalized();
      float angle = Vec3::Angle(in, out), shorterLeg = std::min(in.Length(), out.Length());
      if (angle > kUndrivable) return false;
      // Corners left uncut are rounded by the spans through their shared tangent: those under 1
      // degree, and those under 45 degrees with a leg shorter than the largest trim.
      if (angle < kStraight || (angle < kAlwaysCut && shorterLeg < _settings.MaximumCornerTrim)) continue;
      float trim = TrimOf(angle, shorterLeg);
      corner.entry = point - in.Normalized() * trim;
      corner.exit = point + out.Normalized() * trim;
    }
    return true;
  }

  // Close to the path, but wide enough to be steered.
  float TrimOf(float angle, float shorterLeg) const {
    // The middle of the curve lies trim * sine / 4 beside the legs, which gives the trim for a
    // deviation: at 90 degrees, 0.5 m allows 2 m.
    float sine = std::max(std::sin(angle * engine::kDegToRad), 0.01f), half = angle * engine::kDegToRad / 2;
    auto keepingWithin = [&](float deviation) {
      return std::min({kLegShare * shorterLeg, _settings.MaximumCornerTrim, 4 * deviation / sine});
    };
    float largest = keepingWithin(_settings.MaximumPathDeviation);
    float preferred = angle < kSharp ? keepingWithin(PreferredDeviation()) : largest;
    // The curve bends most in its middle, by sin(half) / (trim * cos(half) * cos(half)), solved
    // here for the trim with 1% to spare. At 90 degrees and 0.2 per metre that is about 7.1 m.
    // `largest` still wins; PlanSpeeds refuses a bend left too tight.
    float needed = 1.01f * std::sin(half) / (std::cos(half) * std::cos(half) * _maximumCurvature);
    return std::min(largest, std::max(preferred, needed));
  }

  float PreferredDeviation() const {
    return std::min(_settings.MaximumPathDeviation, MaximumPreparedDeviation);
  }

  bool SampleSpans() {
    const size_t n = _points.size();
    std::vector<TrafficRouteSample>& samples = _route._samples;
    _route._pointDistances.assign(n, 0);
    for (size_t span = 1; span < (_route._looped ? n + 1 : n); ++span) {
      size_t index = span % n;
      const Corner &from = _corners[span - 1], &to = _corners[index];
      Vec3 along = (_points[index] - _points[span - 1]).Normalized();
      // A cut corner's curve starts and ends along the legs, so the span must meet it along the
      // leg to keep the heading unbroken.
      if (!AddSpan(Interpolate(from.exit, to.entry, from.IsCut() ? along : from.tangent,
                               to.IsCut() ? along : to.tangent))) {
        return false;
      }
      float cornerBegins = samples.back().Distance;
      if (to.IsCut() && !AddSpan(Quadratic{to.entry, _points[index], to.exit})) return false;
      // A cut corner is passed in the middle of its curve; without a cut both distances are the
      // same.
      _route._pointDistances[index] = (cornerBegins + samples.back().Distance) / 2;
    }
    return samples.size() >= 2 && samples.back().Distance >= 0.1f;
  }

  // The cubic with these ends and headings, flattened where it would bulge too far.
  Cubic Interpolate(Vec3 from, Vec3 to, Vec3 startDirection, Vec3 endDirection) const {
    Vec3 span = to - from, chord = span.Flat().Normalized();
    float third = span.Length() / 3;
    Cubic full{from, startDirection * third, span - endDirection * third, span};
    auto beside = [&](Vec3 control) { return chord.z * control.x - chord.x * control.z; };
    float deviation = MaximumSpanDeviation(beside(full.c1), beside(full.c2));
    float limit = 0.99f * PreferredDeviation();
    if (deviation <= limit) return full;
    // The deviation shrinks with the share: 1 m against a limit of 0.495 m keeps a share of 0.495.
    // Shorter control arms can bend more tightly at the ends, so the curvature is checked, and the
    // wider limit is the fallback.
    Cubic tight = full.Flattened(limit / deviation);
    if (FitsCurvature(tight)) return tight;
    return full.Flattened(std::min(0.99f * _settings.MaximumPathDeviation / deviation, 1.0f));
  }

  // More than a route may hold comes out as just that.
  int StepsFor(float length) const {
    float steps = std::ceil(length / _settings.PathSampleDistance);
    // Capped before the conversion, as a huge float does not fit an int.
    return steps >= 1 ? int(std::min(steps, float(MaximumSamples + 1))) : 1;
  }

  bool FitsCurvature(const Cubic& curve) const {
    if (_maximumCurvature == kUnlimited) return true;
    int steps = StepsFor(curve.HullLength());
    if (steps > MaximumSamples) return false;
    for (int i = 0; i <= steps; ++i) {
      if (std::fabs(curve.Slopes(float(i) / float(steps)).Curvature()) > _maximumCurvature) return false;
    }
    return true;
  }

  template <class Curve>
  bool AddSpan(const Curve& curve) {
    std::vector<TrafficRouteSample>& samples = _route._samples;
    int steps = StepsFor(curve.HullLength());
    if (steps + int(samples.size()) + 1 > MaximumSamples) return false;
    for (int i = 0; i <= steps; ++i) {
      float t = float(i) / float(steps);
      Derivatives slopes = curve.Slopes(t);
      TrafficRouteSample sample{curve.At(t), slopes.first.Normalized(), 0, slopes.Curvature()};
      if (!samples.empty()) {
        sample.Distance = samples.back().Distance + Vec3::Distance(sample.Position, samples.back().Position);
        // The join is stored once, with the new span's heading and curvature; the distance does
        // not change, as both places coincide.
        if (i == 0) samples.pop_back();  // the span before ended here
      }
      samples.push_back(sample);
    }
    return true;
  }

  TrafficRoute& _route;
  std::vector<Vec3>& _points;
  const TrafficVehicleSettings& _settings;
  const float _maximumCurvature;
  std::vector<Corner> _corners;
};

std::shared_ptr<const TrafficRoute> TrafficRoute::TryCreate(std::span<const Vec3> points, bool looped,
                                                            const TrafficVehicleSettings& settings,
                                                            float maximumCurvature, float wheelbase) {
  // The curvature test is a negation so that NaN is refused too.
  if (points.size() < 2 || points.size() > kMostPoints || !settings.IsValid() || !(maximumCurvature > 0) ||
      !std::isfinite(wheelbase) || wheelbase < 0) {
    return nullptr;
  }
  auto route = std::make_shared<TrafficRoute>();
  route->_looped = looped;
  if (!Builder(*route, settings, maximumCurvature).Build(points)) return nullptr;
  // Comes last, since it looks up positions along the finished route.
  if (wheelbase > 0) route->PrepareHeadings(wheelbase);
  return route;
}

}  // namespace vehicles
