#include "Engine/Scene/World.h"
#include "Engine/Tweens/Tween.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <new>

// What a frame costs without drawing: 2,000 objects of which some move, 500 running tweens, 100 waiting routines.

namespace {
long allocations = 0;

struct Idler : Component {
    Routine Wait() {
        while (true)
            co_await Seconds(0.5);
    }
};
}  // namespace

void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

int main() {
    World world;
    std::vector<Ref<SceneObject>> objects;
    for (int i = 0; i < 2000; ++i) {
        auto object = SceneObject::Create("object", i % 10 ? objects[i / 10 * 10] : nullptr);
        if (i % 20 == 0) {
            auto idler = object->Add<Idler>();
            idler->StartRoutine(idler->Wait());
        }
        objects.push_back(object);
    }
    for (int i = 0; i < 500; ++i)
        Tween::LocalMove(objects[i * 4], {100, 100}, 1).Loop(-1, LoopKind::Yoyo);
    for (int i = 0; i < 200; ++i)
        world.Step(0.016f);

    constexpr int Frames = 2000;
    long before = allocations;
    auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < Frames; ++i)
        world.Step(0.016f);
    std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
    std::printf("a frame of 2000 objects and 500 tweens: %.1f us, %.2f allocations\n", time.count() / Frames,
                static_cast<double>(allocations - before) / Frames);
}
