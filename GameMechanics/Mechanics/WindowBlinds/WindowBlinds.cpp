#include "GameMechanics/Mechanics/WindowBlinds/WindowBlinds.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"
#include "GameMechanics/Mechanics/WindowBlinds/WindowBlindsCardEffect.h"
#include "GameMechanics/TableElements/TableElementFactory.h"

#include <algorithm>

TABLE_ELEMENT(WindowBlinds, WindowBlinds, WindowBlindsSettings)

WindowBlinds::WindowBlinds(SolitaireEngine& engine, WindowBlindsSettings& settings)
    : TableElement(engine, settings),
      SettingsInfo(settings),
      _cycle(settings.CycleSettings),
      _effectSettings(CardEffectSettings::CreateDefaultSettings(CardEffectType::WindowBlinds)) {
    SetReportsInTable();
}

bool WindowBlinds::ReportInTable() const {
    return std::any_of(Covers.begin(), Covers.end(), [](auto* cover) { return cover->MyCard->InTable(); });
}

// Adds an effect to each card behind the blinds, which blocks the card while the blinds are closed.
void WindowBlinds::OnInitialized() {
    _cycle.ChooseStartState(Controller.RandomnessProvider);
    for (int32_t id : SettingsInfo.BlockingCards) {
        auto* card = Controller.TableController.FindCard(id);
        if (!card)
            continue;
        auto& cover = Controller.Make<WindowBlindsCardEffect>(_effectSettings, *card, *this);
        Covers.push_back(&cover);
        card->AddEffect(&cover);
    }

    // Blinds don't turn their cards face down, so remove them from BlockedBy.
    for (auto* element : Controller.TableController.AllTableElements())
        element->GetSettings().BlockedBy.Remove(Id);
}

void WindowBlinds::OnUserAction(BaseUserAction& action) {
    if (!action.IsChildAction() && InTable() && IsOpen())
        _cycle.CountMove(action);
}

void WindowBlinds::OnBuyWildcard(BuyWildcardAction& action) {
    if (IsOpen())
        _cycle.Open(action);
}

// Finds the cards behind the blinds, and the cards that lie on the blinds. The first cardsBelow of the cards are behind them. Despite its
// name, BlockingCards has the ids of the cards behind the blinds.
void WindowBlindsSettings::AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) {
    BlockingCards.clear();
    for (size_t i = 0; i < cards.size(); ++i) {
        if (!GetRect(OverlapTolerance).Intersects(cards[i]->GetRect(OverlapTolerance)))
            continue;
        auto& ids = i < cardsBelow ? BlockingCards : BlockedBy;
        ids.push_back(cards[i]->Id);
    }
}

// Returns a fault for the designer of the level, or an empty text. Despite its name, BlockingCards has the ids of the cards behind the
// blinds.
std::string WindowBlindsSettings::Validate(const LevelSettingsInput& level) const {
    if (Size.x <= 0 || Size.y <= 0)
        return "Size is not valid!";
    if (auto fault = OpenCloseCycle::FindFault(CycleSettings); !fault.empty())
        return fault;
    if (BlockingCards.empty())
        return "Window Blinds is not covering any element!";

    auto& elements = level.Board.allTableObjects;
    for (int32_t id : BlockingCards) {
        bool isCard = std::any_of(elements.begin(), elements.end(),
                                  [&](auto& element) { return element->Id == id && element->ElementType == TableElementType::Card; });
        if (!isCard)
            return "Window Blinds is covering something that is no card!";
    }
    return TableElementSettings::Validate(level);
}
