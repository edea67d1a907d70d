#pragma once

#include "Utility/Json.h"

#include <random>

// What may happen to a good answer on its way: a half-finished deployment, a maintenance page, a proxy that means well.

// Members of `changes` replace those of the same name, null takes one away: {"user": {"id": -1, "data": null}}.
void LayOver(Json& answer, const Json& changes);

// One value somewhere goes missing, is empty, or is of another kind.
void SpoilSomewhere(Json& answer, std::mt19937& random);
