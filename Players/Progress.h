#pragma once

#include "Model/UserData.h"

#include <optional>
#include <string>
#include <vector>

// The progress of a player in one feature, which must survive every way in which the game can end. Tools compare it before and after a
// restart. A feature registers its progress in its file XVisit.cpp, with its part of the player's document and a text that describes the
// progress:
//
//     PROGRESS(HiddenGarden, data.Get<std::optional<HiddenGardenState>>(), Compose(state.CurrentTableNum))
//
struct Progress {
    static constexpr int64_t NoEvent = -1;
    int64_t event = NoEvent;  // id of the event, because a new event starts from the beginning; NoEvent for everything else
    std::string state;  // empty if there is nothing to compare at the moment

    // Compares the document that was saved last (`before`) with the document that the game has loaded after the restart (`now`). Returns a
    // description of each difference that is a mistake. It is no mistake if a new event has replaced an old one, because the server may
    // have started it.
    static std::vector<std::string> FindFaults(const UserData& before, const UserData& now);

    using Describe = std::optional<Progress> (*)(const UserData& data);
    static bool Register(const char* name, Describe describe);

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

#define PROGRESS(name, part, ...)                            \
    static const bool isProgress##name = Progress::Register( \
        #name, [](const UserData& data) { return Progress::Of(part, [&](auto& state) -> std::string { return __VA_ARGS__; }); });
