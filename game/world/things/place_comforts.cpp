// What is there only to please: radios, lamps, a bell and the ballot boxes.

#include "engine/anim/tween.h"
#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/render/effects.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_trigger.h"
#include "game/world/interactables/entries/feature_entries.h"
#include "game/world/interactables/entries/simple_entries.h"
#include "game/world/interactables/interactive_playlist.h"
#include "game/world/interactables/scene_events.h"
#include "game/world/models/colors.h"
#include "game/world/things/place_entries.h"

namespace world {
namespace {

using core::WordIDs;
using engine::Node;

void SwitchWith(SwitcherEventInteraction& entry, Node& node) {
  entry.turnOnEvent.Add(&node, [&node] { node.SetActive(true); });
  entry.turnOffEvent.Add(&node, [&node] { node.SetActive(false); });
}

void PlaceRadio(ThingsBuilder& builder, const RadioData& data) {
  constexpr float kReach = 24;  // metres
  Node& radio = builder.Add(data, "Radio");
  Node& music = Node::Create("Music", &radio);
  music.SetLocalPosition({0, 0.9f, 0.2f});
  music.SetActive(false);
  auto& source = music.AddComponent<engine::AudioSource>();
  source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/music");
  source.spatialBlend = 1;
  source.minDistance = 4;
  source.maxDistance = kReach;
  music.AddComponent<InteractivePlaylist>(data.playlist, source);
  music.AddComponent<engine::GlowSprite>(Color::Hex(0x4FE0C0).WithAlpha(0.6f), 0.25f, false).streak = false;

  if (data.hasSwitch) {
    AddMenu(radio, core::MenuType::SimpleInteraction, "radio");
    return SwitchWith(radio.AddComponent<SwitcherEventInteraction>(WordIDs::use_radio, false), music);
  }
  // No tune is made for nobody: it begins within earshot, and is silent again after it has been culled.
  Node& earshot = Node::Create("Earshot", &radio);
  AddTrigger(earshot, {2 * kReach, 2 * kReach});
  earshot.AddComponent<player::PlayerTrigger>().onTriggerEnter.Add(&music,
                                                                   [&music] { music.SetActive(true); });
  radio.AddComponent<EnableEvent>().onEnable.Add(&music, [&music] { music.SetActive(false); });
}

Node& AddShine(Node& lamp, float height, Color color, bool atNightOnly) {
  Node& shine = Node::Create("Shine", &lamp);
  shine.SetLocalPosition(Vec3::Up() * height);
  shine.AddComponent<engine::GlowSprite>(color.WithAlpha(0.7f), 0.9f, atNightOnly);
  Node::Create("Pool", &shine).SetLocalPosition(Vec3::Up() * (0.05f - height));
  shine.Child(0).AddComponent<engine::GroundLight>(color.WithAlpha(0.6f), 7, 7).atNightOnly = atNightOnly;
  return shine;
}

void PlaceLamp(ThingsBuilder& builder, const LampData& data) {
  Node& shine = AddShine(builder.Add(data, "FloorLamp"), 1.6f, Color::Hex(kLampLight), false);
  shine.SetActive(false);
  SwitchWith(PlaceSwitch(builder, {data.name + "_switch", data.switchSpot}, WordIDs::use_light), shine);
}

void PlaceNightLamp(ThingsBuilder& builder, const ThingData& data, size_t number) {
  constexpr uint32_t kColors[] = {0xFF5FA2, 0x42D9E8, 0xFFB347, 0x4FE0C0};
  Color color = Color::Hex(kColors[number % std::size(kColors)]);
  AddShine(builder.Add(data, "Lantern", ThingsBuilder::kNightLamps, {.color = color}), 3.1f, color, true);
}

void PlaceBell(ThingsBuilder& builder, const ThingData& data) {
  Node& frame = builder.Add(data, "BellFrame");
  Node& bell = AddPart(frame, "Bell", {0, 2.1f, 0});
  auto& ring = frame.AddComponent<engine::FeedbackPlayer>("things/bell");
  bell.AddComponent<MouseDownEvent>().OnMouseDownEvent.Add(&bell, [&bell, &ring] {
    ring.PlayFeedbacks();
    auto swing = [&bell](float share) {
      bell.SetLocalRotation(Quat::FromEuler(28 * (1 - share) * std::sin(share * 20), 0, 0));
    };
    engine::TheTweens().StopAll(bell);
    engine::TheTweens().Run(&bell, swing, {.duration = 1.6f, .ease = engine::ease::Linear});
  });
}

void PlaceBallotBox(ThingsBuilder& builder, const BallotBoxData& data) {
  Node& box = builder.Add(data, "BallotBox", ThingsBuilder::kSought);
  AddHint(box, 3.6f);
  AddMenu(box, core::MenuType::SimpleInteraction, data.name);
  box.AddComponent<VoteInteraction>(data.name, data.isZombies);
}

}  // namespace

void PlaceComforts(ThingsBuilder& builder, const CityThings& things) {
  for (const auto& data : things.radios) PlaceRadio(builder, data);
  for (const auto& data : things.lamps) PlaceLamp(builder, data);
  for (size_t i = 0; i < things.nightLamps.size(); ++i) PlaceNightLamp(builder, things.nightLamps[i], i);
  for (const auto& data : things.bells) PlaceBell(builder, data);
  for (const auto& data : things.ballotBoxes) PlaceBallotBox(builder, data);
}

}  // namespace world
