#include "Engine/Particles/Particles.h"

#include "Engine/Frame/Time.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/SpriteShape.h"
#include "Engine/Templates/ComponentTable.h"

#include <cmath>
#include <numbers>

COMPONENT(Particles, Graphic, sprites, count, rate, duration, lifetime, speed, direction, gravity, drag, area, size, endSize, turn, spin,
          gradient, fadeFrom, light, stays, Play, Stop)

void Particles::Play() {
    _time = 0;
    _particlesDue = 0;
    for (int i = 0; i < count; ++i)
        Emit();
}

// Creates a particle with random values. Each value has its own range in the template.
void Particles::Emit() {
    constexpr size_t MaxParticles = 2000;
    if (sprites.empty() || _particles.size() >= MaxParticles)
        return;

    auto spriteNumber = static_cast<size_t>(_random.Range(0, static_cast<int>(sprites.size())));
    auto* sprite = AtlasImage::GetSprite("", sprites[spriteNumber]);
    if (!sprite)
        return;

    float angle = direction.Draw(_random) * std::numbers::pi_v<float> / 180;
    auto drawOffset = [&](float width) { return width * (static_cast<float>(_random.NextDouble()) - 0.5f); };
    _particles.push_back({.sprite = sprite,
                          .position = {drawOffset(area.x), drawOffset(area.y)},
                          .speed = Vector2{std::cos(angle), std::sin(angle)} * speed.Draw(_random),
                          .size = size.Draw(_random),
                          .turn = turn.Draw(_random),
                          .spin = spin.Draw(_random),
                          .age = 0,
                          .lifetime = std::max(0.01f, lifetime.Draw(_random))});
}

// Creates new particles, moves the existing ones, and removes those whose lifetime is over. After the last one, destroys the object, unless
// `stays` is set.
void Particles::OnUpdate() {
    float seconds = Time::Delta();
    if (IsEmitting() && rate > 0) {
        _particlesDue += rate * seconds;
        while (_particlesDue >= 1) {
            Emit();
            --_particlesDue;
        }
    }
    _time += seconds;

    for (auto& particle : _particles) {
        particle.age += seconds;
        particle.speed = particle.speed * std::max(0.0f, 1 - drag * seconds);
        particle.speed.y -= gravity * seconds;
        particle.position += particle.speed * seconds;
        particle.turn += particle.spin * seconds;
    }
    std::erase_if(_particles, [](auto& particle) { return particle.age >= particle.lifetime; });

    if (!stays && !IsPlaying())
        Object().Destroy();
}

// Draws each particle with the size, colour and alpha for its age.
void Particles::OnDraw(DrawList& list, float alpha) {
    auto place = Place();
    for (auto& particle : _particles) {
        float progress = particle.age / particle.lifetime;
        float ownAlpha = progress <= fadeFrom ? 1 : (1 - progress) / (1 - fadeFrom);
        float scale = particle.size * (1 + (endSize - 1) * progress);
        auto halfSize = particle.sprite->size * (0.5f * scale);

        float angle = particle.turn * std::numbers::pi_v<float> / 180;
        float cosine = std::cos(angle), sine = std::sin(angle);
        Placement ownPlace{place(particle.position), place.x * cosine + place.y * sine, place.y * cosine - place.x * sine};
        // `light` says how much a particle brightens the background instead of covering it.
        uint32_t ownColour = PackColour(colour * gradient.At(progress), alpha * ownAlpha, light);
        SpriteShape(list, *particle.sprite, ownPlace, ownColour).AddSimple({-halfSize, halfSize});
    }
}
