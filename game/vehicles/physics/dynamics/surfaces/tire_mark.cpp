/*
 * Draws ribbons behind slipping wheels and throws up dust or sparks. Each update, TireMarkCreate
 * compares the wheel's slip with its threshold, then starts, extends or ends the current ribbon
 * and sets the particle rates from the same excess. A ribbon that ends is handed to a TireMark,
 * which waits and fades it out, while the place where it ended is kept so that the next can join
 * on without a seam.
 */
#include "game/vehicles/physics/dynamics/surfaces/tire_mark.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/render/particles.h"
#include "engine/render/trail.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"

namespace vehicles {

using engine::Node;
using engine::Ribbon;
using engine::TheClock;
using engine::Vec3;

namespace {

// A mark spans half the set length in gaps, and one more edge than gaps: 20 gives 11 edges. The
// least is 3.
size_t MostEdges() { return size_t(std::max(GlobalControl::tireMarkLengthStatic / 2, 2)) + 1; }

// Under the wheel as it is drawn, which may be between two steps.
Ribbon::Edge EdgeUnder(const Wheel& wheel) {
  const WheelContact& contact = wheel.ContactPoint;
  Vec3 hub = wheel.Rim->Position(), normal = contact.normal;
  // The hub as drawn is dropped along the normal onto the plane of the contact, then lifted a
  // little off the ground.
  Vec3 middle =
      hub - Vec3::Project(hub - contact.point, normal) + normal * GlobalControl::tireMarkHeightStatic;
  // Across the way that it slides: a tyre that goes sideways would otherwise draw a hair.
  Vec3 sliding = wheel.GetNode().Rotation() * contact.relativeVelocity;
  // Below 0.5 m/s, whose square is 0.25, the sliding gives no steady direction, so the node's own
  // axis is used.
  Vec3 along = sliding.SqrLength() > 0.25f ? sliding : wheel.GetNode().Right();
  Vec3 side = Vec3::Cross(along, normal).Normalized() * (wheel.popped ? wheel.rimWidth : wheel.tireWidth);
  // Transparent at first; StartMark leaves it so, and ExtendMark sets the strength.
  return {middle + side, middle - side, engine::Color(1, 1, 1, 0)};
}

// Play and StopEmitting are called on a change alone, so a system that already runs is not started
// again each frame.
void SetRate(engine::ParticleSystem* particles, float rate) {
  if (!particles) return;
  particles->settings.rate = rate;
  if (rate > 0 && !particles->IsEmitting()) particles->Play();
  if (rate == 0 && particles->IsEmitting()) particles->StopEmitting();
}

}  // namespace

void TireMark::OnUpdate() {
  float seconds = TheClock().DeltaTime();
  if (fadeTime > 0) fadeTime = std::max(fadeTime - seconds, 0.0f);
  // A negative time is never counted down and never becomes 0, so such a mark stays.
  if (fadeTime != 0) return;
  engine::Color& tint = GetNode().Require<Ribbon>().tint;
  float left = std::max(alpha - seconds, 0.0f);
  // Scaling by the ratio keeps the tint's own opacity as the starting point: when alpha goes from
  // 1 to 0.98, a tint of 0.5 goes to 0.49.
  tint.a *= left / alpha;
  alpha = left;
  if (alpha == 0) GetNode().Destroy();
}

void TireMarkCreate::OnCreated() {
  _wheel = &GetNode().Require<Wheel>();
  // The rates have to be read before SetRate first overwrites them. Particles that are assigned
  // later would keep a full rate of 0 and stay off.
  if (debrisParticles) _debrisRate = debrisParticles->settings.rate;
  if (sparks) _sparksRate = sparks->settings.rate;
}

void TireMarkCreate::OnDisabled() {
  EndMark();
  // Cleared after EndMark, which may have just set it; otherwise the next mark would stretch from
  // here to wherever the wheel is then.
  _continueMark = false;
  SetRate(debrisParticles, 0);
  SetRate(sparks, 0);
}

float TireMarkCreate::ScrapeOf(const Wheel& wheel, float slipThreshold) {
  const GroundSurface* surface = GroundSurfaceMaster::Find(wheel.ContactPoint.surfaceType);
  if (!wheel.Grounded || !surface || !surface->alwaysScrape) return 0;
  // The threshold is included so that it cancels out again in the excess: 300 rpm leaves 0.3, 500
  // rpm and more leave 0.5, and a wheel at rest leaves nothing.
  return slipThreshold + std::min(std::fabs(wheel.RawRpm * 0.001f), 0.5f);
}

void TireMarkCreate::OnUpdate() {
  const Wheel& wheel = *_wheel;
  float alwaysScrape = ScrapeOf(wheel, slipThreshold);
  float excess = F::MaxAbsAbc(wheel.SidewaysSlip, wheel.ForwardSlip, alwaysScrape) - slipThreshold;
  bool touches = wheel.Grounded && wheel.Connected && wheel.ContactPoint.col;
  // A wheel that stands in sand digs no new marks.
  if (touches && excess > 0.001f) {
    // A mark has one tint, so a new surface or a burst tyre needs a new one. EndMark lets it join
    // on where this one stops.
    if (_curSurface != wheel.ContactPoint.surfaceType || _popped != wheel.popped) EndMark();
    if (!_curMark) StartMark();
    if (_curMark) ExtendMark(engine::Clamp01(excess));
  } else {
    EndMark();
    _continueMark = false;
  }
  Emit(touches ? engine::Clamp01(excess) : 0);
}

void TireMarkCreate::StartMark() {
  _curSurface = _wheel->ContactPoint.surfaceType;
  _popped = _wheel->popped;
  const GroundSurface* surface = GroundSurfaceMaster::Find(_curSurface);
  // _curMark stays null here, which is why the caller tests it again before extending.
  if (!surface) return;
  // On ground that moves, the mark moves with it.
  engine::Collider& ground = *_wheel->ContactPoint.col;
  Node& node = ground.AttachedBody() ? Node::Create("Tire Mark", &ground.GetNode())
                                     : Node::Create("Tire Mark", GetNode().GetScene());
  Ribbon& mark = node.AddComponent<Ribbon>();
  mark.local = true;
  mark.tint = _popped ? surface->rimMark : surface->tireMark;
  Ribbon::Edge first = EdgeUnder(*_wheel);
  // The previous end is held in world space, because the new ribbon may hang on another node; only
  // then is it made local.
  if (_continueMark) first.left = _leftPointPrev, first.right = _rightPointPrev;
  first.left = node.ToLocal(first.left), first.right = node.ToLocal(first.right);
  mark.edges.reserve(MostEdges());
  // Two equal edges: the first stays put and the second follows the wheel.
  mark.edges.assign(2, first);
  _curMark = &mark;
  _gapDelay = GlobalControl::tireMarkGapStatic;
}

// The last edge goes along with the wheel, and is left lying when its time has come.
void TireMarkCreate::ExtendMark(float strength) {
  Ribbon& mark = *_curMark;
  Ribbon::Edge edge = EdgeUnder(*_wheel);
  edge.left = mark.GetNode().ToLocal(edge.left), edge.right = mark.GetNode().ToLocal(edge.right);
  // Until the gap is over the moving edge borrows the strength of the one before it, so it does
  // not flicker with a new random value each frame.
  edge.color.a = mark.edges[mark.edges.size() - 2].color.a;
  _gapDelay -= TheClock().DeltaTime();
  if (_gapDelay <= 0) edge.color.a = engine::TheRandom().Range(0.9f * strength, strength);
  mark.edges.back() = edge;
  // A continued mark starts at full strength instead of fading in, which would show as a break.
  if (_continueMark && mark.edges.size() == 2) mark.edges[0].color.a = mark.edges[1].color.a = strength;
  if (_gapDelay > 0) return;
  _gapDelay = GlobalControl::tireMarkGapStatic;
  // The copy becomes the new moving edge, and the one before it now lies still.
  if (mark.edges.size() < MostEdges()) return mark.edges.push_back(edge);
  EndMark();
}

void TireMarkCreate::EndMark() {
  // Without a current mark this returns early and leaves _continueMark as it was, so ending twice
  // does no harm.
  Ribbon* mark = std::exchange(_curMark, nullptr).Get();
  if (!mark) return;
  Ribbon::Edge& last = mark->edges.back();
  _leftPointPrev = mark->GetNode().ToWorld(last.left);
  _rightPointPrev = mark->GetNode().ToWorld(last.right);
  _continueMark = _wheel->Grounded;
  if (mark->edges.size() < MostEdges()) last.color.a = 0;  // a full one goes on in the next
  mark->GetNode().AddComponent<TireMark>(GlobalControl::tireFadeTimeStatic);
}

void TireMarkCreate::Emit(float strength) {
  const GroundSurface* surface = GroundSurfaceMaster::Find(_wheel->ContactPoint.surfaceType);
  if (!surface) strength = 0;
  // Strength is 0 without a surface, so the test on its left keeps the null pointer from being
  // read.
  bool grinds = strength > 0 && surface->leaveSparks && _wheel->popped;
  if (strength > 0 && debrisParticles) {
    engine::ParticleSettings& dust = debrisParticles->settings;
    dust.color = dust.colorTo = surface->dust;
    dust.endColor = surface->dust.WithAlpha(0);
  }
  // A bare rim that grinds throws sparks in place of dust, never both.
  SetRate(debrisParticles, grinds ? 0 : _debrisRate * strength);
  SetRate(sparks, grinds ? _sparksRate * strength : 0);
}

}  // namespace vehicles
