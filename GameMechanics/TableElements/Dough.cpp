#include "GameMechanics/TableElements/Dough.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Deal/SeedSort.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/DoughAction.h"

Dough::Dough(SolitaireEngine& engine, DoughSettings& settings)
    : TableElement(engine, settings),
      SettingsInfo(settings),
      Counter(settings.Retreats) {
    SetReacts(true);
    SetReportsInTable();
}

bool Dough::ReportInTable() const {
    for (auto* card : MyCards)
        if (card->InTable())
            return true;
    return false;
}

bool Dough::RectContainsElement(TableElement& element) {
    return GetRotatedRect().Contains(element.GetPosition().Flat(), SettingsInfo.RotationInRadians());
}

void Dough::AddCard(Card& card) {
    MyCards.push_back(&card);
    std::erase_if(_originalCardPositions, [&](const Home& home) { return home.id == card.Id; });
    _originalCardPositions.push_back({card.Id, card.GetPosition()});
}

void Dough::OnInitialized() { UpdateSiblingIndex(); }

// Cards at one depth are drawn in a random order, from a generator of the dough's own.
void Dough::UpdateSiblingIndex() {
    struct Layered {
        Card* card;
        int depth;
    };
    struct Layer {
        int depth;
        List<Card*, 8> cards;
    };
    std::vector<Layered> layered;
    List<TableElement*> others;
    int doughs = 0;
    for (auto* element : Controller.TableController.AllTableElements()) {
        if (element->Type() == TableElementType::Dough) {
            ++doughs;
            if (element == this)
                _doughIndex = doughs;
        } else if (RectContainsElement(*element)) {
            if (auto* card = element->AsCard()) {
                AddCard(*card);
                layered.push_back({card, CardUtil::GetBlockedDepth(Controller, *card)});
            } else {
                others.push_back(element);
            }
        }
    }
    for (auto* element : others)
        element->CardIndex += _doughIndex * 100 + 102 + static_cast<int>(MyCards.size());
    if (layered.empty())
        return;
    SeedSort(layered, [](const Layered& a, const Layered& b) { return b.depth - a.depth; });
    int deepest = layered.front().depth;
    std::vector<Layer> layers;
    for (auto& entry : layered) {
        if (layers.empty() || layers.back().depth != deepest - entry.depth)
            layers.push_back({deepest - entry.depth, {}});
        layers.back().cards.push_back(entry.card);
    }
    SeedSort(layers, [](const Layer& a, const Layer& b) { return b.depth - a.depth; });
    CardRandomnessProvider random(Controller.LevelConfig().Seed);
    int index = _doughIndex * 100 + 102;
    for (auto& layer : layers) {
        random.Shuffle(layer.cards);
        for (auto* card : layer.cards)
            card->CardIndex = index++;
    }
    SeedSort(MyCards, [](Card* a, Card* b) { return a->CardIndex - b->CardIndex; });
}

void Dough::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (!owner.IsUserTriggeredAction() || owner.IsChildAction())
        return;
    actions.push_back(&Controller.Make<DoughAction>(*this));
    owner.HasShufflingCards = true;
}

void Dough::OnPlay() {
    if (Counter != 0) {
        --Counter;
        RetreatSize += SettingsInfo.RetreatSize;
    } else {
        Counter = SettingsInfo.Retreats;
        RetreatSize = 0;
    }
}

Vector3 Dough::CalculateCardPosition(Card& card) const {
    Vector3 home = card.GetPosition();
    for (auto& entry : _originalCardPositions)
        if (entry.id == card.Id)
            home = entry.position;
    if (RetreatSize == 0)
        return home;
    auto position = card.GetPosition();
    float step = SettingsInfo.RetreatSize;
    if (SettingsInfo.Orientation == DoughOrientation::Horizontal)
        position.x += home.x > GetPosition().x ? -step : step;
    else
        position.y += home.y > GetPosition().y ? -step : step;
    return position;
}

Vector2 Dough::GetSizeDiff() const {
    return SettingsInfo.Orientation == DoughOrientation::Vertical ? Vector2{0, -RetreatSize} : Vector2{-RetreatSize, 0};
}

void Dough::OnCardSpawned(Card& card, BaseUserAction&) {
    if (MyCards.Contains(&card) || !RectContainsElement(card))
        return;
    AddCard(card);
    card.CardIndex += _doughIndex * 100 + 101;
}

void Dough::OnCardDeSpawned(Card& card, BaseUserAction&) { MyCards.Remove(&card); }
