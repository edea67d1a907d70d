#pragma once

#include "Model/UserData.h"

#include <optional>
#include <string>
#include <vector>

// How far a player has come somewhere, which no end of the game may change. A feature says it beside its visit, with its part of
// the document and what of it counts:
//
//     PROGRESS(HiddenGarden, data.Get<std::optional<HiddenGardenState>>(), Compose(state.CurrentTableNum))
//
struct Progress {
    static constexpr int64_t NoEvent = -1;
    int64_t event = NoEvent;  // its id: another one begins anew
    std::string state;  // empty: nothing counts now

    // What the game has made of a document with which it began. The server may have ended an event and begun another.
    static std::vector<std::string> FindFaults(const UserData& before, const UserData& now);

    using Describe = std::optional<Progress> (*)(const UserData& data);
    static bool Enter(const char* name, Describe describe);

    template <class State, class Text>
    static std::optional<Progress> Of(const State& state, Text text) {
        return Progress{NoEvent, text(state)};
    }
    template <class State, class Text>
    static std::optional<Progress> Of(const std::optional<State>& state, Text text) {
        return state ? std::optional(Progress{IdOf(*state), text(*state)}) : std::nullopt;
    }

private:
    template <class State>
    static int64_t IdOf(const State& state) {
        if constexpr (requires { state.id; })
            return state.id;
        else if constexpr (requires { state.Id; })
            return state.Id;
        else
            return state.endTimestamp;
    }
};

#define PROGRESS(name, part, ...)                         \
    static const bool isProgress##name = Progress::Enter( \
        #name, [](const UserData& data) { return Progress::Of(part, [&](auto& state) -> std::string { return __VA_ARGS__; }); });
