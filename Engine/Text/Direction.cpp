#include "Engine/Text/Direction.h"

#include <fribidi/fribidi.h>

#include <algorithm>
#include <new>
#include <numeric>

static_assert(sizeof(FriBidiLevel) == sizeof(int8_t));

namespace {
// Ignores control characters that change the direction: a player's name must not turn the sentence around it.
FriBidiCharType TypeOf(uint32_t code) {
    auto type = fribidi_get_bidi_type(code);
    return FRIBIDI_IS_EXPLICIT(type) || FRIBIDI_IS_ISOLATE(type) ? FRIBIDI_TYPE_BN : type;
}
}  // namespace

// Finds the reading direction of each character, line by line. Most texts are completely left to right: then all directions are 0.
Directions FindDirections(const StyledText& text) {
    Directions directions;
    directions.resize(text.size());
    bool hasRightToLeft = std::any_of(text.begin(), text.end(), [](auto& character) { return FRIBIDI_IS_RTL(TypeOf(character.code)); });
    if (!hasRightToLeft)
        return directions;

    size_t lineStart = 0;
    while (lineStart < text.size()) {
        List<FriBidiChar, ShortTextLength> codes;
        List<FriBidiCharType, ShortTextLength> types;
        for (size_t i = lineStart; i < text.size() && text[i].code != '\n'; ++i) {
            codes.push_back(text[i].code);
            types.push_back(TypeOf(text[i].code));
        }

        auto count = static_cast<FriBidiStrIndex>(codes.size());
        List<FriBidiBracketType, ShortTextLength> brackets;
        brackets.resize(codes.size());
        fribidi_get_bracket_types(codes.data(), count, types.data(), brackets.data());
        FriBidiParType paragraph = FRIBIDI_PAR_ON;  // takes the direction of the first letter
        auto* levels = directions.data() + lineStart;
        if (count > 0 && !fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &paragraph, levels))
            throw std::bad_alloc();

        lineStart += codes.size() + 1;
    }
    return directions;
}

// Returns the indices of a row's characters as they appear from left to right.
List<int, ShortTextLength> FindVisualOrder(Directions directions) {
    List<int, ShortTextLength> order;
    order.resize(directions.size());
    std::iota(order.begin(), order.end(), 0);
    bool isLeftToRight = std::all_of(directions.begin(), directions.end(), [](int8_t direction) { return direction == 0; });
    if (isLeftToRight)
        return order;

    // Treat all characters alike. Only spaces at the end of a row would need their real type, and they have been removed already.
    List<FriBidiCharType, ShortTextLength> types;
    types.resize(directions.size());
    std::fill(types.begin(), types.end(), FRIBIDI_TYPE_ON);
    // Marks, such as accents, need no special treatment here, because HarfBuzz has already placed them at their letters.
    constexpr FriBidiFlags Flags = FRIBIDI_FLAGS_DEFAULT & ~FRIBIDI_FLAG_REORDER_NSM;
    if (!fribidi_reorder_line(Flags, types.data(), static_cast<FriBidiStrIndex>(types.size()), 0, FRIBIDI_PAR_LTR, directions.data(),
                              nullptr, order.data()))
        throw std::bad_alloc();
    return order;
}
