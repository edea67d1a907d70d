/*
 * Rounds by scaling to hundredths: 0.125 becomes 12.5, then 12, then 0.12.
 */
#include "Utility/MathUtil.h"

#include <cmath>

float MathUtil::ToRound(double value) { return static_cast<float>(std::nearbyint(value * 100)) / 100; }

float MathUtil::ToRound(float value) { return std::nearbyint(value * 100) / 100; }
