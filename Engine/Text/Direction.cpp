#include "Engine/Text/Direction.h"

#include <algorithm>
#include <numeric>

namespace {
enum class Kind : uint8_t { Left, Right, Number, Neutral };

Kind KindOf(uint32_t code) {
    if (code >= '0' && code <= '9')
        return Kind::Number;
    if ((code >= 0x590 && code <= 0x8FF) || (code >= 0xFB1D && code <= 0xFDFF) || (code >= 0xFE70 && code <= 0xFEFF))
        return (code >= 0x660 && code <= 0x669) || (code >= 0x6F0 && code <= 0x6F9) ? Kind::Number : Kind::Right;
    bool isLetter = (code >= 'A' && code <= 'Z') || (code >= 'a' && code <= 'z') || (code >= 0xC0 && code != 0xD7 && code != 0xF7);
    bool isSign = code >= 0x2000 && code <= 0x2BFF;
    return isLetter && !isSign ? Kind::Left : Kind::Neutral;
}
}  // namespace

Directions FindDirections(const StyledText& text) {
    Directions directions;
    directions.resize(text.size());
    if (std::none_of(text.begin(), text.end(), [](auto& character) { return KindOf(character.code) == Kind::Right; }))
        return directions;

    for (size_t from = 0; from < text.size();) {
        size_t to = from;
        while (to < text.size() && text[to].code != '\n')
            ++to;
        auto first = std::find_if(text.begin() + from, text.begin() + to, [](auto& c) { return KindOf(c.code) <= Kind::Right; });
        uint8_t base = first != text.begin() + to && KindOf(first->code) == Kind::Right;

        auto last = base ? Kind::Right : Kind::Left;
        size_t neutrals = from;  // signs and spaces that wait for what comes behind them
        uint8_t before = base;
        for (size_t i = from; i < to; ++i) {
            auto kind = KindOf(text[i].code);
            if (kind == Kind::Neutral)
                continue;
            if (kind != Kind::Number)
                last = kind;
            uint8_t direction = kind == Kind::Right ? 1 : last == Kind::Right || base ? 2 : 0;
            bool isInside = before == direction || (before > 0 && direction > 0 && last == Kind::Right);
            std::fill(directions.begin() + neutrals, directions.begin() + i, isInside ? std::min(before, direction) : base);
            directions[i] = direction;
            before = direction;
            neutrals = i + 1;
        }
        std::fill(directions.begin() + neutrals, directions.begin() + to, base);
        from = to + 1;
    }
    return directions;
}

List<size_t, ShortText> OrderAsSeen(const Directions& directions) {
    List<size_t, ShortText> order;
    order.resize(directions.size());
    std::iota(order.begin(), order.end(), 0);
    uint8_t highest = directions.empty() ? 0 : *std::max_element(directions.begin(), directions.end());
    for (uint8_t level = highest; level > 0; --level)
        for (size_t from = 0; from < order.size();) {
            size_t to = from;
            while (to < order.size() && directions[order[to]] >= level)
                ++to;
            std::reverse(order.begin() + from, order.begin() + to);
            from = to + 1;
        }
    return order;
}
