#pragma once

#include "GameMechanics/TableElements/TableLayout.h"
#include "GameMechanics/TableElements/TableReview.h"

// How cards are scattered over a table, to begin a level with.
struct RandomLevelTemplateData {
    Vector2 positionFrom{-TableReview::Side, -TableReview::Bottom}, positionTo{TableReview::Side, TableReview::Top};
    Vector3 rotationFrom{0, 0, -30}, rotationTo{0, 0, 30};
    bool spawnAroundAnchor = false;  // in a square instead
    Vector3 anchorPosition;          // its middle
    float distance = 30;             // its side
    bool distanceSymmetric = false;  // mirrored about its middle instead of the table's
    int32_t NumCards = 30;           // at most, with all copies
    bool symmetricDiagonal = false, symmetricVertical = false, symmetricHorizontal = false;
    bool clearTable = false;
    RECORD(RandomLevelTemplateData, positionFrom, positionTo, rotationFrom, rotationTo, spawnAroundAnchor, anchorPosition, distance,
           distanceSymmetric, NumCards, symmetricDiagonal, symmetricVertical, symmetricHorizontal, clearTable)

    TableLayout::Table Scatter() const;  // others each time
};
