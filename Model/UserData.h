#pragma once

#include "Utility/Json.h"
#include "Utility/RecordTypes.h"

enum class UserDataOrder;

// One feature's part of the player's document: a record in a header of its own. UserDataOrder.h lists all parts and says how to register
// one. A part that may be missing is a std::optional.
struct UserDataPart {
    std::string_view name;
    const ValueType* type;
    size_t size;
    void (*make)(void* at);
    void (*copy)(void* to, const void* from);
    void (*destroy)(void* at);
    size_t* offset;  // points to OffsetOf<T>: the position of the part in UserData::_parts, in bytes

    static constexpr size_t Nowhere = SIZE_MAX;
    template <class T>
    static inline size_t OffsetOf = Nowhere;

    // Describes a part of type T. Its offset is only known when all parts are registered, so the result points to the variable that will
    // contain it.
    template <class T>
    static UserDataPart Of(std::string_view name) {
        static_assert(alignof(T) <= alignof(std::max_align_t));
        return {name,
                TypeOf<T>(),
                sizeof(T),
                [](void* at) { new (at) T(); },
                [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
                [](void* at) { static_cast<T*>(at)->~T(); },
                &OffsetOf<T>};
    }
    static bool Register(UserDataOrder place, const UserDataPart& part);
};

// The player's document: everything that is saved about a player, as one record and one JSON text. It consists of the parts
// that the models have registered.
struct UserData {
    static inline std::unique_ptr<UserData> Current;  // null until a login has loaded or created it

    UserData();
    UserData(const UserData& other);
    UserData& operator=(const UserData& other);
    ~UserData();

    template <class T>
    T& Get() {
        return *static_cast<T*>(At(UserDataPart::OffsetOf<T>));
    }
    template <class T>
    const T& Get() const {
        return const_cast<UserData*>(this)->Get<T>();
    }

    int32_t UserJourneyLevel() const;  // number of won levels

    // Parts that a newer version of the game has saved. This version doesn't know them, but saves them again, because the player may have
    // updated the game on only one of two devices.
    Json newerParts;

    static constexpr size_t Capacity = 8192;  // bytes for all parts together

    static const RecordTable& Record();

private:
    void* At(size_t offset);  // throws if the type isn't a registered part

    // Memory for all parts. If it is too small for a new part, creating a document throws and says how many bytes are needed.
    alignas(std::max_align_t) char _parts[Capacity];
};
