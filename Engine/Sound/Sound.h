#pragma once

#include <memory>
#include <string>

// Plays short sounds, which may overlap, and one piece of music. Without an audio device everything stays silent.
class Sound {
public:
    // A loaded sound. Several objects can share it.
    class Clip {
    public:
        ~Clip();
        float Length() const;  // in seconds; waits until the sound is decoded

    private:
        friend class Sound;
        friend class SoundDecoder;
        void* _chunk = nullptr;
        mutable double _lastStartTime = -1;
        mutable bool _isAwaited = false;
    };

    // Loads a sound: "Level/next_card" is the file assets/Audio/Sfx/Level/next_card.ogg. Returns null if there is no such file. The
    // sound is decoded in the background, so no frame has to wait. If it is played before it is decoded, it starts a moment later.
    static std::shared_ptr<Clip> Load(const std::string& key);
    static bool Exists(const std::string& key);
    static void Play(const Clip& clip);  // does nothing if the same sound has just started
    static void StopAll();

    // Plays a piece of music in a loop. It starts with volume 0. Returns false if there is no such piece.
    static bool StartMusic(const std::string& name);
    static void PauseMusic();
    static void ResumeMusic();
    static void StopMusic();
    static bool IsMusicPlaying();  // neither paused nor stopped
    static void SetMusicVolume(float volume);  // 0 to 1
    static float MusicVolume();

    // Pause all sounds and the music, for example while the game is in the background, and continue them later.
    static void Suspend();
    static void Resume();

    // Disables the audio device, for automatic runs. Call it before the first sound. Clip::Length() still works.
    static void UseNoDevice();
};
