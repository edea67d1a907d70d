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
constexpr size_t MaxElements = 500;
constexpr size_t MaxSeeds = 10000;
constexpr int MaxStartCards = 200;

void ThrowIf(bool isFaulty, std::string_view fault) {
    if (isFaulty)
        throw JsonError(std::string(fault));
}

bool IsKnownRank(const CardRankInfo& rank) {
    return rank.Rank >= 1 && rank.Rank <= 13 && rank.CardSuit >= CardSuit::Diamonds && rank.CardSuit <= CardSuit::Spades;
}

// Returns whether the deal would give this rigged card a rank or a suit that doesn't exist.
bool HasImpossibleRank(const CardSettingsInfo& card) {
    if (!card.isRigged)
        return false;

    auto rank = card.RiggedCard.value_or(CardRankInfo::None());
    switch (card.RiggedType) {
    case RiggedType::OnlySuit: return !IsKnownRank({1, rank.CardSuit});
    case RiggedType::OnlyRank: return !IsKnownRank({rank.Rank});
    case RiggedType::OnlyColor: {
        // The deal chooses the rank of a red or black card itself. But Mixed is no colour to choose from, so the card keeps its rank.
        bool isRankUsed = card.riggedColor == CardColor::Mixed;
        return isRankUsed && !IsKnownRank(rank);
    }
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
    void CheckElement(const TableElementSettings& element) {
        ++_count;
        ThrowIf(_count > MaxElements, "too many elements in a level");
        ThrowIf(!TableElementFactory::HasKind(element.ElementType), Compose("an unknown element, ", NameOrNumber(element.ElementType)));
        if (element.ElementType != TableElementType::Card)
            return;

        auto& card = static_cast<const CardSettingsInfo&>(element);
        ThrowIf(!CardFactory::HasKind(card.CardType), Compose("an unknown kind of card, ", NameOrNumber(card.CardType)));
        ThrowIf(HasImpossibleRank(card), "a rigged card with an impossible rank");
        for (auto& effect : card.EffectsList) {
            bool isKnown = CardEffectFactory::HasKind(effect.EffectType) || IsMadeByElement(effect.EffectType);
            ThrowIf(!isKnown, Compose("an unknown card effect, ", NameOrNumber(effect.EffectType)));
        }

        for (auto& option : card.RandomCardOptions)
            CheckElement(option);
        if (card.CardDealerOptions)
            for (auto& dealtCard : card.CardDealerOptions->cards)
                CheckElement(dealtCard);
    }
    void CheckElement(const ClonePtr<TableElementSettings>& element) {
        ThrowIf(!element, "an element of the level is missing");
        CheckElement(*element);
    }

private:
    size_t _count = 0;
};
}  // namespace

void LevelSettings::CheckContent(const TableElementSettings& element) { ContentCheck().CheckElement(element); }

// Reads a level file and refuses it if the game couldn't play it. A downloaded file may be damaged, or made for a newer version of the
// game.
LevelSettings LevelSettings::Read(std::string_view text) {
    auto level = FromJson<LevelSettings>(text);
    auto& board = level.Input.Board;
    auto& seeds = level.Input.Seeds;

    ContentCheck table, deck;  // each also counts its elements, and throws if there are too many
    for (auto& element : board.allTableObjects)
        table.CheckElement(element);
    for (auto& card : board.RiggedDeck) {
        deck.CheckElement(card);
        ThrowIf(card.RiggedCard && !IsKnownRank(*card.RiggedCard), "a card of the deck with an impossible rank");
    }

    // A seed decides how the cards are dealt. m1 to m3 are for players who bring Mom's Gift, a bonus for wins in a row, of level 1 to 3.
    // scSeeds are for those who also have the Golden Zeppelin.
    for (auto* list : {&seeds.botOutputs, &seeds.m1, &seeds.m2, &seeds.m3, &seeds.scSeeds.m1, &seeds.scSeeds.m2, &seeds.scSeeds.m3}) {
        ThrowIf(list->size() > MaxSeeds, "too many seeds in a level");
        for (auto& output : *list)
            ThrowIf(output.IdealDeckSize < 0 || output.IdealDeckSize > MaxStartCards, "a seed with an impossible deck");
    }
    bool hasImpossibleDeck =
        seeds.startDeckSize < 0 || seeds.startDeckSize > MaxStartCards || std::abs(seeds.additionalDeckCardsSize) > MaxStartCards;
    ThrowIf(hasImpossibleDeck, "an impossible start deck");

    auto fault = level.FindFault();
    ThrowIf(!fault.empty(), fault);
    return level;
}

// ---- Validation

namespace {
constexpr int MaxStackDepth = 21;

using ElementsById = std::map<int32_t, const TableElementSettings*>;

class BlockingDepth {
public:
    explicit BlockingDepth(const ElementsById& elements) : _elements(elements) {}

    // Returns the length of the longest chain of elements above the given one, or MaxStackDepth if the chain is longer or a circle.
    int Of(int32_t id) {
        auto [known, isNew] = _depths.emplace(id, MaxStackDepth);  // the recursion below finds this value if the chain is a circle
        if (!isNew)
            return known->second;

        int depth = 0;
        for (int32_t above : _elements.at(id)->BlockedBy)
            depth = std::max(depth, Of(above) + 1);
        return _depths[id] = std::min(depth, MaxStackDepth);
    }

private:
    const ElementsById& _elements;
    std::map<int32_t, int> _depths;
};

// Checks the ids in BlockedBy, which are those of the elements that cover this one.
std::string FindFaultInBlockedBy(const TableElementSettings& element, const ElementsById& elements) {
    auto& ids = element.BlockedBy;
    for (size_t i = 0; i < ids.size(); ++i) {
        auto found = elements.find(ids[i]);
        if (found == elements.end())
            return "Blocked By Ids are not populated well, please re-save it";

        auto& above = *found->second;
        if (above.StaysForItsCards())  // for example a CuttingBoard, which lies below its cards until they have gone
            return Compose("Id ", ids[i], " would never leave what lies under it.");
        bool isRepeated = std::find(ids.begin(), ids.begin() + i, ids[i]) != ids.begin() + i;
        if (isRepeated && !above.BlocksSeveralTimes())  // only a carpet is listed several times, once for each of its conditions
            return Compose("Id ", ids[i], " stands twice in a blocked by list, please re-save it.");
        if (above.BlockedBy.Contains(element.Id))
            return "Double Recursion in blocked by list, please re-save it.";
    }
    return {};
}

std::string FindFaultOfStreak(const OneStreakData& streak) {
    if (streak.cardsNeeded < 1 || streak.cardsNeeded > 10)
        return "A streak needs 1 to 10 cards!";

    auto& reward = streak.Reward;
    int maxAmount = reward.RewardType == StreakRewardType::Coins ? 10'000 : 10;
    bool canPayReward = !NameOf(reward.RewardType).empty() && reward.Amount >= 1 && reward.Amount <= maxAmount;
    return canPayReward ? "" : "A streak pays 1 to 10 cards or copters, or up to 10,000 coins!";
}
}  // namespace

// Checks what could make the level impossible to play, for example cards that cover each other in a circle.
std::string LevelSettings::FindFault() const {
    auto& elements = Input.Board.allTableObjects;
    if (elements.empty())
        return "Level does not have any elements!";

    ElementsById elementsById;
    for (auto& element : elements) {
        if (element->Id == 0)
            return "Id is 0 for some elements. Please re-save it!";
        auto message = element->Validate(Input);
        if (!message.empty())
            return message;
        bool isIdNew = elementsById.emplace(element->Id, element.get()).second;
        if (!isIdNew)
            return Compose("Id ", element->Id, " stands for two elements. Please re-save it!");
    }

    for (auto& element : elements) {
        auto fault = FindFaultInBlockedBy(*element, elementsById);
        if (!fault.empty())
            return fault;
    }
    BlockingDepth depth(elementsById);
    for (auto& element : elements)
        if (depth.Of(element->Id) >= MaxStackDepth)
            return "Depth of Level is messed up, please re-save!";

    for (auto& streak : Input.Board.customStreaks) {
        auto fault = FindFaultOfStreak(streak);
        if (!fault.empty())
            return fault;
    }

    auto& effects = Input.Board.LevelEffects;
    for (size_t i = 0; i < effects.size(); ++i) {
        for (size_t j = 0; j < i; ++j)
            if (effects[j].LevelEffectType == effects[i].LevelEffectType)
                return "Same level effect defined multiple times!";
        auto fault = effects[i].Validate(Input);
        if (!fault.empty())
            return fault;
    }
    return {};
}

int LevelSettings::GetCurrentMaxDepth() const {
    ElementsById elementsById;
    for (auto& element : Input.Board.allTableObjects)
        elementsById[element->Id] = element.get();

    BlockingDepth depth(elementsById);
    int maxDepth = 0;
    for (auto& [id, element] : elementsById)
        maxDepth = std::max(maxDepth, depth.Of(id));
    return maxDepth;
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

// Each seed of the level can be won with a certain number of cards in the stock. Returns the average of these numbers.
int LevelSettings::CalculateAvgDeckSize() const {
    auto& outputs = Input.Seeds.botOutputs;
    if (outputs.empty())
        return 0;

    int64_t sum = 0;
    for (auto& output : outputs)
        sum += output.IdealDeckSize;
    return static_cast<int>(sum / static_cast<int64_t>(outputs.size()));
}

std::vector<BotOutputData> LevelSettings::FilterUniform(const std::vector<BotOutputData>& outputs, int minDeckSize, int maxDeckSize,
                                                        int maxPerSeed) {
    auto maxOfSize = static_cast<size_t>(std::max(0, maxPerSeed));
    std::vector<BotOutputData> result;
    for (int size = minDeckSize; size <= maxDeckSize; ++size) {
        std::vector<BotOutputData> outputsOfSize;
        for (auto& output : outputs)
            if (output.IdealDeckSize == size)
                outputsOfSize.push_back(output);

        std::stable_sort(outputsOfSize.begin(), outputsOfSize.end(), BotOutputData::IsBetter);
        outputsOfSize.resize(std::min(outputsOfSize.size(), maxOfSize));
        result.insert(result.end(), outputsOfSize.begin(), outputsOfSize.end());
    }
    return result;
}

// Creates the cards that the player gets for a purchase. Some of them will fit the table when they are drawn, one of these first, so that
// the player sees at once that the purchase helps.
BuyCardsRig BuyCardsRig::CreateRig(int numOfRiggedCards, int rigSize, FreeRandom& random) {
    BuyCardsRig rig;
    for (int i = 0; i < rigSize; ++i) {
        auto card = CardSettingsInfo::CreateDefaultSettings(CardType::Regular);
        card.DeckRiggedType = i < numOfRiggedCards ? DeckRiggedType::ForceMatch : DeckRiggedType::None;
        rig.Cards.push_back(std::move(card));
    }
    random.Shuffle(rig.Cards);

    auto isMatching = [](auto& card) { return card.DeckRiggedType == DeckRiggedType::ForceMatch; };
    auto firstMatching = std::find_if(rig.Cards.begin(), rig.Cards.end(), isMatching);
    if (firstMatching != rig.Cards.end())
        std::rotate(rig.Cards.begin(), firstMatching, firstMatching + 1);  // moves it to the front
    return rig;
}
