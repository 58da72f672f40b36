#include "engine/audio/audio.h"

namespace engine {
struct Audio::Inside {};
Audio::Audio(const EngineOptions&) {}
Audio::~Audio() = default;
void Audio::Update() {}
}  // namespace engine
