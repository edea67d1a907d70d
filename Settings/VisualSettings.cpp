#include "Settings/VisualSettings.h"

#include "Utility/Log.h"

#include <array>

// Made once: a long level asks thousands of times.
const std::string& VisualSettings::GetCardNumberName(CardRankInfo card) {
    static const auto names = [] {
        std::array<std::array<std::string, SuitHelper::MaxCardValue + 1>, 2> names;
        for (int rank = 0; rank <= SuitHelper::MaxCardValue; ++rank) {
            names[0][rank] = Compose("num_", rank, "_black_face_1");
            names[1][rank] = Compose("num_", rank, "_red_face_1");
        }
        return names;
    }();
    bool isRed = card.CardSuit == CardSuit::Diamonds || card.CardSuit == CardSuit::Hearts;
    return names[isRed].at(static_cast<size_t>(card.Rank));
}

const char* VisualSettings::GetSuitImageName(CardSuit suit) {
    switch (suit) {
    case CardSuit::Diamonds: return "diamonds_face_1";
    case CardSuit::Clubs: return "clubs_face_1";
    case CardSuit::Hearts: return "heart_face_1";
    case CardSuit::Spades: return "spades_face_1";
    }
    return "";
}
