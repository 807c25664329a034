/*
 * Checks how loud and how often sounds play under AudioManager, covering stored settings, limits
 * on overlapping effects, and fading as the camera changes its layer or a battle ends. Start
 * creates the manager, and since the tests step the world by hand, fades and the ends of clips
 * advance only with those steps.
 */
#include "app/device/AudioManager.hpp"

#include <gtest/gtest.h>

#include "app/Preference.hpp"
#include "engine/audio/audio.hpp"
#include "tests/engine/audio/tone.hpp"

namespace kx {
namespace {

struct AudioManagerTest : testing::Test {
  size_t Playing(const char* name) const {
    return world.Service<Audio>().PlayingOn(manager->GetObject().Find(name)->Get<AudioSource>()).size();
  }
  // Kept out of the constructor so that a test can change settings before the manager exists. The
  // short step lets it begin its work.
  void Start() {
    manager = Object::Create("Audio")->Add<AudioManager>();
    world.Step(0.01f);
  }

  // Mutable so that the const Playing can ask the world for its audio service.
  mutable World world;
  Ref<AudioManager> manager;
};

TEST_F(AudioManagerTest, KeepsWhatThePlayerWants) {
  EXPECT_FLOAT_EQ(AudioManager::MusicVolume(), 0.5f);
  EXPECT_FLOAT_EQ(AudioManager::EffectVolume(), 1);
  EXPECT_TRUE(AudioManager::MusicOpen() && AudioManager::EffectOpen());
  // The switch is stored as a number, and 2 counts as closed.
  Preference<int32_t>("_effectOpen") = 2;
  EXPECT_FALSE(AudioManager::EffectOpen());

  // As loud after the next start as when it was set.
  AudioManager::SetMusicVolume(0.8f);
  // The 0.8 was set before the manager existed, so it has to be read from the stored setting.
  // Setting 0.8 again later must give the same loudness.
  Start();
  const auto loudness = [&] { return manager->GetObject().Find("_musicAudio")->Get<AudioSource>()->Loudness(); };
  const float before = loudness();
  AudioManager::SetMusicVolume(0.2f);
  EXPECT_LT(loudness(), before);
  AudioManager::SetMusicVolume(0.8f);
  EXPECT_FLOAT_EQ(loudness(), before);
  AudioManager::SetMusicOpen(false);
  EXPECT_EQ(loudness(), 0);
}

TEST_F(AudioManagerTest, LetsOnlySoManyOfASoundOverlap) {
  Start();
  const AudioClipPtr shot = engine::MakeTone("shot", 1), warning = engine::MakeTone("menu_warning", 1);
  // Of twelve shots ten may overlap, but of twelve warnings just one.
  for (int i = 0; i < 12; ++i) {
    manager->PlayEffect(shot);
    manager->PlayEffect(warning);
  }
  EXPECT_EQ(Playing("_effectAudio"), 11) << "ten shots and a warning";
  // Four steps of 0.3 make 1.2 seconds, longer than the tones. The warning plays again afterwards,
  // so ended sounds free their place.
  for (int i = 0; i < 4; ++i) world.Step(0.3f);
  EXPECT_EQ(Playing("_effectAudio"), 0);
  manager->PlayEffect(warning);
  EXPECT_EQ(Playing("_effectAudio"), 1);
}

TEST_F(AudioManagerTest, SoundsOfTheMapFadeWithTheCamerasHeight) {
  Start();
  const auto tank = Object::Create("Tank");
  manager->PlayEffect(engine::MakeTone("engine", 1), tank, AudioManager::Loop, false);
  const auto source = tank->Get<AudioSource>();
  EXPECT_FLOAT_EQ(source->Loudness(), 1);
  // Layers 0 and 1 are equally loud, so this step changes nothing; from layer 2 on the map is
  // silent.
  manager->OnCameraLayerChange(0, 1);
  world.Step(0.3f);
  EXPECT_FLOAT_EQ(source->Loudness(), 1);
  manager->OnCameraLayerChange(1, 2);
  // Three seconds in small steps leave the fade time to finish.
  for (int i = 0; i < 10; ++i) world.Step(0.3f);
  EXPECT_EQ(source->Loudness(), 0);
  manager->OnCameraLayerChange(2, 1);
  for (int i = 0; i < 10; ++i) world.Step(0.3f);
  EXPECT_FLOAT_EQ(source->Loudness(), 1);
  // Camera trips and the way back into a battle jump.
  for (const auto& [from, to] : {std::pair{1, 3}, {3, 0}, {0, 2}}) {
    manager->OnCameraLayerChange(from, to);
    for (int i = 0; i < 10; ++i) world.Step(0.3f);
    EXPECT_FLOAT_EQ(source->Loudness(), to < 2 ? 1 : 0) << from << " to " << to;
  }
}

TEST_F(AudioManagerTest, TheMapIsSilentOnceTheBattleIsOver) {
  Start();
  const auto gun = Object::Create("Gun");
  // The long tone is still playing when loudness is checked, so the silence comes from the fade
  // and not from the clip's end.
  manager->PlayEffect(engine::MakeTone("shot", 100), gun, AudioManager::Once, true);
  manager->PlayMusic_WarEnd();
  for (int i = 0; i < 10; ++i) world.Step(0.3f);
  EXPECT_EQ(gun->Get<AudioSource>()->Loudness(), 0);
  // Going up and back to layer 0 would normally bring the sound back. After the war's end it has
  // to stay silent.
  manager->OnCameraLayerChange(0, 2);
  manager->OnCameraLayerChange(2, 0);
  for (int i = 0; i < 10; ++i) world.Step(0.3f);
  EXPECT_EQ(gun->Get<AudioSource>()->Loudness(), 0);
}

}  // namespace
}  // namespace kx
