#pragma once

class MathUtil {
public:
    // Rounds to two decimal places, and halves to the even digit.
    static float ToRound(double value);
    static float ToRound(float value);
};
