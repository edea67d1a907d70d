#pragma once

#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/LevelDigest.h"
#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/StockAction.h"
#include "Utility/Json.h"
#include "Utility/Log.h"

#include <optional>
#include <stdexcept>

// Reads a card such as "7H", "10S", "AD" or "KC".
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
    // Adds an effect to the last card. Change() sets members of the card itself. Both take JSON as in a level file.
    TestLevel& With(std::string_view effect) {
        last->EffectsList.push_back(FromJson<CardEffectSettings>(effect));
        return *this;
    }
    TestLevel& Change(std::string_view record) {
        FromJson(Json::Parse(record), *last);
        return *this;
    }
    // Adds an element, as it is written in a level file.
    TestLevel& Put(std::string_view element) {
        auto& elements = config.LevelSettings.Board.allTableObjects;
        elements.push_back(std::move(FromJson<std::vector<ClonePtr<TableElementSettings>>>(Compose("[", element, "]")).front()));
        return *this;
    }
    // Begins the level with this stock, whose last card is drawn first, and draws the first card onto the waste.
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

        engine.emplace(context, FreeRandom(7));
        engine->Initialize(config);
        executor.emplace(*engine);
        Draw();
        return *this;
    }

    void Draw() { executor->ExecuteUserAction(engine->Make<StockAction>(false)); }
    bool Tap(int id) {
        played = engine->CreateActionOfTap(*engine->TableController.FindCard(id));
        executor->ExecuteUserAction(*played);
        return played->AsCardAction()->Success();
    }
    void Use(RewardType booster, int id) { executor->ExecuteUserAction(Booster::Get(booster).CreateAction(*engine, (*this)[id])); }
    void Undo() { executor->ExecuteUserAction(*engine->UndoLogicController.RemoveLastAction()); }
    void UndoAll() {
        while (engine->UndoLogicController.HasActions())
            Undo();
    }
    std::string State() { return DescribeLevel(*engine); }
    std::string Playable() {  // returns the ids of the cards that can be played
        std::string ids;
        for (auto* card : engine->TableController.GetTableCards())
            if (card->CanPlay())
                ids += std::to_string(card->Id);
        return ids;
    }
    Card& operator[](int id) { return *engine->TableController.FindCard(id); }

    struct Context : LevelContext {
        void ReportError(std::string_view text) override {
            if (!isQuiet)
                LevelContext::ReportError(text);
        }
        bool isQuiet = false;  // true while a test causes errors on purpose
    } context;
    LevelConfig config;
    std::optional<SolitaireEngine> engine;
    std::optional<LogicExecutor> executor;
    BaseUserAction* played = nullptr;  // the move that the last tap has made
    CardSettingsInfo* last = nullptr;
};
