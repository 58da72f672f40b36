// The sky, its clouds and the sea.

#include "engine/render/shaders/shaders.h"

namespace engine::shaders {

const char* const kSkyVertex = R"(
out vec2 At;
void main() {
  At = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
  gl_Position = vec4(At, 1.0, 1.0);
}
)";

const char* const kSkyFragment = R"(
in vec2 At;
out vec4 result;
void main() {
  vec4 far = skyMatrix * vec4(At, 1.0, 1.0);
  vec3 d = normalize(far.xyz / far.w);
  vec3 c = SkyColor(d);
  float g = dot(d, disc.xyz);
  c += sunColor.rgb * smoothstep(disc.w, disc.w + 0.00015, g) * look.w;
#ifdef STARS
  if (ambient.w > 0.0) {
    vec2 s = vec2(atan(d.x, d.z) * 60.0, d.y * 75.0), i = floor(s);
    float r = Hash(i);
    vec2 f = fract(s) - 0.5 - (vec2(Hash(i + 3.0), Hash(i + 7.0)) - 0.5) * 0.6;
    float shape = length(f * vec2(max(0.3, sqrt(1.0 - d.y * d.y)), 1.0));
    c += vec3(0.8, 0.88, 1.0) * step(0.93, r) * smoothstep(0.06 + 0.1 * fract(r * 31.0), 0.02, shape) *
         smoothstep(0.05, 0.3, d.y) * fract(r * 77.0) * 0.9 * ambient.w;
  }
#endif
  result = vec4(Tone(UnderWater(c, 200.0)) + (Hash(gl_FragCoord.xy) - 0.5) / 255.0, 1.0);
}
)";

const char* const kCloudVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 5) in vec4 row0;
layout(location = 6) in vec4 row1;
layout(location = 7) in vec4 row2;
out vec3 Place;
out vec3 Normal;
void main() {
  vec4 p = vec4(position, 1.0);
  Place = vec3(dot(row0, p), dot(row1, p), dot(row2, p));  // from the eye: nobody ever reaches a cloud
  Normal = vec3(dot(row0.xyz, normal.xyz), dot(row1.xyz, normal.xyz), dot(row2.xyz, normal.xyz));
  gl_Position = viewProjection * vec4(Place + eye.xyz, 1.0);
  gl_Position.z = gl_Position.w * (length(Place) / 2250.0 - 1.0);  // within the depths kept for clouds
}
)";

const char* const kCloudFragment = R"(
in vec3 Place;
in vec3 Normal;
out vec4 result;
void main() {
  vec3 n = normalize(Normal);
  float k = dot(n, sun.xyz) * 0.5 + 0.5, b = n.y * 0.5 + 0.5, distance = length(Place);
  vec3 c = mix(mix(ambient.rgb, horizon.rgb, 0.38) * 1.08, horizon.rgb * 0.45 + sunColor.rgb * 0.85,
               smoothstep(0.2, 0.75, k * 0.55 + b * 0.5));
  c = mix(c, vec3(dot(c, vec3(0.3, 0.5, 0.2))), 0.3 * (1.0 - sunColor.w));
  c = mix(c, HazeColor(Place), 0.10 + 0.25 * smoothstep(900.0, 2600.0, distance));
  result = vec4(Tone(UnderWater(c, 200.0)), 1.0);
}
)";

const char* const kSeaVertex = R"(
layout(location = 0) in vec2 position;
uniform vec2 height;  // of the sea; the grid's size
out vec3 World;
void main() {
  World = vec3(position.x * height.y + eye.x, height.x, position.y * height.y + eye.z);
  gl_Position = viewProjection * vec4(World, 1.0);
}
)";

const char* const kSeaMaskVertex = R"(
uniform vec3 corners[16];
void main() { gl_Position = viewProjection * vec4(corners[gl_VertexID], 1.0); }
)";

const char* const kSeaFragment = R"(
in vec3 World;
out vec4 result;
uniform highp sampler2D coastMap;  // metres to the coast, below 0 on land
uniform vec4 coastArea;            // corner, 1 / size
void main() {
  float time = eye.w;
  vec3 toEye = eye.xyz - World;
  float distance = length(toEye);
  toEye /= distance;
  vec2 at = (World.xz - coastArea.xy) * coastArea.zw;
  float coast = texture(coastMap, clamp(at, 0.0, 1.0)).r;
  float far = smoothstep(40.0, 600.0, distance);
  float wave = Noise(World.xz * vec2(0.3, 0.11) + time * 0.3) + 0.5 * Noise(World.xz * vec2(0.7, 0.31) - time * 0.4);
  float ripple = Noise(World.xz * vec2(0.5, 0.2) + 9.0 + time * 0.2) - 0.5;
  vec3 n = normalize(vec3(ripple * 0.16 * (1.0 - far), 1.0, (wave - 0.75) * 0.16 * (1.0 - far)));
  if (toEye.y < 0.0) n = -n;

  vec3 deep = mix(vec3(0.078, 0.546, 0.571), vec3(0.0095, 0.158, 0.350), smoothstep(2.0, 60.0, coast + wave * 9.0));
  vec3 r = reflect(-toEye, n);
  r.y = abs(r.y) + 0.02;
  r = normalize(r);
  float edge = 1.0 - max(dot(toEye, n), 0.0), edge2 = edge * edge;
  vec3 light = ambient.rgb * 1.1 + sunColor.rgb * max(sun.y, 0.15) * 0.85;
  vec3 k = mix(deep * light, SkyColor(r), 0.04 + 0.72 * edge2 * edge2);
  float glitter = pow(max(dot(r, disc.xyz), 0.0), 90.0);
  // Sparks, not sheets: seen from a boat they are small.
  float spark = mix(Noise(World.xz * vec2(9.0, 3.5) + time * 2.0), Noise(World.xz * vec2(2.2, 0.5) + time),
                    smoothstep(8.0, 40.0, distance));
  k += sunColor.rgb * smoothstep(0.25, 0.6, glitter) * 0.75 * step(0.62, spark);

  // Foam: the line on the beach, and two waves on their way to it.
  float s = coast + Noise(World.xz * 0.13) * 3.6 + sin(time * 0.7) * 0.6;
  float foam = smoothstep(1.3, 0.4, abs(s - 3.0)) + 0.75 * smoothstep(0.55, 0.1, abs(s - 7.4 + Noise(World.xz * 0.4) * 1.2)) +
               0.45 * smoothstep(0.4, 0.1, abs(s - 12.0 + Noise(World.xz * 0.3 + 4.0) * 2.0));
  foam = max(foam, smoothstep(3.0, 2.0, s));
  k = mix(k, vec3(0.9, 0.97, 0.96) * light, clamp(foam, 0.0, 1.0) * 0.85 * (1.0 - smoothstep(300.0, 900.0, distance)));

#ifdef STREAKS
  vec2 flatR = normalize(r.xz);
  for (int i = 0; i < STREAKS; i++) {
    vec3 l = streakPlace[i].xyz - World;
    float away = length(l.xz);
    vec2 flatL = l.xz / away;
    float x = (flatR.x * flatL.y - flatR.y * flatL.x) * away / (streakPlace[i].w * 1.6);
    float y = (l.y / away - r.y / length(r.xz)) * away / (l.y + 6.0);
    k += streakColor[i].rgb * exp(-x * x * 1.6 - y * y * 5.0) * step(0.0, dot(flatR, flatL)) * 0.5 * sunColor.w;
  }
#endif
  k = mix(k, HazeColor(-toEye), 1.0 - exp(-max(distance - 120.0, 0.0) / 1100.0));
  result = vec4(Tone(UnderWater(k, distance)), 1.0);
}
)";

}  // namespace engine::shaders
