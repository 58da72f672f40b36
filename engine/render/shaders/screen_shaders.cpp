// The interface, and the cameras' picture on its way to the screen.

#include "engine/render/shaders/shaders.h"

namespace engine::shaders {

const char* const kUiVertex = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 box;    // from the middle; half its size
layout(location = 4) in vec4 shape;  // radius, border, softness; 0: plain, 1: wears the picture, 2: in grey
uniform vec2 screen;                 // 2 / its size
out vec2 Uv;
out vec4 Color;
out vec2 Local;
flat out vec2 Half;
flat out vec4 Shape;
void main() {
  Uv = uv;
  Color = color;
  Local = box.xy;
  Half = box.zw;
  Shape = shape;
  gl_Position = vec4(position * screen - 1.0, 0.0, 1.0);
}
)";

const char* const kUiFragment = R"(
in vec2 Uv;
in vec4 Color;
in vec2 Local;
flat in vec2 Half;
flat in vec4 Shape;
out vec4 result;
uniform sampler2D picture;
void main() {
  vec4 worn = texture(picture, Uv);
  worn.rgb = mix(worn.rgb, vec3(dot(worn.rgb, vec3(0.3, 0.59, 0.11))), max(Shape.w - 1.0, 0.0));
  vec4 c = Color * mix(vec4(1.0), worn, min(Shape.w, 1.0));
  if (Half.x > 0.0) {
    vec2 q = abs(Local) - Half + Shape.x;
    float d = length(max(q, 0.0)) + min(max(q.x, q.y), 0.0) - Shape.x;  // below 0 inside
    float blur = max(Shape.z, 1.0);
    float cover = clamp(0.5 - d / blur, 0.0, 1.0);
    if (Shape.y > 0.0) cover *= clamp(0.5 + (d + Shape.y), 0.0, 1.0);
    c.a *= cover;
  }
  result = c;
}
)";

const char* const kScreenVertex = R"(
out vec2 Uv;
void main() {
  Uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
  gl_Position = vec4(Uv * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Smooths edges by blending along them: cheaper than several samples a pixel.
const char* const kScreenFragment = R"(
in vec2 Uv;
out vec4 result;
uniform sampler2D picture;
float Bright(vec3 c) { return dot(c, vec3(0.3, 0.59, 0.11)); }

#if defined(SMOOTH)
void main() {
  vec2 texel = 1.0 / vec2(textureSize(picture, 0));
  vec3 middle = texture(picture, Uv).rgb;
  float nw = Bright(texture(picture, Uv + vec2(-0.5, 0.5) * texel).rgb), ne = Bright(texture(picture, Uv + vec2(0.5, 0.5) * texel).rgb);
  float sw = Bright(texture(picture, Uv + vec2(-0.5, -0.5) * texel).rgb), se = Bright(texture(picture, Uv + vec2(0.5, -0.5) * texel).rgb);
  float m = Bright(middle), low = min(m, min(min(nw, ne), min(sw, se))), high = max(m, max(max(nw, ne), max(sw, se)));
  vec2 along = vec2(sw + se - nw - ne, ne + se - nw - sw);
  along = clamp(along / (min(abs(along.x), abs(along.y)) + max((nw + ne + sw + se) * 0.03, 0.008)), -8.0, 8.0) * texel;
  vec3 near = 0.5 * (texture(picture, Uv - along * 0.167).rgb + texture(picture, Uv + along * 0.167).rgb);
  vec3 far = near * 0.5 + 0.25 * (texture(picture, Uv - along * 0.5).rgb + texture(picture, Uv + along * 0.5).rgb);
  float f = Bright(far);
  vec3 c = f < low || f > high ? near : far;
  result = vec4(high - low < max(0.04, high * 0.1) ? middle : c, 1.0);
}
#elif defined(SMOOTH_STRETCHED)
// Stretching has made each edge a slope, and the neighbouring pixels tell its direction for nothing.
void main() {
  vec3 middle = texture(picture, Uv).rgb;
  vec2 along = vec2(-dFdy(Bright(middle)), dFdx(Bright(middle)));
  along *= 0.9 / (max(abs(along.x), abs(along.y)) + 0.03) / vec2(textureSize(picture, 0));
  result = vec4((middle + texture(picture, Uv - along).rgb + texture(picture, Uv + along).rgb) / 3.0, 1.0);
}
#else
void main() { result = vec4(texture(picture, Uv).rgb, 1.0); }
#endif
)";

}  // namespace engine::shaders
