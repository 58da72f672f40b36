// What is laid over the world: glows, sprites, and shade and light on the ground.

#include "engine/render/shaders/shaders.h"

namespace engine::shaders {

const char* const kGlowVertex = R"(
layout(location = 0) in vec4 place;  // w: radius
layout(location = 1) in vec4 color;  // w: 1 by day too
out vec2 At;
out vec3 Color;
void main() {
  At = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
  vec3 to = place.xyz - eye.xyz;
  float distance = length(to);
  vec3 f = to / distance, r = normalize(cross(f, vec3(0, 1, 0)) + vec3(1e-5, 0, 0)), u = cross(r, f);
  Color = color.rgb * exp(-distance / 900.0) * max(sunColor.w, color.w) * (1.0 - look.z);
  gl_Position = viewProjection * vec4(place.xyz - f * min(0.35, distance * 0.5) + (r * At.x + u * At.y) * place.w, 1.0);
}
)";

const char* const kGlowFragment = R"(
in vec2 At;
in vec3 Color;
out vec4 result;
void main() {
  float r = max(1.0 - length(At), 0.0), r2 = r * r;
  result = vec4(Color * (r2 * 0.55 + r2 * r2 * r2 * 0.5), 1.0);
}
)";

// Lines, billboards and particles: corners worked out beforehand.
const char* const kSpriteVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 kind;  // 0 plain, 1 soft, 2 solid ball; lit; adds its light; wears the picture
out vec3 World;
out vec2 Uv;
out vec4 Color;
flat out vec4 Kind;
void main() {
  World = position;
  Uv = uv;
  Color = color;
  Kind = kind;
  gl_Position = viewProjection * vec4(position, 1.0);
}
)";

const char* const kSpriteFragment = R"(
in vec3 World;
in vec2 Uv;
in vec4 Color;
flat in vec4 Kind;
out vec4 result;
uniform sampler2D picture;
void main() {
  vec4 c = Color * mix(vec4(1.0), texture(picture, Uv), Kind.w);
  vec2 at = Uv * 2.0 - 1.0;
  float r = length(at);
  vec3 light = vec3(1.0);
  if (Kind.x > 3.5) {
    c.a *= smoothstep(1.0, 0.96, r) * smoothstep(0.72, 0.92, r);
  } else if (Kind.x > 2.5) {
    float fromTip = abs(fract(atan(at.x, at.y + 1e-6) / 1.2566371 + 0.5) - 0.5) * 1.2566371;
    c.a *= smoothstep(0.0, 0.06, 1.0 - r * (cos(fromTip) + 2.1 * sin(fromTip)));
  } else if (Kind.x > 1.5) {
    c.a *= smoothstep(1.0, 0.92, r);
    light = vec3(0.75 + 0.35 * clamp(at.y, -1.0, 1.0));
  } else if (Kind.x > 0.5) {
    c.a *= smoothstep(1.0, 0.0, r);
  }
  // Stars, rings and balls that fly into the eye would hide everything.
  if (Kind.x > 1.5) c.a *= smoothstep(0.3, 0.6, length(World - eye.xyz));
  if (Kind.y > 0.5) {
    vec3 k = c.rgb * c.rgb * light * (ambient.rgb + sunColor.rgb * 0.7 + vec3(0.25, 0.18, 0.1) * sunColor.w);
    c.rgb = Tone(Haze(k, normalize(World - eye.xyz), length(World - eye.xyz)));
  }
  result = vec4(c.rgb * c.a, Kind.z > 0.5 ? 0.0 : c.a);
}
)";

// Soft shade at the feet of people and under cars, and light that moves over the ground.
const char* const kShadeVertex = R"(
layout(location = 0) in vec4 place;  // w: radius along x
layout(location = 1) in vec4 shape;  // direction of z, radius along it, 1 for a beam
layout(location = 2) in vec4 color;  // w: how far it rises for each metre along z
out vec2 At;
flat out vec4 Look;
void main() {
  At = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
  vec2 p = vec2(shape.y, -shape.x) * At.x * place.w + shape.xy * At.y * shape.z;
  Look = vec4(color.rgb, shape.w);
  gl_Position = viewProjection * vec4(place.xyz + vec3(p.x, At.y * shape.z * color.w, p.y), 1.0);
}
)";

const char* const kShadeFragment = R"(
in vec2 At;
flat in vec4 Look;
out vec4 result;
void main() {
  float pool = smoothstep(0.0, 0.75, 1.0 - length(At));
  // Two cones side by side, which open from their lamps and fade with the way.
  float t = At.y * 0.5 + 0.5, wide = 0.1 + 0.6 * t, aside = (abs(At.x) - 0.12 - 0.18 * t) / wide;
  float cone = max(1.0 - aside * aside, 0.0), beam = cone * cone * min(t * 7.0, 1.0) * (1.0 - t) * (1.0 - t);
  result = vec4(Look.rgb * (Look.w > 0.5 ? beam : pool), 1.0);
}
)";

}  // namespace engine::shaders
