#pragma once

#include "Utility/Vector.h"

class Vector3Extensions {
public:
    // Returns the direction from one point to another as an angle in degrees. Ignores z.
    static float AngleBetweenVector2(Vector3 from, Vector3 to);
    static Vector3 Round(Vector3 vector, int decimalPlaces);  // rounds halves to the even digit
    static Vector3 Random(Vector3 min, Vector3 max);          // different in every run
};
