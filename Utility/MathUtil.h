#pragma once

class MathUtil {
public:
    // To two decimals, halves to the even one.
    static float ToRound(double value);
    static float ToRound(float value);
};
