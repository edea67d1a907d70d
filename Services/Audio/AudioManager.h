#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"
#include "Engine/Sound/Sound.h"

// Plays the game's sound effects and music by name, unless the player has switched them off.
class AudioManager : public ActorSingletonPersistent<AudioManager> {
public:
    float maxAudioVolume = 0.35f;  // music is quieter than the sound effects

    bool MusicEnabled() const;
    void SetMusicEnabled(bool enabled);
    bool SfxEnabled() const;
    void SetSfxEnabled(bool enabled);

    // Fades the music in, unless it is already playing; if music is off, remembers the name for later.
    void PlayMusic(const std::string& musicName);
    void PauseMusic() { Sound::PauseMusic(); }
    void ResumeMusic();
    void StopMusic();
    float MusicVolume() const { return Sound::MusicVolume(); }
    void SetMusicVolume(float volume) { Sound::SetMusicVolume(volume); }

    void PlaySfx(const std::string& sfxName);
    void PrepareSfx(const std::string& sfxName) { LoadCached(sfxName); }  // loads the sound, so that it can start without a delay
    std::shared_ptr<Sound::Clip> LoadSfx(const std::string& sfxName) { return Sound::Load(sfxName); }
    void PlaySfxClip(const std::shared_ptr<Sound::Clip>& clip);

private:
    void BeginMusic();
    std::shared_ptr<Sound::Clip> LoadCached(const std::string& sfxName);
    Routine StartFade(float duration, float targetVolume);

    std::string _currentMusic;
    std::vector<std::pair<std::string, std::shared_ptr<Sound::Clip>>> _recent;  // the sounds that were loaded last; keeps them in memory
    RunningRoutine _fade;
};

// Repeats a sound until Stop() is called. The current repetition is still played to its end.
class LoopAudioSource : public Component {
public:
    std::string audioClip;  // name of the sound
    float delay = 1;
    bool autoPlay = true;

    void Play();
    void Stop() { _stop = true; }

private:
    void OnEnabled() override;
    Routine Loop();
    bool _stop = false;
};
