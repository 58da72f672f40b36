/*
 * Plays a half-second beep and other sounds through the engine and checks both the bookkeeping and
 * the samples. The first tests run without a device and look at clocks, counts and volumes; the
 * middle ones record to a file and read it back, where starting a second recording closes the
 * first so that it can be read. The last two call MakeSound directly and measure the waves, among
 * them those of the clips in the game's content.
 */
#include "engine/audio/audio.h"

#include <gtest/gtest.h>

#include "engine/audio/synth.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

// The engine is declared before the node, so it is there when the node is created and goes after
// the other members. The clip is a member too, since the source holds a bare pointer to it.
class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    Archive::Read(Json::Parse(R"({ "length": 0.5, "layers": [ { "pitch": 440 } ] })"), _beep);
    _source.clip = &_beep;
  }
  test::TestEngine _engine;
  AudioClip _beep;
  Node& _node = Node::Create("Radio");
  AudioSource& _source = _node.AddComponent<AudioSource>();
};

TEST_F(AudioTest, WithoutADeviceAClipStillPlaysForItsLength) {
  MixerGroup world;
  _source.group = &world;
  EXPECT_TRUE(TheAudio().IsSilent());
  _source.Play();
  _engine.Seconds(0.4);
  EXPECT_TRUE(_source.IsPlaying());
  EXPECT_NEAR(_source.Time(), 0.4f, 0.01f);
  _source.PlayOneShot(&_beep);  // over the first
  EXPECT_EQ(TheAudio().PlayingCount(), 2);
  // The first beep would now be at 0.6 of its 0.5 seconds and is gone; the one-shot stands at 0.2.
  _engine.Seconds(0.2);
  EXPECT_EQ(TheAudio().PlayingCount(), 1);
  // Held at 0.2 for two seconds, the one-shot has 0.3 left afterwards, so the half second further
  // down is enough to end it.
  TheAudio().SetPitch(world, 0);
  _engine.Seconds(2);
  EXPECT_TRUE(_source.IsPlaying());
  TheAudio().SetPitch(world, 1);
  _engine.Seconds(0.5);
  EXPECT_FALSE(_source.IsPlaying());
}

TEST_F(AudioTest, LoopsEndWithTheirNode) {
  _source.loop = true;
  _source.Play();
  _engine.Seconds(5);
  EXPECT_TRUE(_source.IsPlaying());
  _node.SetActive(false);
  // No frame has to pass: disabling the source takes its voices out of the list on the spot.
  EXPECT_EQ(TheAudio().PlayingCount(), 0);
  _node.SetActive(true);
  _source.Play();
  _node.Destroy();
  _engine.Frames(2);
  EXPECT_EQ(TheAudio().PlayingCount(), 0);
}

TEST_F(AudioTest, GroupsFadeInTheirTime) {
  MixerGroup music;
  TheAudio().Fade(music, 0.2f, 2);
  _engine.Seconds(1);
  // From 1 to 0.2 in 2 seconds is 0.4 a second, so 0.6 is left after one. The next fade sets out
  // from there and has to land on 1 exactly.
  EXPECT_NEAR(TheAudio().Volume(music), 0.6f, 0.02f);
  TheAudio().Fade(music, 1, 0.5f);
  _engine.Seconds(3);
  EXPECT_EQ(TheAudio().Volume(music), 1);
}

// Takes what follows the first 44 bytes as plain floats. Two of them, one for each channel, belong
// to each moment.
std::vector<float> SamplesIn(const std::string& recording) {
  const std::string file = test::ReadFile(recording);
  std::vector<float> samples((file.size() - 44) / sizeof(float));
  std::memcpy(samples.data(), file.data() + 44, samples.size() * sizeof(float));
  return samples;
}

TEST_F(AudioTest, ARecordingHoldsWhatSoundsForAsLongAsTheGameRan) {
  test::TempFolder folder;
  const int number = _source.ObjectId();
  TheAudio().RecordTo(folder / "run.wav");
  _engine.Seconds(0.5);
  _source.Play();
  _engine.Seconds(1);
  TheAudio().RecordTo(folder / "next.wav");  // ends the first
  const std::vector<float> samples = SamplesIn(folder / "run.wav");
  EXPECT_NEAR(double(samples.size()) / 2 / kSoundRate, 1.5, 0.01);
  auto loudest = [&](double from, double to) {
    // Doubled after the rounding, so that the index falls on the first sample of a pair.
    auto at = [&](double second) { return samples.begin() + std::ptrdiff_t(second * kSoundRate) * 2; };
    return *std::max_element(at(from), at(to));
  };
  // The beep lies between 0.5 and 1 second. The three windows keep clear of its edges, as a frame
  // or so of delay is allowed.
  EXPECT_EQ(loudest(0, 0.49), 0);
  EXPECT_GT(loudest(0.55, 0.95), 0.2f);
  EXPECT_LT(loudest(1.1, 1.45), 0.001f);
  // Play hangs on these numbers, so the same run without sound must come to the same ones.
  EXPECT_EQ(Node::Create("the next to be asked").ObjectId(), number + 1);
}

TEST_F(AudioTest, WhatSoundsIsKeptWhenMemoryIsFreedAndTheRestComesBack) {
  test::TempFolder folder;
  TheAudio().RecordTo(folder / "run.wav");
  for (int round = 0; round < 2; ++round) {
    _source.Play();
    _engine.Seconds(0.1);
    // The beep is still sounding here, so its samples must survive. At the second call it has been
    // over for about 0.4 seconds and may be dropped, which makes the next round fetch it again.
    TheAudio().DropUnused();
    _engine.Seconds(0.9);
    TheAudio().DropUnused();
  }
  TheAudio().RecordTo(folder / "next.wav");
  const std::vector<float> samples = SamplesIn(folder / "run.wav");
  // Both windows lie just after the first call of their round. They are an eighth of a second
  // long, since a quarter of the rate in floats covers two channels.
  for (double from : {0.15, 1.15}) {
    const auto begin = samples.begin() + std::ptrdiff_t(from * kSoundRate) * 2;
    EXPECT_GT(*std::max_element(begin, begin + kSoundRate / 4), 0.2f) << from;
  }
}

TEST_F(AudioTest, CopiesThatBeginTogetherAreNoLouderThanOne) {
  test::TempFolder folder;
  auto loudest = [&](int copies) {
    TheAudio().RecordTo(folder / "run.wav");
    for (int i = 0; i < copies; ++i) TheAudio().Play(&_beep, 0.3f);
    _engine.Seconds(1);
    TheAudio().RecordTo(folder / "next.wav");
    return std::ranges::max(SamplesIn(folder / "run.wav"));
  };
  const float one = loudest(1);
  // Without this, silence compared with silence would pass the next check.
  EXPECT_GT(one, 0.05f);
  EXPECT_NEAR(loudest(4), one, 0.01f);
}

TEST_F(AudioTest, ATonesLoopGoesRoundWithoutASeam) {
  SoundRecipe siren;
  siren.loops = true, siren.length = 1, siren.level = 0.5f;
  siren.layers.push_back({.pitch = Curve({{0, 700.3f}, {0.5f, 1100}, {1, 700.3f}})});
  const std::vector<float> samples = MakeSound(siren, 0);
  constexpr size_t kWindow = kSoundRate / 50;
  // Windows of a fiftieth of a second overlap by half, and the index wraps round, so the last ones
  // lie across the seam. A dip or a bump there would move the peak away from 0.5.
  for (size_t start = 0; start < samples.size(); start += kWindow / 2) {
    float highest = 0;
    for (size_t i = 0; i < kWindow; ++i)
      highest = std::max(highest, std::fabs(samples[(start + i) % samples.size()]));
    EXPECT_NEAR(highest, 0.5f, 0.01f) << double(start) / kSoundRate << " s";
  }
}

// A recipe can fall silent, burst or click without anybody reading it wrong.
TEST_F(AudioTest, EverySoundIsHeardAndNoneIsCut) {
  for (AudioClip* clip : TheContent().FindAll<AudioClip>()) {
    const SoundRecipe& recipe = *clip->Recipe();
    std::vector<float> samples = MakeSound(recipe, recipe.variants - 1);
    double power = 0, highest = 0, steepest = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
      ASSERT_TRUE(std::isfinite(samples[i])) << clip->Key();
      power += double(samples[i]) * samples[i];
      highest = std::max(highest, double(std::fabs(samples[i])));
      if (i > 0) steepest = std::max(steepest, double(std::fabs(samples[i] - samples[i - 1])));
    }
    EXPECT_LE(highest, 0.95) << clip->Key();
    EXPECT_GT(std::sqrt(power / double(samples.size())), 0.015) << clip->Key();
    // For a loop, the step from the last sample to the first may be no larger than the steepest
    // one inside the sound, or it would click. Any other sound has to end close to 0.
    double seam = recipe.loops ? std::fabs(samples.front() - samples.back()) : std::fabs(samples.back());
    EXPECT_LE(seam, recipe.loops ? steepest : 0.001) << clip->Key();
  }
}

}  // namespace
}  // namespace engine
