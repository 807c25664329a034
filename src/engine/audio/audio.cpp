#include "engine/audio/audio.hpp"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <span>
#include <unordered_map>

#include <SDL2/SDL_mixer.h>

#include "engine/audio/source.hpp"
#include "engine/program/program.hpp"

namespace engine {
namespace {

constexpr int RATE = 44100, CHANNELS = 32, BUFFER = 1024;
/// Longer clips, in seconds, are decoded while they play. There is one of them at a time: the music.
constexpr float LONG = 10;
constexpr int MUSIC = -2, SILENT = -1;

int ToMixer(float loudness) { return static_cast<int>(loudness * MIX_MAX_VOLUME); }

/// Of all sounds together. The mixer's own thread works on it.
struct Master {
  float limit = 1, fade = 1;
  std::atomic<bool> isHeard = true;
};

/// Keeps a battle's many shots from breaking the sound: where they are too loud together, all of it gets softer at
/// once, and recovers within half a second. It also fades out and in.
void Finish(void* master, Uint8* bytes, int size) {
  constexpr float LOUDEST = 0.95f, RECOVERY = 2.0f / (2 * RATE), FADING = 3.0f / (2 * RATE);
  auto& [limit, fade, isHeard] = *static_cast<Master*>(master);
  const float wanted = isHeard ? 1 : 0;
  for (float& sample : std::span(reinterpret_cast<float*>(bytes), static_cast<size_t>(size) / sizeof(float))) {
    limit = std::min({1.0f, limit + RECOVERY, LOUDEST / std::max(std::abs(sample), 1e-6f)});
    fade += std::clamp(wanted - fade, -FADING, FADING);
    sample *= limit * fade;
  }
}

SDL_RWops* Read(const AudioClip& clip) {
  return SDL_RWFromConstMem(clip.Bytes().data(), static_cast<int>(clip.Bytes().size()));
}

}  // namespace

/// The mixer. Short clips stay decoded.
struct Audio::Device {
  Device() {
    Mix_AllocateChannels(CHANNELS);
    Mix_SetPostMix(&Finish, &master);
  }
  ~Device() {
    Mix_SetPostMix(nullptr, nullptr);
    Mix_HaltChannel(-1);
    FreeMusic();
    for (auto& [clip, chunk] : chunks) Mix_FreeChunk(chunk);
    Mix_CloseAudio();
  }

  int Play(const AudioClipPtr& clip, bool isLooping, float loudness) {
    const int loops = isLooping ? -1 : 0;
    if (clip->Length() > LONG) {
      FreeMusic();
      music = Mix_LoadMUS_RW(Read(*clip), 1);
      musicClip = clip;
      Mix_VolumeMusic(ToMixer(loudness));
      return Check(clip, music && Mix_PlayMusic(music, loops) == 0) ? MUSIC : SILENT;
    }
    const auto [known, isNew] = chunks.try_emplace(clip);
    if (isNew) known->second = Mix_LoadWAV_RW(Read(*clip), 1);
    if (!Check(clip, known->second)) return SILENT;
    const int channel = Mix_PlayChannel(-1, known->second, loops);  // none is free: too much is heard already
    if (channel >= 0) Mix_Volume(channel, ToMixer(loudness));
    return channel;
  }
  static void Stop(int channel) {
    if (channel == MUSIC) Mix_HaltMusic();
    if (channel >= 0) Mix_HaltChannel(channel);
  }
  static void SetVolume(int channel, float loudness) {
    if (channel == MUSIC) Mix_VolumeMusic(ToMixer(loudness));
    if (channel >= 0) Mix_Volume(channel, ToMixer(loudness));
  }

  Master master;

 private:
  static bool Check(const AudioClipPtr& clip, bool isPlaying) {
    if (!isPlaying) Log::Warning("{} can't be played: {}", clip->Name(), Mix_GetError());
    return isPlaying;
  }
  void FreeMusic() {
    if (music) Mix_FreeMusic(std::exchange(music, nullptr));
  }

  std::unordered_map<AudioClipPtr, Mix_Chunk*> chunks;
  Mix_Music* music = nullptr;
  AudioClipPtr musicClip;  ///< holds the bytes that are being decoded
};

Audio::Audio(World& world) : _world(world) {
  world.On(Stage::Draw, [this] { Update(); });
}
Audio::~Audio() = default;

bool Audio::Open() {
  if (!std::exchange(_wasOpened, true)) {
    if (Mix_OpenAudio(RATE, AUDIO_F32SYS, 2, BUFFER) == 0) {
      _device = std::make_unique<Device>();
    } else {
      Log::Info("there is no sound: {}", SDL_GetError());
    }
  }
  return _device != nullptr;
}

void Audio::Play(Ref<AudioSource> source, const AudioClipPtr& clip, bool isLooping, bool isOwnClip) {
  if (isOwnClip) StopWhere([&](const Voice& voice) { return voice.isOwnClip && voice.source == source; });
  if (!clip) return;
  const Window* window = _world.Service<Display>().window;
  if (window && !window->IsHeadless()) Open();
  const int channel = _device ? _device->Play(clip, isLooping, source->Loudness()) : SILENT;
  // Whatever was there before is over.
  std::erase_if(_voices, [&](const Voice& voice) { return channel != SILENT && voice.channel == channel; });
  _voices.push_back({source, clip, _world.GameTime() + clip->Length(), isLooping, isOwnClip, channel});
}

void Audio::Stop(Ref<AudioSource> source) {
  StopWhere([&](const Voice& voice) { return voice.source == source; });
}

std::vector<AudioClipPtr> Audio::PlayingOn(Ref<const AudioSource> source) const {
  std::vector<AudioClipPtr> clips;
  for (const Voice& voice : _voices) {
    if (voice.source == source) clips.push_back(voice.clip);
  }
  return clips;
}

void Audio::Update() {
  std::erase_if(_voices, [&](const Voice& voice) { return !voice.isLooping && voice.end <= _world.GameTime(); });
  StopWhere([](const Voice& voice) { return !voice.source; });
  if (!_device) return;
  const Window* window = _world.Service<Display>().window;
  _device->master.isHeard = !window || window->IsHeadless() || window->IsSeen();
  for (const Voice& voice : _voices) _device->SetVolume(voice.channel, voice.source->Loudness());
}

template <class Condition>
void Audio::StopWhere(const Condition& condition) {
  std::erase_if(_voices, [&](const Voice& voice) {
    if (!condition(voice)) return false;
    if (_device) _device->Stop(voice.channel);
    return true;
  });
}

}  // namespace engine
