#include "GameMechanics/RestlessGame.h"

#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/LevelDigest.h"
#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"
#include "GameMechanics/Mechanics/Boosters/BoosterLogicController.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Scroll/ScrollLevelEffect.h"
#include "GameMechanics/Mechanics/Semaphore/SemaphoreElement.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"
#include "GameMechanics/DeadEndCheck.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/StockAction.h"
#include "Utility/Log.h"
#include "Utility/Random/Random.h"

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

namespace {
constexpr int64_t BoosterPrice = 900, WildcardPrice = 1200;

// The coins, wildcards and boosters that the simulated player owns. Moves spend them, and undos return them.
struct Purse final : LevelContext {
    int64_t coins = 20000, wildcards = 3;
    std::map<RewardType, int64_t> boosters{{RewardType::TrashCan, 2}, {RewardType::HappyJoker, 2}, {RewardType::Broom, 2}};
    std::string errors;

    std::string Describe() const {
        auto text = Compose("purse: coins ", coins, ", wildcards ", wildcards);
        for (auto [type, amount] : boosters)
            text += Compose(", ", NameOf(type), ' ', amount);
        return text;
    }

    void ReportError(std::string_view text) override { errors += Compose(text, "\n"); }
    void ReturnWildcard(WildcardBuyType type, int64_t price) override {
        if (type == WildcardBuyType::Buy)
            coins += price;
        if (type == WildcardBuyType::Used)
            ++wildcards;
    }
    void SpendBooster(RewardType type) override { --boosters[type]; }
    void ReturnBooster(RewardType type) override { ++boosters[type]; }
    void RefundBoughtBooster(RewardType type, int64_t price) override {
        coins += price;
        --boosters[type];
    }
};

// Runs moves as the level screen does, but without drawing. The animation of a move ends at a random later time. A copter, which fetches a
// card from the table, takes the card only then.
class Screen final : public IActionExecutor {
public:
    Screen(SolitaireEngine& engine, FreeRandom& random) : _engine(engine), _random(random) {}

    enum Lock { Undos, Stock, Table };
    bool IsLocked(Lock lock) const {
        return std::any_of(_shown.begin(), _shown.end(), [=](auto& shown) { return shown.locks[lock]; });
    }
    bool IsIdle() const { return _shown.empty(); }
    void Rest() {
        while (!IsIdle())
            EndRandomMove();
    }

    // Ends the animation of a random move. This may finish several moves, because a move also waits for its follow-up moves.
    void EndRandomMove() {
        List<BaseUserAction*> animatedMoves;
        for (auto& shown : _shown)
            if (!shown.hasEnded)
                animatedMoves.push_back(shown.move);
        if (animatedMoves.empty())
            return;

        auto& move = *_random.Pick(animatedMoves);
        GetOrAddState(move).hasEnded = true;
        auto* copter = dynamic_cast<PropellerAction*>(&move);
        if (copter && !_engine.OnlyLogic)  // with OnlyLogic, the copter has already taken its card when the move was made
            Arrive(*copter);
        move.OnViewEnded(_engine);
        FinishAll();
    }

    // Changes the level at once. The animation of the move runs until EndRandomMove() ends it. The move may call this function again for
    // follow-up moves.
    void ExecuteUserAction(BaseUserAction& move) override {
        ++_depth;
        bool isShown = move.RunLogic(*this, _engine);
        if (isShown)
            GetOrAddState(move);  // adds it to the shown moves
        --_depth;
        bool isFollowUpMove = _depth > 0;
        if (isFollowUpMove)
            return;

        if (_engine.OnlyLogic)
            Rest();  // a solver has no animations, so all of them end at once
        else if (move.AsCardAction() && _engine.LevelConfig().LevelStreakSettings.DynamicBalloonTargeting)  // its balloons are copters
            UpdateCopterTargets();
    }
    // While a move is shown, the player may not be able to undo, to draw or to touch the table.
    void OnLogicExecuted(BaseUserAction& move) override {
        auto& locks = GetOrAddState(move).locks;
        if (!move.TakesOwnLocks())  // usually a follow-up move: the locks of the first move are enough
            return;

        auto* undo = move.AsUndoAction();
        locks[Undos] = move.ShouldAcquireUndoMutex() || (undo && undo->IsBlocking());
        locks[Stock] = move.ShouldAcquireStockMutex();
        locks[Table] = move.ShouldAcquireTableMutex();
    }

private:
    struct Shown {
        BaseUserAction* move;
        bool hasEnded = false;
        bool locks[3] = {};
    };

    Shown& GetOrAddState(BaseUserAction& move) {
        auto found = std::find_if(_shown.begin(), _shown.end(), [&](auto& shown) { return shown.move == &move; });
        return found != _shown.end() ? *found : _shown.emplace_back(Shown{&move});
    }
    // Lets flying copters choose a better card, as they do in the game if DynamicBalloonTargeting is set.
    void UpdateCopterTargets() {
        for (auto& shown : _shown) {
            auto* copter = dynamic_cast<PropellerAction*>(shown.move);
            if (!copter || shown.hasEnded || copter->IsUndone)
                continue;
            if (copter->Target() && !copter->Options.FromPowerUp)
                copter->ChooseAgain(_engine);
        }
    }
    // The copter takes its card. If the player has already played this card, it chooses another one.
    void Arrive(PropellerAction& copter) {
        if (!copter.Target() || copter.IsUndone)
            return;
        if (!copter.CanTakeTarget())
            copter.ChooseAgain(_engine);
        if (!copter.CanTakeTarget())
            return;

        auto& pickUp = copter.CreatePickUpAction(_engine);
        copter.AddAutoCompleteAction(pickUp);
        ExecuteUserAction(pickUp);
    }
    // Finishes all moves whose animations have ended, except those with a follow-up move that is still running.
    void FinishAll() {
        auto isOver = [](const Shown& shown) {
            auto isRunning = [](auto* followUp) { return followUp->IsStarted && !followUp->IsFinished; };
            auto& followUps = shown.move->AutoCompleteActions;
            return shown.hasEnded && std::none_of(followUps.begin(), followUps.end(), isRunning);
        };

        while (true) {
            auto over = std::find_if(_shown.begin(), _shown.end(), isOver);
            if (over == _shown.end())
                return;
            auto* move = over->move;
            _shown.erase(over);
            move->Finish();
        }
    }

    SolitaireEngine& _engine;
    FreeRandom& _random;
    std::vector<Shown> _shown;
    int _depth = 0;
};

class Game {
public:
    Game(LevelSettingsInput level, uint64_t seed) : _random(seed), _engine(_purse, FreeRandom(seed)), _screen(_engine, _random) {
        _random.Next();  // otherwise player and engine would begin with the same number, because they have the same seed
        _engine.OnlyLogic = Chance(25);
        _buysCards = Chance(30);
        _patience = _random.Range(1, 5);
        _restPercent = _random.Range(0, 3) * 20;
        _config.LevelSettings = std::move(level);
        EnableEverything();
        _engine.Initialize(_config);
        Draw();  // moves the first card from the stock to the waste pile; the player's cards must fit it
        _screen.Rest();
    }

    // Plays the level, undoes everything, and plays the same moves again. Throws if the second run leads to other states than the first.
    void Play() {
        auto stateAtStart = State();
        // An undo doesn't restore all random generators. The mark has those of the level, and Free is one more.
        auto mark = _engine.GetMark();
        auto engineRandom = _engine.Free;
        auto playerRandom = _random;
        List<CardWithRank*> cardsWithoutRank;
        for (auto* card : _engine.StockController.GetStockCards()) {
            auto* ranked = card->AsRanked();
            if (ranked && !ranked->RankInfo)
                cardsWithoutRank.push_back(ranked);
        }

        auto states = PlayOn();
        UndoAll();
        Expect(stateAtStart, "at the start");
        if (_buysCards)
            return;  // buying cards isn't a move, so the bought cards are still there

        // Unlike in a solver, an undo on the screen keeps the ranks of drawn cards, and changes the order of the conditions of a
        // SemaphoreElement (balls of yarn). Reset both before the second run. The conditions are pointers into one array, so sorting them
        // restores the first order.
        for (auto* card : cardsWithoutRank)
            card->SetRank(CardRankInfo::None());
        for (auto* element : _engine.TableController.AllTableElements())
            if (auto* yarn = dynamic_cast<SemaphoreElement*>(element))
                std::sort(yarn->Conditions.begin(), yarn->Conditions.end());
        _engine.RestoreMark(mark);
        _engine.Free = engineRandom;
        _random = playerRandom;

        auto statesOfSecondRun = PlayOn();
        for (size_t i = 0; i < states.size(); ++i) {
            if (i >= statesOfSecondRun.size())
                throw std::runtime_error(Compose("move ", i, " had another result the second time"));
            if (statesOfSecondRun[i] != states[i])
                throw std::runtime_error(
                    Compose("move ", i, " had another result the second time", Difference(states[i], statesOfSecondRun[i])));
        }
    }

private:
    bool Chance(int percent) { return _random.Range(0, 100) < percent; }

    // Gives the player a random choice of everything that can change a level: boosters, power-ups, Mom's Gift (a bonus for won levels in a
    // row), rewards for cards played in a row, and live events.
    void EnableEverything() {
        _config.LevelAnalytics.UseAnalytics = !_engine.OnlyLogic;  // as in the game: only runs on a screen are counted

        auto& wallet = _config.LevelWallet;
        wallet.WildcardFree = Chance(30);
        wallet.SwapPowerUpCards = Chance(50);
        for (auto& booster : Booster::All())
            if (Chance(20))
                wallet.BoostersUnlimited.push_back(booster.Type);
        for (auto type : {RewardType::MagnetPowerUp, RewardType::BalloonPowerUp, RewardType::ZeppelinPowerUp})
            if (Chance(50))
                wallet.PowerUps.push_back({type});
        if (Chance(50))
            _config.MomsGiftLevelStarter = {
                /*Enabled=*/true,
                /*CurrentValue=*/3,
                /*MaxValue=*/3,
                {{MomsGiftRewardType::ExtraCard, 2}, {MomsGiftRewardType::ExtraPropeller, 1}, {MomsGiftRewardType::LessStreak, 1}}};

        auto& streaks = _config.LevelStreakSettings;
        for (auto type : {StreakRewardType::Coins, StreakRewardType::Random, StreakRewardType::ExtraCard, StreakRewardType::Propeller,
                          StreakRewardType::Wildcard, StreakRewardType::DoubleJoker})
            streaks.Streaks.push_back({_random.Range(1, 5), {type, _random.Range(1, 3)}});
        _random.Shuffle(streaks.Streaks);
        streaks.NextStreakEnabled = Chance(50);
        streaks.NextCardStreaks = {streaks.Streaks.rbegin(), streaks.Streaks.rend()};
        for (auto type : {CardType::Wildcard, CardType::DoubleJoker, CardType::Regular})
            streaks.StreakRandomCards.push_back(CardSettingsInfo::CreateDefaultSettings(type));
        streaks.DynamicBalloonTargeting = Chance(50);
        streaks.PowerUpsImpactStreaksOnPlay = Chance(50);
        streaks.PowerUpsImpactStreaksOnStock = Chance(50);

        _config.LevelLiveEvents.EnabledSuperCopter = Chance(30);
        _config.LevelLiveEvents.EnabledCookieRush = _config.LevelLiveEvents.CardMastery.IsEnabled = Chance(50);
        if (Chance(20))
            _config.LevelJourneySettings.UserDifficulty = LevelDifficulty::Bonus;
    }

    // ---- What the player does

    // Plays until the level ends, and returns the state after each move. Before a move, the animations of some, all or none of the earlier
    // moves end, as if the player taps quickly or slowly.
    std::vector<std::string> PlayOn() {
        constexpr size_t MaxMoves = 60;
        std::vector<std::string> states;
        while (states.size() < MaxMoves && _engine.GetEndResult().LevelCurrentState == LevelCurrentState::Continue) {
            for (int i = _random.Range(0, _patience); i > 0; --i)
                _screen.EndRandomMove();
            if (Chance(_restPercent))
                _screen.Rest();

            Move();
            states.push_back(State());
            if (!_purse.errors.empty())
                throw std::runtime_error(_purse.errors);
        }
        return states;
    }

    // Does one random thing, if the level allows it at the moment: usually plays a card that fits, or draws one if there is none.
    void Move() {
        int kind = _random.Range(0, 100);  // decides what the player does
        if (kind < 5) {
            PlayWildcard();
            return;
        }
        if (kind < 20 && !_screen.IsLocked(Screen::Undos) && _engine.UndoLogicController.HasActions()) {
            Undo();
            return;
        }

        auto cards = _engine.TableController.GetTableCards();
        if (cards.empty() || _screen.IsLocked(Screen::Table))
            return;
        if (kind < 27) {
            UseBooster(*_random.Pick(cards));
            return;
        }
        if (kind < 30) {
            Tap(*_random.Pick(cards));  // any card, even if it can't be played
            return;
        }

        CardActions playableCards;
        BestMove::GetAvailableActions(_engine, playableCards);
        bool isStockEmpty = _engine.StockController.IsStockEmpty();
        if (!playableCards.empty() && kind < 90) {
            Tap(_random.Pick(playableCards)->BaseCard);
        } else if (!isStockEmpty && !_screen.IsLocked(Screen::Stock)) {
            Draw();
        } else if (isStockEmpty && _buysCards) {
            for (auto* card : _engine.StockController.BuyCards(/*paid=*/Chance(50)))
                _bought.insert(card->Id);
        }
    }

    void Tap(Card& card) {
        if (auto* action = _engine.CreateActionOfTap(card))
            Step(*action);
    }
    void Draw() { Step(_engine.Make<StockAction>(/*isAutoCreated=*/false)); }

    // Uses a random booster on the card. Buys it first if the player has none. An undo of the purchase must restore the state `before` it.
    void UseBooster(Card& card) {
        auto type = _random.Pick(_boosters);
        bool ownsBooster = _engine.Rule<BoosterLogicController>().HasFree(type) || _purse.boosters[type] != 0;
        if (!ownsBooster) {
            if (_purse.coins < BoosterPrice)
                return;
            auto before = StateIfIdle();
            _purse.coins -= BoosterPrice;
            ++_purse.boosters[type];
            // This move doesn't pay again. It only lets the player undo the purchase, which returns the price.
            Step(_engine.Make<BuyBoosterAction>(type, BoosterPrice), before);
        }
        Step(Booster::Get(type).CreateAction(_engine, card));
    }

    // Puts a wildcard, which fits any card, onto the waste. Uses a free one first, then one of the player's own, and buys one if there is
    // none.
    void PlayWildcard() {
        auto* wasteCard = _engine.WastePileController.GetTopItem();
        if (wasteCard && wasteCard->CardType() == CardType::Wildcard)
            return;

        auto& freeWildcards = _engine.WildcardLogicController.FreeAmount;
        auto type = WildcardBuyType::Buy;
        if (freeWildcards > 0)
            type = WildcardBuyType::Free;
        else if (_purse.wildcards > 0)
            type = WildcardBuyType::Used;
        if (type == WildcardBuyType::Buy && _purse.coins < WildcardPrice)
            return;

        auto before = StateIfIdle();
        switch (type) {
        case WildcardBuyType::Free: --freeWildcards; break;
        case WildcardBuyType::Used: --_purse.wildcards; break;
        default: _purse.coins -= WildcardPrice; break;
        }
        // This move doesn't pay again. It puts the wildcard onto the waste, and needs the price only for an undo.
        Step(_engine.Make<BuyWildcardAction>(type, WildcardPrice), before);
    }

    // ---- Moves and undos

    void Step(BaseUserAction& move) { Step(move, StateIfIdle()); }
    // Makes a move. `before` is the state that an undo of the move must restore.
    void Step(BaseUserAction& move, std::string before) {
        size_t movesToUndo = _engine.UndoLogicController.Count();
        bool wasDeadEnd = DeadEndCheck::IsDeadEnd(_engine);
        _screen.ExecuteUserAction(move);
        if (wasDeadEnd && !DeadEndCheck::IsDeadEnd(_engine))
            throw std::runtime_error("DeadEndCheck reported a dead end, but the next move opened the level again");

        bool canBeUndone = _engine.UndoLogicController.Count() > movesToUndo;
        if (canBeUndone)
            _before.push_back(std::move(before));
    }
    // Undoes the last move, and checks that the level is as it was before that move.
    void Undo() {
        _screen.ExecuteUserAction(*_engine.UndoLogicController.RemoveLastAction());
        auto before = std::move(_before.back());
        _before.pop_back();
        bool isKnown = !before.empty();  // see StateIfIdle()
        if (!isKnown)
            return;
        _screen.Rest();
        Expect(before, "before");
    }
    void UndoAll() {
        while (_engine.UndoLogicController.HasActions()) {
            while (_screen.IsLocked(Screen::Undos))
                _screen.EndRandomMove();
            Undo();
        }
        _screen.Rest();
    }

    void Expect(const std::string& expectedState, const char* when) {
        auto state = State();
        if (state != expectedState)
            throw std::runtime_error(Compose("not as it was ", when, Difference(expectedState, state)));
    }
    // Returns all lines that differ.
    static std::string Difference(const std::string& before, const std::string& now) {
        std::istringstream linesBefore(before), linesNow(now);
        std::string difference, lineBefore, lineNow;
        while (std::getline(linesBefore, lineBefore) && std::getline(linesNow, lineNow))
            if (lineBefore != lineNow)
                difference += Compose("\n  was ", lineBefore, "\n  is  ", lineNow);
        return difference;
    }

    // Returns the state of the level, or an empty text while animations are running, because their later changes belong to earlier moves.
    std::string StateIfIdle() {
        if (!_screen.IsIdle())
            return {};

        for (auto* card : _engine.TableController.GetTableCards()) {
            bool isReserved =
                (card->Marked && !card->StaysMarked) || card->IgnoreEffectUpdate || card->IgnoreBlockingEffect || card->IgnoreViewUpdates;
            if (isReserved)
                throw std::runtime_error(Compose("card ", card->Id, " is still reserved for a move, but all moves have ended"));
        }

        if (auto* scroll = LevelEffectController::Find<ScrollLevelEffect>(_engine)) {
            float scrolled = scroll->Scrolled();
            scroll->CalculateOffset();
            if (scroll->Scrolled() != scrolled)
                throw std::runtime_error("ScrollLevelEffect hasn't scrolled to the lowest card");
        }
        return State();
    }

    // Describes everything that an undo must restore.
    std::string State() {
        auto text = DescribeLevel(_engine);

        // Describe the stock again without the bought cards, because an undo doesn't remove them.
        size_t stockStart = text.find("\nstock"), stockEnd = text.find('\n', stockStart + 1);
        std::string stock = "\nstock";
        for (auto* card : _engine.StockController.GetStockCards())
            if (!_bought.contains(card->Id))
                stock += Compose(' ', card->Id, ' ', card->SettingsInfo.DeckRiggedType);
        text.replace(stockStart, stockEnd - stockStart, stock);

        for (auto* card : _engine.WastePileController.WasterCards)
            text += Compose("waste ", card->Id, ": ", card->Describe(), "\n");
        auto& stats = _engine.Rule<LevelStatsController>().Stats;
        return Compose(text, _purse.Describe(), "\ndraws ", stats.NextCards, ' ', stats.NextDeckCards, ", brought ", stats.ExtraStreakCards,
                       ' ', stats.ExtraEffectCards, ' ', stats.SpawnJokers, ' ', stats.SpawnWildcards, ' ', stats.SpawnPropellers,
                       ", streaks ", stats.StreaksCompleted, ", wildcards ", stats.WildcardSpent, "\n");
    }

    const List<RewardType> _boosters{RewardType::TrashCan, RewardType::HappyJoker, RewardType::Broom};

    Purse _purse;
    LevelConfig _config;
    FreeRandom _random;
    SolitaireEngine _engine;
    Screen _screen;
    std::vector<std::string> _before;  // the state before each move that can be undone
    std::set<int32_t> _bought;
    bool _buysCards = false;
    int _patience = 0, _restPercent = 0;
};
}  // namespace

void RestlessGame::Play(LevelSettingsInput level, uint64_t seed) { Game(std::move(level), seed).Play(); }
