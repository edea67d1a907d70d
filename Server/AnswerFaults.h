#pragma once

#include "Utility/Json.h"

#include <random>

// These functions damage a correct answer, as a half-finished deployment, a maintenance page or a proxy could do.

// Merges `changes` into the answer. Members of `changes` replace those of the same name, and a null removes the member. For example, this
// changes the user's id and removes the user's data: {"user": {"id": -1, "data": null}}
void MergeJson(Json& answer, const Json& changes);

// Removes a random value, empties it, or replaces it by a value of another type.
void CorruptRandomValue(Json& answer, std::mt19937& random);
