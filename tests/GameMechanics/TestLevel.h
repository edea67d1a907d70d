#pragma once

#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Data/DoughSettings.h"
#include "GameMechanics/LevelDigest.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/StockAction.h"

#include <optional>
#include <stdexcept>

// "7H", "10S", "AD", "KC"
inline CardRankInfo RankOf(std::string_view text) {
    std::string_view ranks = "A234567891JQK", suits = "DCHS";
    auto rank = text.substr(0, text.size() - 1) == "10" ? 10 : static_cast<int>(ranks.find(text[0])) + 1;
    return {rank, static_cast<CardSuit>(suits.find(text.back()) + 1)};
}

// A small level for a test: cards with ids and ranks, what covers them, and the first card on the waste.
class TestLevel {
public:
    TestLevel& Put(int id, const char* rank, Vector3 position = {}, List<int32_t> under = {}) {
        auto card = std::make_unique<CardSettingsInfo>();
        card->Id = id;
        card->position = position;
        card->BlockedBy = std::move(under);
        card->isRigged = true;
        card->RiggedCard = RankOf(rank);
        last = card.get();
        config.LevelSettings.Board.allTableObjects.emplace_back(std::move(card));
        return *this;
    }
    TestLevel& Frozen(int layers) {
        auto effect = CardEffectSettings::CreateDefaultSettings(CardEffectType::Freeze);
        effect.Parameter = layers;
        last->EffectsList.push_back(effect);
        return *this;
    }
    // Deals so many cards onto the middle of the table when it is played.
    TestLevel& Dealing(size_t cards) {
        last->EffectsList.push_back(CardEffectSettings::CreateDefaultSettings(CardEffectType::CardDealer));
        auto& options = last->CardDealerOptions.emplace();
        for (size_t i = 0; i < cards; ++i)
            options.cards.emplace_back(std::make_unique<CardSettingsInfo>());
        options.spawnRects = {{0, 0, 100, 100}};
        return *this;
    }
    TestLevel& PutDough(int id, Vector2 size) {
        auto dough = std::make_unique<DoughSettings>();
        dough->Id = id;
        dough->Size = size;
        config.LevelSettings.Board.allTableObjects.emplace_back(std::move(dough));
        return *this;
    }
    // The stock, the next card last; draws the first one onto the waste.
    TestLevel& Start(std::initializer_list<const char*> stock) {
        for (auto* rank : stock) {
            CardSettingsInfo card;
            card.isRigged = true;
            card.RiggedCard = RankOf(rank);
            config.LevelSettings.Board.RiggedDeck.push_back(card);
        }
        config.LevelSettings.Seeds.startDeckSize = static_cast<int>(stock.size());
        if (!config.Seed)
            config.Seed = 1;
        engine.emplace(surroundings, FreeRandom(7));
        engine->Initialize(config);
        executor.emplace(*engine);
        Draw();
        return *this;
    }

    void Draw() { executor->ExecuteUserAction(engine->Make<StockAction>(false)); }
    bool Tap(int id) {
        auto& action = *engine->TableController.FindCard(id)->CreateAction();
        executor->ExecuteUserAction(action);
        return action.AsCardAction()->Success();
    }
    void Undo() { executor->ExecuteUserAction(*engine->UndoLogicController.RemoveLastAction()); }
    void UndoAll() {
        while (engine->UndoLogicController.HasActions())
            Undo();
    }
    std::string State() { return DescribeLevel(*engine); }
    Card& operator[](int id) { return *engine->TableController.FindCard(id); }

    struct Surroundings : LevelSurroundings {
        void ReportError(std::string_view text) override {
            if (!isQuiet)
                LevelSurroundings::ReportError(text);
        }
        bool isQuiet = false;  // for failures on purpose
    } surroundings;
    LevelConfig config;
    std::optional<SolitaireEngine> engine;
    std::optional<LogicExecutor> executor;
    CardSettingsInfo* last = nullptr;
};
