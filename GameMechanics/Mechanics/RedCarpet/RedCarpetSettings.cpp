#include "GameMechanics/Mechanics/RedCarpet/RedCarpetSettings.h"

#include "GameMechanics/Data/LevelSettings.h"

#include <algorithm>
#include <cmath>

std::string RedCarpetSettings::Validate(const LevelSettingsInput& level) const {
    if (auto message = TableElementSettings::Validate(level); !message.empty())
        return message;
    if (Conditions.empty())
        return "Red carpet does not have any conditions!";
    List<int32_t, 16> blocked;
    for (auto& condition : Conditions)
        for (int32_t id : condition.BlockedBy)
            blocked.push_back(id);
    for (auto& element : level.Board.allTableObjects) {
        auto& above = element->BlockedBy;
        if (std::count(above.begin(), above.end(), Id) != std::count(blocked.begin(), blocked.end(), element->Id))
            return "Red carpet and the cards below it do not agree, please re-save it.";
        while (blocked.Remove(element->Id)) {
        }
    }
    return blocked.empty() ? "" : "Red carpet blocks a card that does not exist!";
}

// Changes only the scale, because AddCovers() calculates the size from the conditions.
void RedCarpetSettings::MoveTo(const Place& place) {
    if (Size.x > 0 && place.size.x > 0)
        scale.x = scale.y = scale.x * place.size.x / Size.x;
    TableElementSettings::MoveTo(place);
}

float RedCarpetSettings::WidthOf(size_t conditions) const {
    return static_cast<float>(leftPadding + rightPadding) + static_cast<float>(conditions) * (TileWidth + conditionSpacing);
}

void RedCarpetSettings::AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) {
    BlockedBy.clear();
    float full = WidthOf(Conditions.size());
    Size = {full * scale.x, Height * scale.y};
    for (size_t met = 0; met < Conditions.size(); ++met) {
        auto& condition = Conditions[met];
        condition.BlockedBy.clear();
        float width = WidthOf(Conditions.size() - met), toTheRight = (full - width) * scale.x / 2, angle = RotationInRadians();
        auto centre = position + Vector3{toTheRight * std::cos(angle), toTheRight * std::sin(angle)};
        auto left = RotatedRect::Around(centre, {width * scale.x - 2 * OverlapTolerance, Size.y - 2 * OverlapTolerance}, angle);
        for (size_t i = 0; i < cards.size(); ++i) {
            auto& card = *cards[i];
            if (!left.Intersects(card.GetRect(OverlapTolerance)))
                continue;
            if (i < cardsBelow) {
                condition.BlockedBy.push_back(card.Id);
                card.BlockedBy.push_back(Id);
            } else if (!BlockedBy.Contains(card.Id)) {
                BlockedBy.push_back(card.Id);
            }
        }
    }
}
