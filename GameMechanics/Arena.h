#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>
#include <vector>

// Memory for everything that one run of a level creates; it is freed together with the arena. A solver calls GetMark() before a move and
// RestoreMark() after undoing it, so a long search needs no more memory than its longest sequence of moves.
class Arena {
public:
    struct Mark {
        size_t chunk = 0, used = 0, objects = 0;
    };

    Arena() = default;
    Arena(const Arena&) = delete;
    ~Arena() { RestoreMark({}); }

    template <class T, class... Args>
    T& Make(Args&&... args) {
        static_assert(sizeof(T) <= ChunkSize && alignof(T) <= alignof(std::max_align_t), "an object must fit into a chunk");
        void* memory = Allocate(sizeof(T), alignof(T));
        T* made = new (memory) T(std::forward<Args>(args)...);
        if constexpr (!std::is_trivially_destructible_v<T>)
            _objects.push_back({made, [](void* object) { static_cast<T*>(object)->~T(); }});
        return *made;
    }

    Mark GetMark() const { return {_chunk, _used, _objects.size()}; }

    // Destroys everything that was created after the mark, the newest object first.
    void RestoreMark(Mark mark) {
        while (_objects.size() > mark.objects) {
            auto object = _objects.back();
            _objects.pop_back();
            object.destroy(object.memory);
        }
        _chunk = mark.chunk;
        _used = mark.used;
    }

private:
    static constexpr size_t ChunkSize = 64 * 1024;

    struct Object {
        void* memory;
        void (*destroy)(void*);
    };

    // Continues in the next chunk if the object doesn't fit into this one. Every object fits into an empty chunk: Make() checks its size.
    void* Allocate(size_t size, size_t alignment) {
        size_t start = (_used + alignment - 1) & ~(alignment - 1);  // rounded up
        if (_chunks.empty() || start + size > ChunkSize) {
            if (!_chunks.empty())
                ++_chunk;
            if (_chunk == _chunks.size())  // otherwise, RestoreMark() has kept the next chunk
                _chunks.push_back(std::unique_ptr<std::byte[]>(new std::byte[ChunkSize]));
            start = 0;
        }

        _used = start + size;
        return _chunks[_chunk].get() + start;
    }

    std::vector<std::unique_ptr<std::byte[]>> _chunks;
    std::vector<Object> _objects;
    size_t _chunk = 0;
    size_t _used = 0;
};
