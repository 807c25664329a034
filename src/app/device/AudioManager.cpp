/*
 * Plays music and plain effects through two sources of its own, and sounds of the map through
 * sources on the objects that make them. The player's choices live in preferences; the setters
 * store them and let a present instance apply them. Start makes the sources, then SetUp waits for
 * the resources and begins the music of the scene. A count for each clip name limits how many
 * sound together, and the camera's height fades the map through the listener's volume.
 */
#include "app/device/AudioManager.hpp"

#include <algorithm>

#include "app/Preference.hpp"
#include "app/scenes/Scenes.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/testers/PanelDebugInfo.hpp"
#include "base/random.hpp"
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "engine/audio/audio.hpp"
#include "engine/motion/motions.hpp"
#include "engine/ui/button.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

/// A fight of twenty troops is heard as such when some of each kind fire; more would only be loud.
constexpr std::pair<const char*, int> LIMITS[] = {{"fire_rifle", 3},   {"fire_machine-gun", 3}, {"fire_flak", 2},
                                                  {"fire_rockets", 2}, {"fire_cannon", 2},      {"fire_heavy", 2},
                                                  {"blast_small", 2},  {"blast_large", 2},      {"bomb_whistle", 2}};

/// Music lies under everything else.
constexpr float MUSIC_SCALE = 0.7f;
constexpr float PAUSE = 1;  ///< seconds between two pieces
constexpr float FADE = 2;

const Preference<float> musicVolume{"_musicVolume", 0.5f}, effectVolume{"_effectVolume", 1};
// Stored as 1 or 0; any number other than 1 counts as off.
const Preference<int32_t> musicOpen{"_musicOpen", 1}, effectOpen{"_effectOpen", 1};

Audio& TheAudio() { return World::Current().Service<Audio>(); }

// Gives null when the asset is not found, which the callers check for.
AudioClipPtr LoadClip(const std::string& bundle, const std::string& name) {
  const Asset asset = ResourceLoader::LoadFromKernelBundle(bundle, name);
  return asset ? asset.Sound() : nullptr;
}

}  // namespace

COMPONENT(AudioManager) {}

// The player's choice.

float AudioManager::MusicVolume() { return musicVolume; }
float AudioManager::EffectVolume() { return effectVolume; }
bool AudioManager::MusicOpen() { return musicOpen == 1; }
bool AudioManager::EffectOpen() { return effectOpen == 1; }

template <class T>
static void Keep(const Preference<T>& preference, T value) {
  // Setting a preference writes to the disk, so an unchanged value is not set again.
  if (preference == value) return;
  preference = value;
}

void AudioManager::SetMusicVolume(float volume) {
  Keep(musicVolume, volume);
  // Without an instance the choice is only stored; Start applies it later.
  if (Instance()) Instance()->ApplySettings();
}
void AudioManager::SetEffectVolume(float volume) {
  Keep(effectVolume, volume);
  if (Instance()) Instance()->ApplySettings();
}
void AudioManager::SetMusicOpen(bool isOpen) {
  Keep(musicOpen, int32_t(isOpen));
  if (Instance()) Instance()->ApplySettings();
}
void AudioManager::SetEffectOpen(bool isOpen) {
  Keep(effectOpen, int32_t(isOpen));
  if (Instance()) Instance()->ApplySettings();
}

void AudioManager::ApplySettings() {
  // The setters may come before Start has made the sources.
  if (!_musicAudio) return;
  _musicAudio->volume = MusicVolume() * MUSIC_SCALE;
  _musicAudio->isMuted = !MusicOpen();
  _effectAudio->volume = EffectVolume();
  _effectAudio->isMuted = !EffectOpen();
  // Reaches only the sources on the map, since the two own ones ignore the listener. With an
  // effect volume of 0.8 and a fade at 0.5, the map is heard at 0.4 while menu sounds keep 0.8.
  TheAudio().listenerVolume = EffectOpen() ? EffectVolume() * _effectFactor : 0;
}

// The beginning.

void AudioManager::Start() {
  _musicAudio = CreateAudioSource("_musicAudio");
  _effectAudio = CreateAudioSource("_effectAudio");
  ApplySettings();
  // Adds to the limits in the header. A name in neither list gets the default of 10 when it is
  // first looked up.
  for (const auto& [name, limit] : LIMITS) _clipNameMap[name].maxOverlay = limit;
  Button::OnAnyClick = [] { Play("menu_click"); };
  Run(SetUp());
}

Ref<AudioSource> AudioManager::CreateAudioSource(const std::string& name) {
  const auto source = Object::Create(name, &GetObject())->Add<AudioSource>();
  source->ignoresListenerVolume = true;
  return source;
}

Task AudioManager::SetUp() {
  co_await Until(&ResourceLoader::IsReady);
  PanelDebugInfo::Create();
  // The task is kept so that PlayMusic_WarEnd can stop it.
  Run(_bgMusic = Repeat(BgMusic()));
}

// Music.

void AudioManager::PlayMusic(const AudioClipPtr& clip) {
  _musicAudio->clip = clip;
  _musicAudio->Play();
}
void AudioManager::StopMusic() { _musicAudio->Stop(); }

// An empty list, as for other scenes or an unknown battlefield, makes Repeat end at once.
std::vector<std::string> AudioManager::BgMusic() {
  if (World::Current().Scene() == Scenes::Lobby) return {"bgm"};
  if (World::Current().Scene() != Scenes::Battle) return {};
  const auto& battlefields = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldLegacy>().battlefieldMap;
  const auto* battlefield = battlefields.Find(GameLobbyManager::CurrentBattlefield());
  return battlefield ? SplitFilled(battlefield->bgMusic.Stored(), "|") : std::vector<std::string>();
}

Task AudioManager::Repeat(std::vector<std::string> pieces) {
  while (!pieces.empty()) {
    // The reference stays good across the waits because the coroutine holds its own copy of
    // `pieces`. Each draw is independent, so a piece can follow itself.
    const std::string& piece =
        pieces[static_cast<size_t>(Random::Main().Whole(0, static_cast<int32_t>(pieces.size()) - 1))];
    if (const AudioClipPtr clip = LoadClip(piece, piece)) {
      PlayMusic(clip);
      co_await Seconds(clip->Length());
    }
    // Waits even when no clip was found; otherwise a list of missing pieces would loop without
    // ever giving way.
    co_await Seconds(PAUSE);
  }
}

void AudioManager::PlayMusic_WarEnd() {
  if (World::Current().Scene() == Scenes::Lobby) return;
  // Repeat has to stop first, or it would put its next piece over the closing music. The flag then
  // keeps the camera from fading the map in again.
  _bgMusic.Stop();
  _isWarOver = true;
  FadeMapTo(0);
  if (const AudioClipPtr clip = LoadClip("bgm_warEnd", "bgm_warEnd")) PlayMusic(clip);
}

// Sounds.

void AudioManager::Play(const std::string& clipName) {
  if (Instance()) Instance()->PlayEffect(clipName);
}

/// Ignores names that begin with "cmd".
void AudioManager::PlayEffect(const std::string& clipName) {
  if (clipName.empty() || clipName.starts_with("cmd")) return;
  PlayEffect(LoadClip("Audio", clipName));
}

void AudioManager::PlayEffect(const AudioClipPtr& clip) {
  if (!clip || !_effectAudio) return;
  AudioClipItem& item = _clipNameMap[clip->Name()];
  // With a limit of 2, a third "fire_cannon" is dropped, not queued, while two are counted.
  if (item.overlay >= item.maxOverlay) return;
  ++item.overlay;
  _effectAudio->PlayOneShot(clip);
  Run(PlayEffectEnd(clip->Name(), clip->Length()));
}

// Takes the name by value, as it runs on after the caller has returned. The count follows the
// clip's length, so StopEffect does not free a place early.
Task AudioManager::PlayEffectEnd(std::string name, float length) {
  co_await Seconds(length);
  --_clipNameMap[name].overlay;
}

void AudioManager::PlayEffect(const AudioClipPtr& clip, const Ref<Object>& emitter, LoopType loop, bool overlay) {
  if (!clip || !emitter) return;
  AudioClipItem& item = _clipNameMap[clip->Name()];
  if (item.overlay >= item.maxOverlay) return;
  const auto layer = static_cast<size_t>(_layerIndex);
  auto source = emitter->Get<AudioSource>();
  // The distances are set once, when the emitter gets its source; the volume follows the camera's
  // layer at each new sound.
  if (!source) {
    source = emitter->Add<AudioSource>();
    source->spatialBlend = 1;
    source->minDistance = _minDistance[layer];
    source->maxDistance = _maxDistance[layer];
  }
  source->volume = _volume_CameraLayer[layer];
  // A loop has no end that could lower the count, so it is not counted, though the limit can still
  // refuse it.
  if (loop == Loop) {
    source->clip = clip;
    source->isLooping = true;
    return source->Play();
  }
  // Cuts off whatever this emitter was playing, a loop included.
  if (!overlay) source->Stop();
  ++item.overlay;
  source->PlayOneShot(clip);
  Run(PlayEffectEnd(clip->Name(), clip->Length()));
}

void AudioManager::StopEffect() { _effectAudio->Stop(); }

void AudioManager::StopEffect(const Ref<Object>& emitter) {
  if (const auto source = emitter->Get<AudioSource>()) source->Stop();
}

// The battlefield's camera.

/// From a certain height on, single things are no longer heard. A camera that jumps can pass several layers at once.
void AudioManager::OnCameraLayerChange(int32_t oldLayer, int32_t newLayer) {
  constexpr int32_t HIGHEST_HEARD = 1;
  const bool wasNear = oldLayer <= HIGHEST_HEARD, isNear = newLayer <= HIGHEST_HEARD;
  // Only crossing the border starts a fade: from 0 to 3 fades out once, from 0 to 1 does nothing.
  if (isNear != wasNear && !_isWarOver) FadeMapTo(isNear ? 1 : 0);
  // Kept within 0 to 3 because it indexes the arrays of four.
  _layerIndex = std::clamp(newLayer, 0, 3);
}

void AudioManager::FadeMapTo(float factor) {
  // An earlier fade must end first, or both would write `_effectFactor`. The new one starts from
  // the value reached so far, so turning back midway makes no jump.
  StopMotions(&GetObject());
  Glide(&GetObject(), _effectFactor, factor,
        [self = Ref<Self>(this)](float value) {
          self->_effectFactor = value;
          self->ApplySettings();
        },
        {.seconds = FADE, .curve = Curve::QuadOut});
}

}  // namespace kx
