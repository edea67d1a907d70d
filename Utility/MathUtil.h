#pragma once

class MathUtil {
public:
    // Rounds to two decimal places. Halves are rounded to the even digit.
    static float ToRound(double value);
    static float ToRound(float value);
};
