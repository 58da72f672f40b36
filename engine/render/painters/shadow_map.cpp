#include "engine/render/painters/shadow_map.h"

#include <algorithm>
#include <cmath>

#include "engine/render/painters/scene_lists.h"
#include "engine/render/painters/world_painter.h"

namespace engine {
namespace {

constexpr float kDepth = 260;  // m towards the sun and away from it; 16 bits tell that to 8 mm
// In a crowded frame, so that the next map gets done while the old one still reaches.
constexpr int kLeastCalls = 2;

Matrix LightMatrix(Vec3 center, Vec3 sun, float reach, int size) {
  Quat rotation = Quat::LookRotation(-sun, std::fabs(sun.y) > 0.99f ? Vec3::Forward() : Vec3::Up());
  Matrix view = Matrix::View(center + sun * kDepth, rotation);
  // Whole texels, so that edges don't crawl when the map moves on.
  float texel = 2 * reach / float(size);
  Vec3 origin = view.Point({});
  view.At(0, 3) -= std::fmod(origin.x, texel);
  view.At(1, 3) -= std::fmod(origin.y, texel);
  return Matrix::Orthographic(reach, reach, 0, 2 * kDepth) * view;
}

// On foot the shadows lie around the eye. Who looks down from the air sees a wider piece of the ground before
// him, and needs less detail.
ShadowMap::Area AreaFor(Vec3 eye, Vec3 forward, float reach) {
  Vec3 nearest = eye;
  float least = 1e9f;
  for (const StaticBatch* batch : TheSceneLists().batches) {
    if (batch->GetBounds().IsEmpty()) continue;
    Vec3 point = batch->GetBounds().ClosestPoint(eye);
    float distance = Vec3::Distance(point, eye);
    if (distance < least) {
      least = distance;
      nearest = point;
    }
  }
  if (least > 400 || least < 8) return {eye, reach};
  float wide = reach * (1 + least / 45);
  Vec3 ahead = forward.Flat().Normalized() * (wide * 0.5f * Clamp01(least / 60));
  return {Vec3(eye.x, nearest.y, eye.z) + ahead, wide};
}

// How deep a shadow can fall there.
float LowestGround(const ShadowMap::Area& area) {
  float lowest = area.center.y - kDepth;
  bool any = false;
  for (const StaticBatch* batch : TheSceneLists().batches) {
    const Bounds& bounds = batch->GetBounds();
    if (bounds.IsEmpty() || Vec3::Distance(bounds.ClosestPoint(area.center), area.center) > 2 * area.reach)
      continue;
    lowest = any ? std::min(lowest, bounds.min.y) : bounds.min.y;
    any = true;
  }
  return lowest;
}

}  // namespace

ShadowMap::~ShadowMap() { Free(); }

void ShadowMap::Free() {
  if (_context == gl::Context()) {
    for (Map* map : {&_still[0], &_still[1], &_all}) {
      glDeleteFramebuffers(1, &map->framebuffer);
      glDeleteTextures(1, &map->texture);
    }
  }
  _size = 0;
}

void ShadowMap::Resize(int size) {
  if (_size == size && _context == gl::Context()) return;
  Free();
  _context = gl::Context();
  _size = size;
  _building = false;
  for (Map* map : {&_still[0], &_still[1], &_all}) {
    *map = {};
    glGenTextures(1, &map->texture);
    glBindTexture(GL_TEXTURE_2D, map->texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, size, size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT,
                 nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glGenFramebuffers(1, &map->framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, map->framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map->texture, 0);
    unsigned none = GL_NONE;
    glDrawBuffers(1, &none);
    glReadBuffer(GL_NONE);
    gl::CheckFramebuffer("shadows");
  }
}

void ShadowMap::Begin(Map& map, const Quality& quality, const Area& area, Vec3 sun, WorldPainter& painter) {
  map.area = area;
  map.sun = sun;
  map.version = TheSceneLists().stillVersion;
  map.light = LightMatrix(area.center, sun, area.reach, _size);
  map.valid = false;
  SceneView::Question question;
  question.worldToClip = map.light;
  question.eye = area.center;
  question.detail = quality.detail;
  question.forShadow = true;
  question.moving = false;
  question.smallest = 2 * area.reach / float(_size);
  _stillView.Collect(question);
  painter.Upload(_stillView, _stillInstances);
  _building = true;
  _next = 0;
  glBindFramebuffer(GL_FRAMEBUFFER, map.framebuffer);
  glViewport(0, 0, _size, _size);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
}

bool ShadowMap::Continue(Map& map, int triangles, int drawCalls, WorldPainter& painter) {
  size_t from = _next;
  while (_next < _stillView.items.size() && triangles > 0 && drawCalls-- > 0) {
    const SceneView::Item& item = _stillView.items[_next++];
    int count = item.level->TriangleCount() * int(item.count);
    triangles -= count;
    _triangles += count;
  }
  glBindFramebuffer(GL_FRAMEBUFFER, map.framebuffer);
  glViewport(0, 0, _size, _size);
  painter.DrawDepth(_stillView, _stillInstances, map.light, from, _next);
  if (_next < _stillView.items.size()) return false;
  _building = false;
  map.valid = true;
  _stillView.Clear();
  return true;
}

void ShadowMap::Update(const Quality& quality, Vec3 eye, Vec3 forward, Vec3 sun, std::vector<Frustum> views,
                       const Skeletons& skeletons, WorldPainter& painter) {
  Resize(quality.shadowSize);
  _triangles = 0;
  _area = AreaFor(eye, forward, quality.shadowReach);
  _sun = sun;
  Map* now = &_still[_now];
  // Far from the old place, or in the first picture, there is nothing to show meanwhile.
  if (!now->valid || Vec3::Distance(now->area.center, _area.center) > 0.6f * now->area.reach) {
    Begin(*now, quality, _area, sun, painter);
    Continue(*now, 1 << 30, 1 << 30, painter);
  }

  SceneView::Question question;
  question.worldToClip = now->light;
  question.eye = eye;
  question.detail = quality.detail;
  question.forShadow = true;
  question.still = false;
  question.smallest = 2 * 2 * now->area.reach / float(_size);  // two texels
  question.skeletons = &skeletons;
  const ShadowFall fall{-now->sun, LowestGround(now->area), 2 * kDepth, std::move(views)};
  question.fall = &fall;
  _movingView.Collect(question);
  _hasMoving = !_movingView.items.empty();
  if (_hasMoving) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, now->framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _all.framebuffer);
    glBlitFramebuffer(0, 0, _size, _size, 0, 0, _size, _size, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, _all.framebuffer);
    glViewport(0, 0, _size, _size);
    painter.Upload(_movingView, _movingInstances);
    painter.DrawDepth(_movingView, _movingInstances, now->light, 0, _movingView.items.size());
    _triangles += _movingView.triangles;
  }
  Matrix half;  // from -1..1 to 0..1
  for (int i = 0; i < 3; ++i) half.At(i, i) = half.At(i, 3) = 0.5f;
  _fromWorld = half * now->light;
}

void ShadowMap::Renew(const Quality& quality, int drawCalls, WorldPainter& painter) {
  const Map& now = _still[_now];
  Map& next = _still[1 - _now];
  const float away = Vec3::Distance(now.area.center, _area.center) / now.area.reach;
  const float wider = _area.reach / std::max(now.area.reach, 1.0f);
  const bool stale = away > 0.12f || wider > 1.3f || wider < 0.75f || Vec3::Dot(now.sun, _sun) < 0.99998f ||
                     now.version != TheSceneLists().stillVersion;
  if (!_building && stale) Begin(next, quality, _area, _sun, painter);
  drawCalls = std::max(drawCalls, kLeastCalls);
  if (_building && Continue(next, quality.shadowTriangles, drawCalls, painter)) _now = 1 - _now;
}

void ShadowMap::Bind() const {
  glBindTexture(GL_TEXTURE_2D, _hasMoving ? _all.texture : _still[_now].texture);
}

}  // namespace engine
