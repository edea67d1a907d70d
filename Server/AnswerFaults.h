#pragma once

#include "Utility/Json.h"

#include <random>

// Faults that can happen to a correct answer on its way, because of a half-finished deployment, a maintenance page or a proxy.

// Merges `changes` into the answer. Its members replace those of the same name, and null removes one: {"user": {"id": -1, "data": null}}.
void MergeJson(Json& answer, const Json& changes);

// Removes a random value, empties it, or replaces it by a value of another type.
void CorruptRandomValue(Json& answer, std::mt19937& random);
