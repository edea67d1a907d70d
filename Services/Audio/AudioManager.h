#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"
#include "Engine/Sound/Sound.h"

// Plays the game's sounds and music by name, as far as the player wants to hear them.
class AudioManager : public ActorSingletonPersistent<AudioManager> {
public:
    float maxAudioVolume = 0.35f;  // music lies below the effects

    bool MusicEnabled() const;
    void SetMusicEnabled(bool enabled);
    bool SfxEnabled() const;
    void SetSfxEnabled(bool enabled);

    void PlayMusic(const std::string& musicName);  // fades in, unless it plays already; while music is off it is only remembered
    void PauseMusic() { Sound::PauseMusic(); }
    void ResumeMusic();
    void StopMusic();
    float MusicVolume() const { return Sound::MusicVolume(); }
    void SetMusicVolume(float volume) { Sound::SetMusicVolume(volume); }

    void PlaySfx(const std::string& sfxName);
    void PrepareSfx(const std::string& sfxName) { Keep(sfxName); }  // so that it sounds at once
    std::shared_ptr<Sound::Clip> LoadSfx(const std::string& sfxName) { return Sound::Load(sfxName); }
    void PlaySfxClip(const std::shared_ptr<Sound::Clip>& clip);

private:
    void BeginMusic();
    std::shared_ptr<Sound::Clip> Keep(const std::string& sfxName);
    Routine StartFade(float duration, float targetVolume);

    std::string _currentMusic;
    std::vector<std::pair<std::string, std::shared_ptr<Sound::Clip>>> _recent;  // kept loaded
    RunningRoutine _fade;
};

// Repeats one sound until it is told to stop; what sounds then runs out.
class LoopAudioSource : public Component {
public:
    std::string audioClip;  // a sound's key
    float delay = 1;
    bool autoPlay = true;

    void Play();
    void Stop() { _stop = true; }

private:
    void OnEnabled() override;
    Routine Loop();
    bool _stop = false;
};
