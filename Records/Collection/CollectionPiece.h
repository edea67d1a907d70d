#pragma once

#include "Utility/Record.h"

// One piece of an album picture.
struct CollectionPiece {
    int32_t SetId = 0;
    int32_t Id = 0;  // position in the picture: from 1, row by row
    bool Found = false;
    bool IsNew = false;  // found, but the player hasn't looked at it yet
    int32_t Duplicates = 0;
    RECORD(CollectionPiece, SetId, Id, Found, IsNew, Duplicates)
};
