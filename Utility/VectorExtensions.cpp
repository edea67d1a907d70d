#include "Utility/VectorExtensions.h"

#include "Utility/Random/Random.h"

float Vector3Extensions::AngleBetweenVector2(Vector3 from, Vector3 to) { return std::atan2(to.y - from.y, to.x - from.x) * 57.29578f; }

Vector3 Vector3Extensions::Round(Vector3 vector, int decimalPlaces) {
    float factor = 1;
    for (int i = 0; i < decimalPlaces; ++i)
        factor *= 10;
    return {std::nearbyint(vector.x * factor) / factor, std::nearbyint(vector.y * factor) / factor,
            std::nearbyint(vector.z * factor) / factor};
}

Vector3 Vector3Extensions::Random(Vector3 min, Vector3 max) {
    FreeRandom random;
    auto between = [&random](float from, float to) { return from + (to - from) * static_cast<float>(random.NextDouble()); };
    float x = between(min.x, max.x);
    float y = between(min.y, max.y);
    float z = between(min.z, max.z);
    return {x, y, z};
}
