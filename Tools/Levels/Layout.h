#pragma once

#include "GameMechanics/Data/LevelSettings.h"
#include "Utility/Held.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A level as its maker writes it. Later cards lie over earlier ones and cover what they overlap; 0, 0 is the middle of the
// table, y points up, angles are degrees against the clock, and a card is 133 by 197.
//
//     level 4 The arch
//     match 60                         so many of a hundred cards drawn fit a card on the table
//     deck 8                           no smaller than this, even if it takes fewer cards
//     tall                             comes down as its lower cards go: seen is what lies between them and 510
//     row Y  X X X …                   cards beside each other
//     card X Y [ANGLE]
//     both X Y [ANGLE]                 and the same, mirrored, at -X
//     pile X Y COUNT DX DY             each a step further than the one below
//     piles X Y COUNT DX DY            and the same, mirrored
//     ring X Y RX RY COUNT [TURN]      around a middle, every second one on top; TURN 1 turns them outwards
//     fan X Y COUNT SPREAD RADIUS      held in a hand, the middle card on top
//
// What follows changes the cards of the line before it:
//
//     ice LAYERS
//     jelly red, ivy hearts                            a card of that colour or suit opens it
//     tied red red spades                              two ropes with up to four seals, for cards played from the table
//     bomb MOVES
//     toaster CARDS X Y WIDTH HEIGHT                   pops new cards into an area around X, Y
//     pail MOVES TARGETS                               then throws ice at so many cards
//     pan red TARGETS                                  throws jelly at so many when it is played
//     climbing STEPS, falling STEPS, roller            its rank changes with every move
//     runway red green                                 planes of these colours land there
//     plane red 3                                      one that flies on after 3 moves; begins on any free runway
//     roped                                            each to the next one: they go together
//     scarf                                            hides the rank: played by colour
//     crate, magiccrate                                open for three moves, then closed for two
//     wrapped red, magicwrapped hearts                 the same, once a card of that colour or suit has unwrapped it
//     split, split upright                             makes two cards beside each other, or one above the other
//     half                                             of a parcel: with another half it makes such a crate
//     coloured, suitless, double, domino, jester       what kind of card it is; a jester goes with every colour
//     joker red, joker hearts                          goes with a colour or a suit
//     cactus LEVEL, pot                                a cactus of level 1 needs three pots, one of level 3 a single one
//     blower                                           a fan that blows three cards away
//     balloon, zeppelin                                it takes off as soon as nothing lies on it, and fetches another card
//     bundle CARDS                                     for the stock; each fits when it is drawn
//     collector red 3 5, collector clubs 2 1 jester    takes 3 red cards, then gives 5 new ones; or 2 clubs for a jester
//     random coloured double                           one of these kinds, as luck will have it
//     dealt red, dealt hearts                          any rank, but of this colour or suit
//     ranks 7 7 6                                      these, one for each card
//
// These lie among the cards:
//
//     belt X Y WIDTH LENGTH                            carries the cards on it down to its end at X, Y as the lower ones go
//     factory X Y WIDTH LENGTH HEIGHT ice              the same through a machine so far above the end; cards get ice there,
//                                                      jelly, a crate or a magiccrate
//     box X Y WIDTH HEIGHT left                        its lid begins over the left half, over the right one, or at random
//     track X Y PARTS SEEN                             a luggage track with a card on each part; so many of them are in its window
//     cloud X Y WIDTH HEIGHT red hearts                hides all cards that it touches until such cards have been played
//     carpet X Y SCALE red hearts                      lies on the cards before it; rolls up as such cards are played, in this order
//     board X Y WIDTH HEIGHT MOVES                     before its cards; every so many moves a mallet stacks them anew
//     mat X Y WIDTH HEIGHT MOVES                       the same, but they get new ranks
//     dealer X Y CARDS MOVES X Y WIDTH HEIGHT          deals so many after so many moves, into an area around X, Y
//     blinds CARDS                                     in front of the last so many cards, and of all else that they touch; open for
//                                                      three moves, closed for two
//     sheet LAYERS CARDS                               of ice, over the last so many cards
//     hedge X Y WIDTH HEIGHT                           over the cards above this line and below those that follow
//     juicer X Y banana 3                              over the cards before it, until 3 bananas from other cards are in it
//     mailbox X Y 3                                    the same with letters, each for a colour
//
// What has no word of its own is written as the level file has it, with names for numbers:
//
//     record {"CardType": "Wildcard"}                  members of these cards
//     record {"ElementType": "Dough", "Size": [440, 560]}    something else on the table, below the cards that follow
//
// A level that somebody has saved in the level editor (./play --edit 4) has its board only in the level file:
//
//     edited
struct Layout {
    int number = 0;
    std::string name;
    int match = 60, leastDeck = 0;
    bool isTall = false;
    std::vector<AirplaneSettings> planes;
    std::vector<CardSettingsInfo> cards;
    struct Element {
        size_t cardsBelow;
        Held<TableElementSettings> settings;
    };
    std::vector<Element> elements;  // what is no card; ids from 1001 on, if they don't say another
    std::optional<LevelSettingsBoard> edited;  // as the level file has it

    static std::vector<Layout> ReadAll(std::string_view text);  // throws with the line's number
    LevelSettings Make() const;  // without seeds and deck
    void GiveDeck(LevelSettings& level, int size, int below = 0) const;  // and so many below that always fit
    void TakeBoard(LevelSettingsBoard board);
};
