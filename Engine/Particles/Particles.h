#pragma once

#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Scene/Graphic.h"
#include "Utility/Random/Random.h"

// A range from which each particle gets a random value.
struct Spread {
    float min = 0, max = 0;
    RECORD(Spread, min, max)

    float Draw(FreeRandom& random) const { return min + (max - min) * static_cast<float>(random.NextDouble()); }
};

// Many small pictures that fly out of one place, such as snips of thread or sparks. They are drawn at their object's place in the drawing
// order. The object is destroyed with the last particle, unless `stays` is set.
class Particles : public Graphic {
public:
    std::vector<std::string> sprites;  // each particle gets one of them
    int count = 12;                    // particles at the start
    float rate = 0;                    // additional particles per second
    float duration = 0;                // seconds for which `rate` applies; below 0: endless
    Spread lifetime{0.4f, 0.8f};
    Spread speed{200, 500};
    Spread direction{0, 360};   // degrees, counterclockwise from the right
    float gravity = 0;          // downwards, in units per second²
    float drag = 0;             // fraction of its speed that a particle loses in a second
    Vector2 area;               // particles start at random places in this area around the object
    Spread size{1, 1};          // scale of the picture
    float endSize = 1;          // scale at the end, relative to the start
    Spread turn{0, 360}, spin;  // rotation in degrees; spin in degrees a second
    ColourGradient gradient;    // the colour over a particle's life, multiplied by `colour`
    float fadeFrom = 0.6f;      // a particle fades out after this fraction of its lifetime
    float light = 0;            // 1: particles brighten the background instead of covering it
    bool stays = false;

    Particles() { takesTouches = false; }
    void Play();  // starts again; existing particles stay
    void Stop() { _time = StoppedTime; }  // creates no more particles; existing ones fly on
    bool IsPlaying() const { return !_particles.empty() || IsEmitting(); }

    void OnDraw(DrawList& list, float alpha) override;

private:
    struct Particle {
        const Sprite* sprite;
        Vector2 position, speed;
        float size, turn, spin;
        float age, lifetime;
    };

    void OnCreated() override { Play(); }
    void OnUpdate() override;
    bool IsEmitting() const { return duration < 0 ? _time < StoppedTime : _time < duration; }
    void Emit();

    static constexpr float StoppedTime = 1e9f;  // later than the end of any duration
    std::vector<Particle> _particles;
    FreeRandom _random;
    float _time = 0, _particlesDue = 0;
};
