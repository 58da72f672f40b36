/*
 * Registers SceneData with the engine as an asset type.
 */
#include "game/core/scene_data.h"

ENGINE_ASSET(core::SceneData);
