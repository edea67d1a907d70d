#include "Utility/Trackable.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace {
// The current generation of each slot. The chunks are never moved or freed, so any thread can read them without a lock.
constexpr uint32_t ChunkSize = 4096;
constexpr uint32_t ChunkCount = 4096;
std::atomic<std::atomic<uint32_t>*> chunks[ChunkCount];

struct FreeSlots {
    std::mutex lock;
    std::vector<uint32_t> slots;
    uint32_t nextNewSlot = 1;  // slot 0 is never used: it means "no object"
};

// Never destroyed, because Trackable objects may be destroyed later than any other static object.
FreeSlots& Free() {
    static auto& free = *new FreeSlots;
    return free;
}

std::atomic<uint32_t>& GenerationAt(uint32_t slot) { return chunks[slot / ChunkSize].load(std::memory_order_acquire)[slot % ChunkSize]; }
}  // namespace

bool Life::IsOver() const { return slot == 0 || GenerationAt(slot).load(std::memory_order_relaxed) != generation; }

// Gives the object a slot of its own. Refs to the object compare the generation of this slot, which changes when the object is destroyed.
Trackable::Trackable() {
    auto& free = Free();
    std::lock_guard lock(free.lock);
    if (free.slots.empty()) {
        uint32_t slot = free.nextNewSlot++;
        if (slot / ChunkSize >= ChunkCount)
            throw std::length_error("too many living objects");
        auto& chunk = chunks[slot / ChunkSize];
        if (!chunk.load(std::memory_order_relaxed))
            chunk.store(new std::atomic<uint32_t>[ChunkSize](), std::memory_order_release);
        _life.slot = slot;
    } else {
        _life.slot = free.slots.back();
        free.slots.pop_back();
    }
    _life.generation = GenerationAt(_life.slot).load(std::memory_order_relaxed);
}

void Trackable::EndLife() {
    if (_life.IsOver())
        return;

    auto& free = Free();
    std::lock_guard lock(free.lock);
    GenerationAt(_life.slot).fetch_add(1, std::memory_order_relaxed);  // makes IsOver() true for this life
    free.slots.push_back(_life.slot);
}

void ThrowEmptyRef() { throw EmptyRefError("an empty Ref was used: its object has been destroyed, or it was never set"); }

Trackable& PermanentOwner() {
    struct Owner : Trackable {};
    static auto& owner = *new Owner;
    return owner;
}
