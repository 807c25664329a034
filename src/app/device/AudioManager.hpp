#pragma once

#include <array>
#include <map>
#include <string>

#include "app/kx.hpp"
#include "engine/audio/source.hpp"

namespace kx {

/// Plays the music of the lobby and of battles, and all sounds. How loud they are is the player's choice and lasts
/// across starts.
///
///     AudioManager::Play("menu_pay");
class AudioManager : public SceneSingleton<AudioManager> {
  COMPONENT_CLASS(AudioManager);

 public:
  enum LoopType { Loop, Once };

  // The player's choice. It can be asked for and changed at any time.
  static float MusicVolume();
  static float EffectVolume();
  static bool MusicOpen();
  static bool EffectOpen();
  static void SetMusicVolume(float volume);
  static void SetEffectVolume(float volume);
  static void SetMusicOpen(bool isOpen);
  static void SetEffectOpen(bool isOpen);

  // Music.
  void PlayMusic(const AudioClipPtr& clip);
  void StopMusic();
  /// What follows the end of a battle. The sounds of the map fade for good. In the lobby nothing changes.
  void PlayMusic_WarEnd();

  // Sounds. Only so many of one name are heard at a time.
  /// By name; nothing where there are no sounds.
  static void Play(const std::string& clipName);
  void PlayEffect(const std::string& clipName);
  void PlayEffect(const AudioClipPtr& clip);
  /// Where something happens on the map. With `overlay` it goes beside what its place is playing already.
  void PlayEffect(const AudioClipPtr& clip, const Ref<Object>& emitter, LoopType loop, bool overlay);
  void StopEffect();
  void StopEffect(const Ref<Object>& emitter);

  // From the battlefield's camera: how high it stands, from 0 to 3.
  void OnCameraLayerChange(int32_t oldLayer, int32_t newLayer);

 private:
  /// How many of one name are playing.
  struct AudioClipItem {
    int maxOverlay = 10;
    int overlay = 0;
  };

  void Start() override;
  Task SetUp();
  /// What is played in this scene.
  static std::vector<std::string> BgMusic();
  /// Plays one of these pieces after the other, by chance.
  Task Repeat(std::vector<std::string> pieces);
  Task PlayEffectEnd(std::string name, float length);
  Ref<AudioSource> CreateAudioSource(const std::string& name);
  void ApplySettings();
  /// Of all that is heard on the map, from 0 to 1.
  void FadeMapTo(float factor);

  Ref<AudioSource> _musicAudio, _effectAudio;
  std::map<std::string, AudioClipItem> _clipNameMap = {{"menu_warning", {.maxOverlay = 1}},
                                                       // Two of the same engine would only drone.
                                                       {"march", {.maxOverlay = 1}},
                                                       {"engine_lorry", {.maxOverlay = 1}},
                                                       {"engine_tank", {.maxOverlay = 1}},
                                                       {"engine_plane", {.maxOverlay = 1}},
                                                       {"engine_ship", {.maxOverlay = 1}}};
  Task _bgMusic;
  int32_t _layerIndex = 0;
  float _effectFactor = 1;  ///< how near the camera is to what makes sounds
  bool _isWarOver = false;

  std::array<float, 4> _minDistance = {100, 100, 100, 100}, _maxDistance = {500, 500, 500, 500};
  std::array<float, 4> _volume_CameraLayer = {1, 1, 1, 0};
};

}  // namespace kx
