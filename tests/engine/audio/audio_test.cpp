/*
 * Checks clips, sources and loudness in two ways. AudioTest opens no device: it moves the world by
 * steps and asks which clips are playing and how loud a source is. RecordedAudioTest lets SDL
 * write the mixed sound to a file and judges the samples in it, so its tests take real time.
 */
#include "engine/audio/audio.hpp"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <thread>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/audio/source.hpp"
#include "engine/data/files.hpp"
#include "tests/engine/audio/tone.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct AudioTest : testing::Test {
  std::vector<std::string> Playing() const {
    std::vector<std::string> names;
    for (const auto& clip : world.Service<Audio>().PlayingOn(source)) names.push_back(clip->Name());
    return names;
  }

  mutable World world;
  const Ref<AudioSource> source = Object::Create("Radio")->Add<AudioSource>();
  // The steps of the tests are chosen by these lengths: 0.3 seconds outlast a shot but not the
  // tune.
  const AudioClipPtr tune = MakeTone("tune", 0.5f), shot = MakeTone("shot", 0.25f);
};

TEST_F(AudioTest, ClipsKnowTheirLength) {
  EXPECT_FLOAT_EQ(tune->Length(), 0.5f);
  // Nothing at all, the bare first four letters of a WAV and an Ogg file, and plain text: each is
  // refused on construction, not when it is played.
  for (const std::string bytes : {"", "RIFF", "OggS", "no sound at all"}) {
    EXPECT_THROW(AudioClip("noise", bytes), std::invalid_argument) << bytes;
  }
}

TEST_F(AudioTest, ASourcePlaysItsClipOnceAndShotsBesideIt) {
  source->clip = tune;
  source->Play();
  source->PlayOneShot(shot);
  source->PlayOneShot(shot);
  source->PlayOneShot(nullptr);
  source->Play();  // from the beginning, not twice
  // The empty shot adds nothing, and the second Play replaces the first.
  EXPECT_THAT(Playing(), ElementsAre("shot", "shot", "tune"));
  world.Step(0.3f);
  EXPECT_THAT(Playing(), ElementsAre("tune"));
  // 0.6 seconds have passed since the last Play, more than the 0.5 of the tune.
  world.Step(0.3f);
  EXPECT_FALSE(source->IsPlaying());

  source->isLooping = true;
  source->Play();
  // 2.7 seconds are more than five rounds of the tune.
  for (int i = 0; i < 9; ++i) world.Step(0.3f);
  EXPECT_THAT(Playing(), ElementsAre("tune"));
  source->Stop();
  EXPECT_THAT(Playing(), IsEmpty());
}

TEST_F(AudioTest, LoudnessFollowsVolumesAndDistance) {
  Audio& audio = world.Service<Audio>();
  source->volume = 0.8f;
  audio.listenerVolume = 0.5f;
  EXPECT_FLOAT_EQ(source->Loudness(), 0.4f);
  source->ignoresListenerVolume = true;
  EXPECT_FLOAT_EQ(source->Loudness(), 0.8f);

  audio.listener = Object::Create("Ears");
  source->spatialBlend = 1;
  source->minDistance = 100;
  source->maxDistance = 500;
  // Full loudness up to minDistance, then a straight fall to nothing at maxDistance: at 300, (500
  // - 300) / (500 - 100) leaves half of 0.8. The listener's volume is still ignored here.
  for (const auto& [distance, loudness] : {std::pair(50.0f, 0.8f), {300, 0.4f}, {900, 0}}) {
    source->GetObject().SetPosition({distance, 0, 0});
    EXPECT_NEAR(source->Loudness(), loudness, 1e-5f) << distance;
  }
  source->isMuted = true;
  EXPECT_EQ(source->Loudness(), 0);
}

struct RecordedAudioTest : AudioTest {
  RecordedAudioTest() {
    // SDL reads these when the device is opened, so they have to be set before a test calls Open.
    // The members below exist by now, as they are made before this body runs.
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
  }
  /// The loudest moments of all that has been heard, some twenty a second.
  std::vector<float> Heard() const {
    constexpr size_t MOMENT = 4096;
    const std::string bytes = ReadFile(file);
    std::vector<float> samples(bytes.size() / sizeof(float)), loudest;
    std::memcpy(samples.data(), bytes.data(), samples.size() * sizeof(float));
    // Only whole moments count; the rest at the end waits until the file has grown.
    for (size_t i = 0; i + MOMENT <= samples.size(); i += MOMENT) {
      loudest.push_back(*std::max_element(&samples[i], &samples[i] + MOMENT));
    }
    return loudest;
  }
  // The peaks of MakeTone reach 100 of 128, about 0.78, at full volume.
  static bool IsLoud(float loudness) { return loudness > 0.5f; }
  bool EndsLoud() const {
    const auto heard = Heard();
    return !heard.empty() && IsLoud(heard.back());
  }
  template <class Condition>
  void WaitUntil(const Condition& condition) {
    // Gives up after 500 rounds, some five seconds or more, without failing; the expectations
    // after it have to notice.
    for (int i = 0; i < 500 && !condition(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      world.Step(0.01f);
    }
  }

  const TempFolder folder;
  const std::string file = folder / "heard.raw";
};

TEST_F(RecordedAudioTest, ManySoundsAreNotTooLoudTogether) {
  ASSERT_TRUE(world.Service<Audio>().Open());
  source->spatialBlend = 1;  // each shot has a pitch of its own
  // Merely added up, six peaks of 0.78 would come to about 4.7, far above the limit of 1.
  for (int i = 0; i < 6; ++i) source->PlayOneShot(shot);
  const auto loudest = [&] {
    const auto heard = Heard();
    return heard.empty() ? 0 : *std::ranges::max_element(heard);
  };
  WaitUntil([&] { return loudest() > 0.5f; });
  EXPECT_GT(loudest(), 0.5f);
  EXPECT_LT(loudest(), 1);
}

TEST_F(RecordedAudioTest, APieceOfMusicFadesBeforeTheNextBegins) {
  ASSERT_TRUE(world.Service<Audio>().Open());
  source->clip = MakeTone("first", 30);
  source->Play();
  WaitUntil([&] { return EndsLoud(); });
  source->clip = MakeTone("second", 30);
  source->Play();
  // The first piece still sounds at this point, so waiting for loudness alone would end at once.
  // The gap has to be seen first.
  WaitUntil([&] { return !EndsLoud(); });
  WaitUntil([&] { return EndsLoud(); });
  EXPECT_TRUE(EndsLoud());
  const auto heard = Heard();
  // Counting starts at the first loud moment, so that the beginning of the recording isn't taken
  // for a fade.
  const auto first = std::ranges::find_if(heard, IsLoud);
  const auto isFading = [](float loudness) { return loudness > 0.1f && loudness < 0.5f; };
  EXPECT_GE(std::count_if(first, heard.end(), isFading), 2);
}

TEST_F(RecordedAudioTest, TheMusicOfOneSceneEndsWhenThatOfTheNextBegins) {
  ASSERT_TRUE(world.Service<Audio>().Open());
  const Ref<AudioSource> before = Object::Create("Scene before")->Add<AudioSource>();
  before->clip = MakeTone("first", 100);
  before->Play();
  WaitUntil([&] { return EndsLoud(); });
  before->GetObject().Destroy();
  // The second piece is silent, so whatever is loud in the recording comes from the first, which
  // at 100 seconds can't end by itself during the waits.
  source->volume = 0;
  source->clip = MakeTone("second", 30);
  source->Play();
  WaitUntil([&] { return !EndsLoud(); });
  EXPECT_FALSE(EndsLoud());
}

}  // namespace
}  // namespace engine
