#pragma once
// The shader programs' texts. Each is compiled in variants by what the quality level leaves out.

#include <string>

namespace engine::shaders {

// Names that the texts ask for with #ifdef, besides the kinds of surface in world_shaders.cpp:
//   SOFT_SHADOWS  nine taps; otherwise four; ONE_TAP: one
//   DETAIL        grain of asphalt, leaves and sand
//   STREAKS       long reflections of lamps on the asphalt
//   BEAM          head lamps on the ground
//   SKINNED       bones move the vertices
extern const char* const kCommon;  // before each of the others

extern const char* const kWorldVertex;
extern const char* const kWorldStart;  // before the next two, which it begins
extern const char* const kWorldFragment;
extern const char* const kMiddleFragment;
extern const char* const kFarFragment;
extern const char* const kShadowVertex;
extern const char* const kEmptyFragment;
extern const char* const kFlatFragment;
extern const char* const kSkyVertex;
extern const char* const kSkyFragment;
extern const char* const kCloudVertex;
extern const char* const kCloudFragment;
extern const char* const kSeaVertex;
extern const char* const kSeaFragment;
extern const char* const kSeaMaskVertex;
extern const char* const kGlowVertex;
extern const char* const kGlowFragment;
extern const char* const kSpriteVertex;
extern const char* const kSpriteFragment;
extern const char* const kShadeVertex;
extern const char* const kShadeFragment;
extern const char* const kUiVertex;
extern const char* const kUiFragment;
extern const char* const kScreenVertex;
extern const char* const kScreenFragment;

}  // namespace engine::shaders
