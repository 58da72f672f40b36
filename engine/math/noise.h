#pragma once

namespace engine {

// Smooth noise from 0 to 1 with hills about one unit apart; always the same at the same place.
float PerlinNoise(float x, float y);

}  // namespace engine
