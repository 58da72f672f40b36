/*
 * Makes the SceneData asset known to the engine; its code stands in the header.
 */
#include "game/core/loading/scene_data.h"

ENGINE_ASSET(core::SceneData);
