#include "game/shop/window/interaction_sounds.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"

namespace shop {

static void Sound(const char* clip) {
  engine::TheAudio().Play(engine::TheContent().Find<engine::AudioClip>(clip));
}

void InteractionSounds::PlayPurchaseFeedback() { Sound("interface/buy"); }
void InteractionSounds::PlayDeficitFeedback() { Sound("interface/no_money"); }
void InteractionSounds::PlayConfirmFeedback() { Sound("interface/points_arrive"); }

}  // namespace shop
