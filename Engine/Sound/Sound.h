#pragma once

#include <memory>
#include <string>

// The loudspeaker: short sounds that may overlap, and one piece of music. Without a device all stays silent, and
// everything takes as long as it would.
class Sound {
public:
    // A loaded sound; several places may hold the same one.
    class Clip {
    public:
        ~Clip();
        float Length() const { return _length; }  // seconds

    private:
        friend class Sound;
        void* _chunk = nullptr;
        float _length = 0;
        mutable double _begun = -1;
    };

    // "Level/next_card" is assets/Audio/Sfx/Level/next_card.ogg. Null when there is none.
    static std::shared_ptr<Clip> Load(const std::string& key);
    static bool Exists(const std::string& key);
    static void Play(const Clip& clip);  // once, however often it is asked for at one moment
    static void StopAll();

    // Goes round and round. Begins silent; false when there is no such piece.
    static bool StartMusic(const std::string& name);
    static void PauseMusic();
    static void ResumeMusic();
    static void StopMusic();
    static void SetMusicVolume(float volume);  // 0 to 1
    static float MusicVolume();

    // Before the first sound, for runs that nobody hears.
    static void UseNoDevice();
};
