#pragma once

#include "Utility/Vector.h"

class Vector3Extensions {
public:
    // The direction from one point to another as an angle in degrees; depth doesn't count.
    static float AngleBetweenVector2(Vector3 from, Vector3 to);
    static Vector3 Round(Vector3 vector, int decimalPlaces);  // halves to the even one
    static Vector3 Random(Vector3 min, Vector3 max);          // another in every run
};
