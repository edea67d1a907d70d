#include "GameMechanics/Data/LevelSettings.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Random/Random.h"

#include <algorithm>
#include <map>

bool BotOutputData::IsBetter(const BotOutputData& a, const BotOutputData& b) {
    if (a.IdealDeckSize != b.IdealDeckSize)
        return a.IdealDeckSize < b.IdealDeckSize;
    if (a.TotalStreaks != b.TotalStreaks)
        return a.TotalStreaks > b.TotalStreaks;
    return a.NextCardIn20 < b.NextCardIn20;
}

// ---- Reading

namespace {
constexpr size_t MostElements = 500;
constexpr size_t MostSeeds = 10000;
constexpr int MostStartCards = 200;

void RefuseWhen(bool isTrue, std::string_view what) {
    if (isTrue)
        throw JsonError(std::string(what));
}

bool IsKnownRank(const CardRankInfo& rank) {
    return rank.Rank >= 1 && rank.Rank <= 13 && rank.CardSuit >= CardSuit::Diamonds && rank.CardSuit <= CardSuit::Spades;
}

// Returns whether the deal would give this rigged card a rank or a suit that doesn't exist.
bool KeepsImpossibleRank(const CardSettingsInfo& card) {
    if (!card.isRigged)
        return false;
    auto rank = card.RiggedCard.value_or(CardRankInfo::None());
    switch (card.RiggedType) {
    case RiggedType::OnlySuit: return !IsKnownRank({1, rank.CardSuit});
    case RiggedType::OnlyRank: return !IsKnownRank({rank.Rank});
    case RiggedType::OnlyColor: return card.riggedColor == CardColor::Mixed && !IsKnownRank(rank);
    case RiggedType::RankConnected:
    case RiggedType::WastePlayable: return false;
    default: return !IsKnownRank(rank);
    }
}

template <class Kind>
std::string NameOrNumber(Kind kind) {
    std::string name(NameOf(kind));
    return name.empty() ? std::to_string(static_cast<int>(kind)) : name;
}

// Checks everything that a level can bring onto the table, including what its cards deal or turn into. Throws if there are too many
// elements, or one that this version of the game doesn't know: a downloaded level may be newer than the game.
class ContentCheck {
public:
    void Look(const TableElementSettings& element) {
        RefuseWhen(++_count > MostElements, "too many elements in a level");
        RefuseWhen(!TableElementFactory::HasKind(element.ElementType), Compose("an unknown element, ", NameOrNumber(element.ElementType)));
        if (element.ElementType != TableElementType::Card)
            return;
        auto& card = static_cast<const CardSettingsInfo&>(element);
        RefuseWhen(!CardFactory::HasKind(card.CardType), Compose("an unknown kind of card, ", NameOrNumber(card.CardType)));
        RefuseWhen(KeepsImpossibleRank(card), "a rigged card with an impossible rank");
        for (auto& effect : card.EffectsList)
            RefuseWhen(!CardEffectFactory::HasKind(effect.EffectType) && !IsMadeByElement(effect.EffectType),
                       Compose("an unknown card effect, ", NameOrNumber(effect.EffectType)));
        for (auto& option : card.RandomCardOptions)
            Look(option);
        if (card.CardDealerOptions)
            for (auto& dealt : card.CardDealerOptions->cards)
                LookAtEntry(dealt);
    }
    void LookAtEntry(const ClonePtr<TableElementSettings>& element) {
        RefuseWhen(!element, "an element of the level is missing");
        Look(*element);
    }

private:
    size_t _count = 0;
};
}  // namespace

void LevelSettings::CheckContent(const TableElementSettings& element) { ContentCheck().Look(element); }

LevelSettings LevelSettings::Read(std::string_view text) {
    auto level = FromJson<LevelSettings>(text);
    auto& board = level.Input.Board;
    auto& seeds = level.Input.Seeds;
    ContentCheck table, deck;
    for (auto& element : board.allTableObjects)
        table.LookAtEntry(element);
    for (auto& card : board.RiggedDeck) {
        deck.Look(card);
        RefuseWhen(card.RiggedCard && !IsKnownRank(*card.RiggedCard), "a card of the deck with an impossible rank");
    }
    for (auto* list : {&seeds.botOutputs, &seeds.m1, &seeds.m2, &seeds.m3, &seeds.scSeeds.m1, &seeds.scSeeds.m2, &seeds.scSeeds.m3}) {
        RefuseWhen(list->size() > MostSeeds, "too many seeds in a level");
        for (auto& output : *list)
            RefuseWhen(output.IdealDeckSize < 0 || output.IdealDeckSize > MostStartCards, "a seed with an impossible deck");
    }
    RefuseWhen(seeds.startDeckSize < 0 || seeds.startDeckSize > MostStartCards || std::abs(seeds.additionalDeckCardsSize) > MostStartCards,
               "an impossible start deck");
    auto fault = level.FindFault();
    RefuseWhen(!fault.empty(), fault);
    return level;
}

// ---- Validation

namespace {
constexpr int DeepestStack = 21;

class BlockingDepth {
public:
    explicit BlockingDepth(const std::map<int32_t, const TableElementSettings*>& elements) : _elements(elements) {}

    // Returns the length of the longest chain of elements above the given one, or DeepestStack if the chain is longer or a circle.
    int Of(int32_t id) {
        auto [known, isNew] = _depths.emplace(id, DeepestStack);  // the recursion below finds this value if the chain is a circle
        if (!isNew)
            return known->second;
        int depth = 0;
        for (int32_t above : _elements.at(id)->BlockedBy)
            depth = std::max(depth, Of(above) + 1);
        return _depths[id] = std::min(depth, DeepestStack);
    }

private:
    const std::map<int32_t, const TableElementSettings*>& _elements;
    std::map<int32_t, int> _depths;
};

bool CanBePaid(const OneStreakData& streak) {
    auto& [type, amount] = streak.Reward;
    int most = type == StreakRewardType::Coins ? 10'000 : 10;
    return !NameOf(type).empty() && amount >= 1 && amount <= most;
}
}  // namespace

std::string LevelSettings::FindFault() const {
    auto& objects = Input.Board.allTableObjects;
    if (objects.empty())
        return "Level does not have any elements!";
    std::map<int32_t, const TableElementSettings*> byId;
    for (auto& element : objects) {
        if (element->Id == 0)
            return "Id is 0 for some elements. Please re-save it!";
        auto message = element->Validate(Input);
        if (!message.empty())
            return message;
        if (!byId.emplace(element->Id, element.get()).second)
            return Compose("Id ", element->Id, " stands for two elements. Please re-save it!");
    }
    for (auto& element : objects)
        for (size_t i = 0; i < element->BlockedBy.size(); ++i) {
            auto above = byId.find(element->BlockedBy[i]);
            if (above == byId.end())
                return "Blocked By Ids are not populated well, please re-save it";
            if (above->second->StaysForItsCards())
                return Compose("Id ", element->BlockedBy[i], " would never leave what lies under it.");
            for (size_t j = 0; j < i && !above->second->BlocksSeveralTimes(); ++j)
                if (element->BlockedBy[j] == element->BlockedBy[i])
                    return Compose("Id ", element->BlockedBy[i], " stands twice in a blocked by list, please re-save it.");
            if (above->second->BlockedBy.Contains(element->Id))
                return "Double Recursion in blocked by list, please re-save it.";
        }
    BlockingDepth depth(byId);
    for (auto& element : objects)
        if (depth.Of(element->Id) >= DeepestStack)
            return "Depth of Level is messed up, please re-save!";
    for (auto& streak : Input.Board.customStreaks) {
        if (streak.cardsNeeded < 1 || streak.cardsNeeded > 10)
            return "A streak needs 1 to 10 cards!";
        if (!CanBePaid(streak))
            return "A streak pays 1 to 10 cards or copters, or up to 10,000 coins!";
    }
    auto& effects = Input.Board.LevelEffects;
    for (size_t i = 0; i < effects.size(); ++i) {
        for (size_t j = 0; j < i; ++j)
            if (effects[j].LevelEffectType == effects[i].LevelEffectType)
                return "Same level effect defined multiple times!";
        if (auto message = effects[i].Validate(Input); !message.empty())
            return message;
    }
    return {};
}

int LevelSettings::GetCurrentMaxDepth() const {
    std::map<int32_t, const TableElementSettings*> byId;
    for (auto& element : Input.Board.allTableObjects)
        byId[element->Id] = element.get();
    BlockingDepth depth(byId);
    int deepest = 0;
    for (auto& [id, element] : byId)
        deepest = std::max(deepest, depth.Of(id));
    return deepest;
}

std::string LevelSettings::ToText() const { return ToJson(*this, {.omitDefaults = true}) + "\n"; }

bool LevelSettings::CheckLevelValidation(std::string_view name) const {
    LogInfo(Compose("Starter validation for ", name));
    auto fault = FindFault();
    if (fault.empty())
        LogInfo("Validation done.");
    else
        LogError(Compose(name, ": ", fault));
    return fault.empty();
}

int LevelSettings::CalculateAvgDeckSize() const {
    int64_t sum = 0;
    for (auto& output : Input.Seeds.botOutputs)
        sum += output.IdealDeckSize;
    return Input.Seeds.botOutputs.empty() ? 0 : static_cast<int>(sum / static_cast<int64_t>(Input.Seeds.botOutputs.size()));
}

std::vector<BotOutputData> LevelSettings::FilterUniform(const std::vector<BotOutputData>& outputs, int minDeckSize, int maxDeckSize,
                                                        int maxPerSeed) {
    std::vector<BotOutputData> result;
    for (int size = minDeckSize; size <= maxDeckSize; ++size) {
        std::vector<BotOutputData> ofSize;
        for (auto& output : outputs)
            if (output.IdealDeckSize == size)
                ofSize.push_back(output);
        std::stable_sort(ofSize.begin(), ofSize.end(), BotOutputData::IsBetter);
        ofSize.resize(std::min(ofSize.size(), static_cast<size_t>(std::max(0, maxPerSeed))));
        result.insert(result.end(), ofSize.begin(), ofSize.end());
    }
    return result;
}

BuyCardsRig BuyCardsRig::CreateRig(int numOfRiggedCards, int rigSize, FreeRandom& random) {
    BuyCardsRig rig;
    for (int i = 0; i < rigSize; ++i) {
        auto card = CardSettingsInfo::CreateDefaultSettings(CardType::Regular);
        card.DeckRiggedType = i < numOfRiggedCards ? DeckRiggedType::ForceMatch : DeckRiggedType::None;
        rig.Cards.push_back(std::move(card));
    }
    random.Shuffle(rig.Cards);
    auto first =
        std::find_if(rig.Cards.begin(), rig.Cards.end(), [](auto& card) { return card.DeckRiggedType == DeckRiggedType::ForceMatch; });
    if (first != rig.Cards.end())
        std::rotate(rig.Cards.begin(), first, first + 1);
    return rig;
}
