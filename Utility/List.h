/*
 * Keeps entries in one block, which is either the array inside the object or memory from operator
 * new. _data points to the block in use, and comparing it with InsideData() tells which one it is,
 * so that only allocated memory is freed. The first _size places hold living entries; the rest is
 * raw memory. When reserve has to grow the list, it moves the entries, and earlier pointers and
 * iterators become invalid.
 */
#pragma once

#include <cstddef>
#include <cstring>
#include <initializer_list>
#include <new>
#include <type_traits>
#include <utility>

[[noreturn]] void ThrowNoEntry(size_t index, size_t size);

// A replacement for std::vector that stores its first `Inside` entries inside the object. Most lists of the game are short, and the level
// rules create thousands of them a second, so this avoids most allocations.
template <class T, size_t Inside = 4>
class List {
public:
    using value_type = T;
    using iterator = T*;
    using const_iterator = const T*;

    List() = default;
    List(std::initializer_list<T> entries) : List(entries.begin(), entries.end()) {}
    template <class Iterator>
        requires(!std::is_integral_v<Iterator>)
    List(Iterator first, Iterator last) {
        for (; first != last; ++first)
            push_back(*first);
    }
    List(const List& other) : List(other.begin(), other.end()) {}
    // The field initializers have already made this list empty with its inside block, as MoveFrom
    // requires.
    List(List&& other) noexcept { MoveFrom(other); }
    List& operator=(const List& other) {
        if (this != &other) {
            // Keeps the present block and reserves once, so copying into a list that is large
            // enough allocates no new block.
            clear();
            reserve(other.size());
            for (auto& entry : other)
                push_back(entry);
        }
        return *this;
    }
    List& operator=(List&& other) noexcept {
        if (this != &other) {
            // Brings this list into the state that MoveFrom needs. Without the test above, a
            // self-move would destroy the entries here.
            Free();
            MoveFrom(other);
        }
        return *this;
    }
    ~List() { Free(); }

    T* begin() { return _data; }
    T* end() { return _data + _size; }
    const T* begin() const { return _data; }
    const T* end() const { return _data + _size; }
    T* data() { return _data; }
    const T* data() const { return _data; }
    size_t size() const { return _size; }
    bool empty() const { return _size == 0; }
    T& operator[](size_t index) { return _data[index]; }
    const T& operator[](size_t index) const { return _data[index]; }
    T& at(size_t index) {
        if (index >= _size)
            ThrowNoEntry(index, _size);
        return _data[index];
    }
    const T& at(size_t index) const { return const_cast<List*>(this)->at(index); }
    T& front() { return _data[0]; }
    T& back() { return _data[_size - 1]; }
    const T& front() const { return _data[0]; }
    const T& back() const { return _data[_size - 1]; }

    // Takes a copy, so list.push_back(list[0]) works even if growing frees the old block.
    void push_back(T entry) { emplace_back(std::move(entry)); }
    template <class... Args>
    T& emplace_back(Args&&... args) {
        if (_size == _capacity)
            reserve(_capacity * 2);
        return *new (_data + _size++) T(std::forward<Args>(args)...);
    }
    void pop_back() { _data[--_size].~T(); }
    T* insert(const T* place, T entry) {
        // The index is computed first, because push_back may move the entries and make `place`
        // invalid.
        size_t index = place - _data;
        push_back(std::move(entry));
        // Swaps the new entry down to its place: x at index 1 of a, b, c goes from a, b, c, x over
        // a, b, x, c to a, x, b, c.
        for (size_t i = _size - 1; i > index; --i)
            std::swap(_data[i], _data[i - 1]);
        return _data + index;
    }
    T* erase(const T* place) { return erase(place, place + 1); }
    T* erase(const T* first, const T* last) {
        T* to = _data + (first - _data);
        // Moves the later entries down over the gap; the loop below destroys what is left over at
        // the end.
        for (T* from = _data + (last - _data); from != end(); ++from, ++to)
            *to = std::move(*from);
        while (end() != to)
            pop_back();
        return _data + (first - _data);
    }
    void clear() {
        while (_size)
            pop_back();
    }
    void resize(size_t size) {
        while (_size > size)
            pop_back();
        reserve(size);
        while (_size < size)
            emplace_back();
    }
    void reserve(size_t capacity) {
        // Never shrinks, so clear and resize keep the block.
        if (capacity <= _capacity)
            return;
        T* data = Allocate(capacity);
        // MoveTo also destroys the old entries, so the old block can be freed as raw memory.
        MoveTo(data);
        if (_data != InsideData())
            ::operator delete(_data);
        _data = data;
        _capacity = capacity;
    }

    bool Contains(const T& entry) const { return IndexOf(entry) >= 0; }
    int IndexOf(const T& entry) const {
        for (size_t i = 0; i < _size; ++i)
            if (_data[i] == entry)
                return static_cast<int>(i);
        return -1;
    }
    // Removes the first equal entry and keeps the order of the others. Returns false if there is none.
    bool Remove(const T& entry) {
        int index = IndexOf(entry);
        if (index < 0)
            return false;
        erase(_data + index);
        return true;
    }

    friend bool operator==(const List& a, const List& b) {
        if (a._size != b._size)
            return false;
        for (size_t i = 0; i < a._size; ++i)
            if (!(a._data[i] == b._data[i]))
                return false;
        return true;
    }

private:
    T* InsideData() { return reinterpret_cast<T*>(_inside); }

    static T* Allocate(size_t capacity) { return static_cast<T*>(::operator new(capacity * sizeof(T))); }

    void MoveTo(T* data) {
        // Such types can be copied as bytes and need no destructor call.
        if constexpr (std::is_trivially_copyable_v<T>) {
            if (_size)
                std::memcpy(static_cast<void*>(data), _data, _size * sizeof(T));
        } else {
            for (size_t i = 0; i < _size; ++i) {
                new (data + i) T(std::move(_data[i]));
                _data[i].~T();
            }
        }
    }

    // Moves the entries of the other list to this one. This list must be empty and own no memory outside the object.
    void MoveFrom(List& other) {
        // Entries inside the other object can't be taken over by pointer, so they are moved one by
        // one. An outside block just changes its owner, and the other list returns to its inside
        // block, so that it doesn't free this one.
        if (other._data == other.InsideData()) {
            other.MoveTo(InsideData());
            _size = std::exchange(other._size, 0);
        } else {
            _data = std::exchange(other._data, other.InsideData());
            _size = std::exchange(other._size, 0);
            _capacity = std::exchange(other._capacity, Inside);
        }
    }

    // Leaves an empty list that can be used again.
    void Free() {
        clear();
        if (_data != InsideData())
            ::operator delete(_data);
        _data = InsideData();
        _capacity = Inside;
    }

    T* _data = InsideData();
    size_t _size = 0;
    size_t _capacity = Inside;
    // Raw bytes instead of a T array, so that no entry is constructed before it is added.
    alignas(T) unsigned char _inside[Inside * sizeof(T)];
};
