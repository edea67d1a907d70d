#pragma once

#include "GameMechanics/TableElements/TableLayout.h"
#include "GameMechanics/TableElements/TableReview.h"

// Settings for random cards, with which a new level can start.
struct RandomLevelTemplateData {
    Vector2 positionFrom{-TableReview::Side, -TableReview::Bottom}, positionTo{TableReview::Side, TableReview::Top};
    Vector3 rotationFrom{0, 0, -30}, rotationTo{0, 0, 30};
    bool spawnAroundAnchor = false;  // places the cards in a square instead of between positionFrom and positionTo
    Vector3 anchorPosition;  // the centre of the square
    float distance = 30;  // the side of the square
    bool distanceSymmetric = false;  // mirrors at the centre of the square instead of the table's
    int32_t NumCards = 30;  // at most, including mirrored copies
    bool symmetricDiagonal = false, symmetricVertical = false, symmetricHorizontal = false;
    bool clearTable = false;
    RECORD(RandomLevelTemplateData, positionFrom, positionTo, rotationFrom, rotationTo, spawnAroundAnchor, anchorPosition, distance,
           distanceSymmetric, NumCards, symmetricDiagonal, symmetricVertical, symmetricHorizontal, clearTable)

    TableLayout::Table Scatter() const;  // returns different cards each time
};
