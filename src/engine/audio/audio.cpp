#include "engine/audio/audio.hpp"

#include <algorithm>
#include <array>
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
constexpr int MUSIC_FADES = 700;  ///< milliseconds until a piece is gone that is stopped

int ToMixer(float loudness) { return static_cast<int>(loudness * MIX_MAX_VOLUME); }

/// Where a source is for the listener: −1 left, 1 right.
float SideOf(const AudioSource& source, const Ref<Object>& listener) {
  if (source.spatialBlend == 0 || !listener) return 0;
  const float right = listener->ToLocal(source.GetObject().WorldPosition()).x;
  return std::clamp(source.spatialBlend * right / std::max(source.maxDistance, 1e-3f), -1.0f, 1.0f);
}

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
    Mix_HaltMusic();
    FreeMusic();
    for (auto& [clip, chunk] : chunks) Mix_FreeChunk(chunk);
    Mix_CloseAudio();
  }

  int Play(const AudioClipPtr& clip, bool isLooping, float loudness) {
    if (clip->Length() <= LONG) {
      const Mix_Chunk* chunk = ChunkOf(clip);
      // None is free: too much is heard already.
      return chunk ? Begin(Mix_GroupAvailable(-1), const_cast<Mix_Chunk*>(chunk), isLooping, loudness) : SILENT;
    }
    next = {clip, isLooping, loudness};
    Mix_FadeOutMusic(MUSIC_FADES);  // another source may have begun it, such as that of the scene before
    BeginMusic();
    return MUSIC;
  }
  /// Many shots of one gun would sound like a machine: none is quite as high as the one before.
  int PlayVaried(const AudioClipPtr& clip, float loudness) {
    constexpr float SPREAD = 0.1f, GOLDEN = 0.618f;
    const Mix_Chunk* chunk = clip->Length() <= LONG ? ChunkOf(clip) : nullptr;
    const int channel = Mix_GroupAvailable(-1);
    if (!chunk || channel < 0) return SILENT;
    turn = std::fmod(turn + GOLDEN, 1.0f);
    Variation& variation = variations[static_cast<size_t>(channel)];
    variation.Make(*chunk, 1 + SPREAD * (turn - 0.5f));
    return Begin(channel, &variation.chunk, false, loudness);
  }
  void Stop(int channel) {
    if (channel == MUSIC) {
      next = {};
      Mix_FadeOutMusic(MUSIC_FADES);
    }
    if (channel >= 0) Mix_HaltChannel(channel);
  }
  void SetVolume(int channel, float loudness, float side) {
    if (channel == MUSIC && next.clip) {
      next.loudness = loudness;
    } else if (channel == MUSIC) {
      Mix_VolumeMusic(ToMixer(loudness));
    } else if (channel >= 0) {
      constexpr float FULL = 255;
      Mix_Volume(channel, ToMixer(loudness));
      if (side == 0) return;
      Mix_SetPanning(channel, static_cast<Uint8>(FULL * std::min(1.0f, 1 - side)),
                     static_cast<Uint8>(FULL * std::min(1.0f, 1 + side)));
    }
  }
  /// Begins the piece that waits as soon as the one before has faded.
  void BeginMusic() {
    if (!next.clip || Mix_PlayingMusic()) return;
    FreeMusic();
    const auto [clip, isLooping, loudness] = std::exchange(next, {});
    music = Mix_LoadMUS_RW(Read(*clip), 1);
    musicClip = clip;
    Mix_VolumeMusic(ToMixer(loudness));
    Check(clip, music && Mix_PlayMusic(music, isLooping ? -1 : 0) == 0);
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

  Mix_Chunk* ChunkOf(const AudioClipPtr& clip) {
    const auto [known, isNew] = chunks.try_emplace(clip);
    if (isNew) known->second = Mix_LoadWAV_RW(Read(*clip), 1);
    return Check(clip, known->second) ? known->second : nullptr;
  }
  static int Begin(int channel, Mix_Chunk* chunk, bool isLooping, float loudness) {
    if (channel < 0 || Mix_PlayChannel(channel, chunk, isLooping ? -1 : 0) < 0) return SILENT;
    Mix_Volume(channel, ToMixer(loudness));
    return channel;
  }

  /// A sound at another pitch.
  struct Variation {
    void Make(const Mix_Chunk& original, float pitch) {
      const std::span from(reinterpret_cast<const float*>(original.abuf), original.alen / sizeof(float));
      const size_t frames = from.size() / 2;
      samples.clear();
      for (double at = 0; static_cast<size_t>(at) + 1 < frames; at += pitch) {
        const size_t left = 2 * static_cast<size_t>(at);
        const auto part = static_cast<float>(at - std::floor(at));
        samples.push_back(std::lerp(from[left], from[left + 2], part));
        samples.push_back(std::lerp(from[left + 1], from[left + 3], part));
      }
      chunk = {0, reinterpret_cast<Uint8*>(samples.data()), static_cast<Uint32>(samples.size() * sizeof(float)),
               original.volume};
    }

    std::vector<float> samples;
    Mix_Chunk chunk{};
  };
  struct Piece {
    AudioClipPtr clip;
    bool isLooping = false;
    float loudness = 0;
  };

  std::unordered_map<AudioClipPtr, Mix_Chunk*> chunks;
  std::array<Variation, CHANNELS> variations;  ///< what each channel played last
  float turn = 0;
  Piece next;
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
  const float loudness = source->Loudness();
  const bool isShot = !isOwnClip && source->spatialBlend > 0;
  const int channel = !_device ? SILENT
                      : isShot ? _device->PlayVaried(clip, loudness)
                               : _device->Play(clip, isLooping, loudness);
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
  for (const Voice& voice : _voices) {
    _device->SetVolume(voice.channel, voice.source->Loudness(), SideOf(*voice.source, listener));
  }
  _device->BeginMusic();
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
