/*
 * Turns game values such as suits, ranks, filters and difficulties into sprite names and colours.
 * Colours and gradients are looked up in the lists of the settings, while most sprite names are
 * fixed or put together from a number. Values without a match end in a fallback, except for a
 * missing difficulty colour or a rank out of range, which throw.
 */
#include "Settings/VisualSettings.h"

#include "Records/Guilds/GuildInfo.h"
#include "Utility/Log.h"
#include "Utility/Random/Random.h"

#include <array>
#include <stdexcept>

// Garden League levels share one colour, so their difficulty doesn't need an entry in
// DifficultyPatterns.
Colour VisualSettings::GetPatternColor(LevelDifficulty difficulty, bool isGardenLeague) const {
    if (isGardenLeague)
        return GardenLeagueColorPattern;
    for (auto& pattern : DifficultyPatterns)
        if (pattern.LevelDifficulty == difficulty)
            return pattern.Color;
    throw std::runtime_error(Compose("no colour for the pattern of ", NameOf(difficulty), " levels"));
}

// The pointer leads into UserBadgeGradients, so it is valid only as long as that list isn't
// changed.
const ColourGradient* VisualSettings::GetUserBadgeGradient(int32_t badgeId) const {
    for (auto& known : UserBadgeGradients)
        if (known.UserBadgeId == badgeId)
            return &known.gradient;
    return nullptr;
}

std::string VisualSettings::GetRandomEmblem() const { return GetEmblemSpriteName(FreeRandom().Range(1, totalEmblemsCount)); }

// Returns the sprite for the emblem that a team has chosen. The server stores its name, so an unknown name gives an empty emblem.
std::string VisualSettings::GetGuildEmblem(std::string_view logo) const {
    // Ids count from 1 and include the total: with 9 emblems, "emblem_9" is found, but "emblem_10"
    // isn't.
    for (int32_t id = 1; id <= totalEmblemsCount; ++id) {
        auto emblem = GetEmblemSpriteName(id);
        if (emblem == logo)
            return emblem;
    }
    return "emblem_empty";
}

const char* VisualSettings::GetGuildActivityColor(int32_t activity) {
    switch (activity) {
    case GuildActivityType::Low: return "indicator_low";
    case GuildActivityType::Medium: return "indicator_medium";
    // Any number other than Low and Medium counts as high.
    default: return "indicator_high";
    }
}

// Creates the names only once, because a long level asks for them thousands of times.
const std::string& VisualSettings::GetCardNumberName(CardRankInfo card) {
    // The table lives until the program ends, so callers may keep the returned reference. The
    // first index is 0 for black and 1 for red, the second is the rank.
    static const auto names = [] {
        std::array<std::array<std::string, SuitHelper::MaxCardValue + 1>, 2> names;
        for (int rank = 0; rank <= SuitHelper::MaxCardValue; ++rank) {
            names[0][rank] = Compose("num_", rank, "_black_face_1");
            names[1][rank] = Compose("num_", rank, "_red_face_1");
        }
        return names;
    }();

    bool isRed = card.CardSuit == CardSuit::Diamonds || card.CardSuit == CardSuit::Hearts;
    auto& namesOfColor = names[isRed ? 1 : 0];
    // A negative rank becomes a huge index in the cast, so at() throws for it just as for one
    // above MaxCardValue.
    return namesOfColor.at(static_cast<size_t>(card.Rank));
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

// Returns the sprite for a condition on a card, for example "only red cards".
const char* VisualSettings::GetConditionImageName(const CardFilter& filter) {
    // The suit goes first; the colour decides only if the filter isn't for a suit.
    if (filter.IsSuitFilter()) {
        switch (filter.TargetSuit) {
        case CardSuit::Diamonds: return "wrap_diamonds";
        case CardSuit::Clubs: return "wrap_clubs";
        case CardSuit::Hearts: return "wrap_hearts";
        case CardSuit::Spades: return "wrap_spades";
        }
    }

    switch (filter.TargetColor) {
    case CardColor::Red: return "wrap_condition_red";
    case CardColor::Black: return "wrap_condition_black";
    case CardColor::Mixed: return "wrap_condition_mixed";
    }
    return "";
}

// Tests for a colour, then for a rank, and takes the rest as a suit. Rank 7 gives "block_7", and
// Hearts give "sem_heart_face_1".
std::string VisualSettings::GetBallImageName(const CardFilter& filter) {
    if (filter.IsColorFilter())
        return filter.TargetColor == CardColor::Black ? "block_black" : "block_red";
    return filter.IsRankFilter() ? Compose("block_", filter.TargetRank) : Compose("sem_", GetSuitImageName(filter.TargetSuit));
}
