#pragma once

#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Scene/Graphic.h"
#include "Utility/Random/Random.h"

// A range that each particle draws from.
struct Spread {
    float min = 0, max = 0;
    RECORD(Spread, min, max)

    float Draw(FreeRandom& random) const { return min + (max - min) * static_cast<float>(random.NextDouble()); }
};

// Many small pictures that fly out of one place: snips of thread, splinters, sparks. They are drawn where their object
// stands in the order of drawing. When the last one is gone the object goes too, unless it is told to stay.
class Particles : public Graphic {
public:
    std::vector<std::string> sprites;  // each particle takes one of them
    int count = 12;                    // at once, at the start
    float rate = 0;                    // and so many a second
    float duration = 0;                // for so long; below 0: for ever
    Spread lifetime{0.4f, 0.8f};
    Spread speed{200, 500};
    Spread direction{0, 360};          // degrees, against the clock from the right
    float gravity = 0;                 // downwards, units a second, each second
    float drag = 0;                    // share of its speed that a particle loses a second
    Vector2 area;                      // they begin anywhere in it, around the object's place
    Spread size{1, 1};                 // by the picture's own
    float endSize = 1;                 // by its size at the start
    Spread turn{0, 360}, spin;         // degrees, and degrees a second
    ColourGradient gradient;           // over its life; on top of the own colour
    float fadeFrom = 0.6f;             // share of its life after which it fades
    float light = 0;                   // 1: added to what lies below
    bool stays = false;

    Particles() { takesTouches = false; }
    void Play();  // again from the start
    void Stop() { _time = 1e9f; }  // those in the air fly on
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
    bool IsEmitting() const { return duration < 0 ? _time < 1e9f : _time < duration; }
    void Emit();

    std::vector<Particle> _particles;
    FreeRandom _random;
    float _time = 0, _due = 0;
};
