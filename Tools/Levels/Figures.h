#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"

#include <map>
#include <string>

struct WinRate;

// Measures how a level plays at its place in the journey, and checks that against limits. Percentages are of the games that were played to
// measure it.
struct Figures {
    static constexpr const char* Heading =
        "# place file name                     difficulty cards deck  thinks taps misses  moves choice  run idle row alike";

    int level = 0;  // its place in the journey
    LevelJourneySettings journey;
    std::string name;
    int cards = 0, deck = 0;
    int wonByThinking = 0;     // percent won by a player who plans ahead
    int wonByTapping = 0;      // percent won by a player who plays any card that fits
    int wonBySlipping = 0;     // percent won by a player who plans only every second move
    int wonByOverlooking = 0;  // percent won by a player who plays any card that fits, but doesn't see one card in ten
    int taps = 0;                   // in an average game, including draws
    double choices = 0;             // moves with more than one card to choose from, in an average game
    double longestRun = 0;          // cards played without a draw between them
    int idleDraws = 0;              // percent of all draws after which no card fits
    int idleDrawsInRow = 0;
    int likeness = 0;  // percentage of its outline that it shares with another level shortly before

    bool IsForEverybody() const;  // planning needn't help in this level
    bool IsOfFirstEvening() const { return MinSlipping() > 0; }
    int MinSlipping() const;  // minimum for wonBySlipping; 0 if IsForEverybody(), and after the first evening, when players should plan
    int MinOverlooking() const;  // minimum for wonByOverlooking; the deck is made large enough for it
    void SetWinRates(const WinRate& thinkingPlayer, const WinRate& slippingPlayer, const WinRate& tappingPlayer,
                     const WinRate& overlookingPlayer);
    std::string FindFaults() const;  // returns in words what must be changed; empty if the level is fine
    std::string Text() const;
};

// Reads and writes figures.txt, which has a line for each level of the journey. Lines of levels that aren't measured in this run stay.
class FiguresFile {
public:
    explicit FiguresFile(std::string path);
    void SetFigures(const Figures& figures);
    std::string FindFigures(const Figures& wanted) const;  // returns the figures that were last saved for the same level
    void Save() const;

private:
    std::string _path;
    std::map<int, std::string> _lines;
};
