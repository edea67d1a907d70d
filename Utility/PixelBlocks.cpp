#include "Utility/PixelBlocks.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>
#include <cstdlib>
#include <stdexcept>

// A block is 4 × 4 pixels in 16 bytes: eight for the alpha, eight for the colours. ETC2 has five modes for the colours. The encoder tries
// them and takes the one with the smallest error:
//
//     individual      two halves, each with one base colour that each pixel makes lighter or darker: for grainy surfaces like felt
//     differential    the same, with finer base colours that must be similar
//     T               two colours, one of them also lighter and darker: for edges
//     H               two colours, each only lighter or darker: for edges
//     planar          a gradient between the colours of three corners: for soft light
//
// T, H and planar have no mode bits. Instead, a differential colour overflows
// its range: in red for T, in green for H, in blue for planar.
namespace {
constexpr int Weights[3] = {3, 5, 2};  // how visible an error in red, green and blue is

using Colour = std::array<int, 3>;

struct Block {
    Colour pixels[16];  // column by column, the order of the encoded pixels
    int alphas[16];
};

struct Attempt {
    int error = INT_MAX;
    uint64_t bits = 0;
};

int Clamp(int part) { return std::clamp(part, 0, 255); }
int Widen(int part, int bits) { return bits == 4 ? part * 17 : part << 3 | part >> 2; }
int Narrow(float part, int bits) { return std::clamp(static_cast<int>(std::lround(part * ((1 << bits) - 1) / 255)), 0, (1 << bits) - 1); }
int Distance(const Colour& a, const Colour& b) {
    int error = 0;
    for (int i = 0; i < 3; ++i)
        error += (a[i] - b[i]) * (a[i] - b[i]) * Weights[i];
    return error;
}
Colour Lighter(const Colour& colour, int by) { return {Clamp(colour[0] + by), Clamp(colour[1] + by), Clamp(colour[2] + by)}; }

// The colour index (0 to 3) of each pixel. The low bits of all indices are in the bits 0 to 15 of `bits`, the high bits in 16 to 31.
struct Choice {
    int error = 0;
    uint64_t bits = 0;
    void Add(const Colour& pixel, int number, const Colour (&colours)[4]) {
        int best = 0, least = INT_MAX;
        for (int i = 0; i < 4; ++i)
            if (int distance = Distance(pixel, colours[i]); distance < least) {
                least = distance;
                best = i;
            }
        error += least;
        bits |= static_cast<uint64_t>(best & 1) << number | static_cast<uint64_t>(best >> 1) << (number + 16);
    }
};

// ---- Individual and differential mode

constexpr int Steps[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};

struct Half {
    Choice choice{.error = INT_MAX};
    Colour colour{};  // 4 or 5 bits per channel
    int table = 0;
};

void TryColour(const Block& block, const int (&numbers)[8], const Colour& narrow, int bits, Half& best) {
    Colour wide{Widen(narrow[0], bits), Widen(narrow[1], bits), Widen(narrow[2], bits)};
    for (int table = 0; table < 8; ++table) {
        auto [small, large] = Steps[table];
        Colour colours[] = {Lighter(wide, small), Lighter(wide, large), Lighter(wide, -small), Lighter(wide, -large)};
        Choice choice;
        for (int i = 0; i < 8 && choice.error < best.choice.error; ++i)
            choice.Add(block.pixels[numbers[i]], numbers[i], colours);
        if (choice.error < best.choice.error)
            best = {choice, narrow, table};
    }
}

// Finds the best base colour and modifiers for half a block. `near` is the other half's
// colour in differential mode: each channel may only differ from it by -4 to 3.
Half FindHalf(const Block& block, const int (&numbers)[8], int bits, const Colour* near) {
    float middle[3] = {};
    for (int number : numbers)
        for (int i = 0; i < 3; ++i)
            middle[i] += block.pixels[number][i] / 8.0f;
    Half best;
    for (int shift : {0, -1, 1}) {
        Colour narrow;
        for (int i = 0; i < 3; ++i) {
            narrow[i] = std::clamp(Narrow(middle[i], bits) + shift, 0, (1 << bits) - 1);
            if (near)
                narrow[i] = std::clamp(narrow[i], (*near)[i] - 4, (*near)[i] + 3);
        }
        TryColour(block, numbers, narrow, bits, best);
    }
    // The best base colour depends on the modifiers of the pixels. Now that these are chosen, compute the colour again and try it, too.
    float left[3] = {};
    for (int number : numbers) {
        int pick = static_cast<int>(best.choice.bits >> number & 1), step = Steps[best.table][pick];
        for (int i = 0; i < 3; ++i)
            left[i] += (block.pixels[number][i] - (best.choice.bits >> (number + 16) & 1 ? -step : step)) / 8.0f;
    }
    Colour narrow;
    for (int i = 0; i < 3; ++i) {
        narrow[i] = Narrow(left[i], bits);
        if (near)
            narrow[i] = std::clamp(narrow[i], (*near)[i] - 4, (*near)[i] + 3);
    }
    if (narrow != best.colour)
        TryColour(block, numbers, narrow, bits, best);
    return best;
}

Attempt TryHalves(const Block& block, bool isFlipped, int bits) {
    int numbers[2][8], count[2] = {};
    for (int number = 0; number < 16; ++number) {
        int half = isFlipped ? number % 4 / 2 : number / 8;
        numbers[half][count[half]++] = number;
    }
    Half first = FindHalf(block, numbers[0], bits, nullptr),
         second = FindHalf(block, numbers[1], bits, bits == 5 ? &first.colour : nullptr);
    uint64_t head = 0;
    for (int i = 0; i < 3; ++i) {
        int a = first.colour[i], b = second.colour[i];
        head = head << 8 | static_cast<uint64_t>(bits == 4 ? a << 4 | b : a << 3 | ((b - a) & 7));
    }
    head = head << 8 | static_cast<uint64_t>(first.table << 5 | second.table << 2 | (bits == 5 ? 2 : 0) | (isFlipped ? 1 : 0));
    return {first.choice.error + second.choice.error, head << 32 | first.choice.bits | second.choice.bits};
}

// ---- T and H mode

constexpr int Reaches[8] = {3, 6, 11, 16, 23, 32, 41, 64};

// Splits the pixels into two groups along the direction in which their colours differ
// most, and returns the mean colour of each group with 4 bits per channel.
void FindTwoColours(const Block& block, Colour& dark, Colour& light) {
    float middle[3] = {}, line[3] = {1, 1, 1};
    for (auto& pixel : block.pixels)
        for (int i = 0; i < 3; ++i)
            middle[i] += pixel[i] / 16.0f;
    auto along = [&](const Colour& pixel) {
        float sum = 0;
        for (int i = 0; i < 3; ++i)
            sum += (pixel[i] - middle[i]) * line[i];
        return sum;
    };
    for (int round = 0; round < 4; ++round) {
        float next[3] = {}, longest = 1e-3f;
        for (auto& pixel : block.pixels) {
            float place = along(pixel);
            for (int i = 0; i < 3; ++i)
                next[i] += (pixel[i] - middle[i]) * place;
        }
        for (float part : next)
            longest = std::max(longest, std::abs(part));
        for (int i = 0; i < 3; ++i)
            line[i] = next[i] / longest;
    }
    float sums[2][3] = {};
    int counts[2] = {};
    for (auto& pixel : block.pixels) {
        int side = along(pixel) > 0;
        ++counts[side];
        for (int i = 0; i < 3; ++i)
            sums[side][i] += pixel[i];
    }
    for (int i = 0; i < 3; ++i) {
        dark[i] = Narrow(counts[0] ? sums[0][i] / counts[0] : middle[i], 4);
        light[i] = Narrow(counts[1] ? sums[1][i] / counts[1] : middle[i], 4);
    }
}

uint64_t Put(int value, int lowest) { return static_cast<uint64_t>(value) << lowest; }

// Sets unused bits so that the differential colour of a channel (`part`) overflows its range if
// `leaves` is true, and doesn't otherwise. `spare` lists the combinations of unused bits to try.
uint64_t Range(uint64_t bits, int part, bool leaves, std::initializer_list<uint64_t> spare) {
    auto isOut = [&](uint64_t bits) {
        int start = 59 - part * 8, change = static_cast<int>(bits >> (start - 3) & 7);
        int sum = static_cast<int>(bits >> start & 31) + (change & 4 ? change - 8 : change);
        return sum < 0 || sum > 31;
    };
    for (uint64_t mask : spare)
        if (isOut(bits | mask) == leaves)
            return bits | mask;
    return bits;
}

Choice Choose(const Block& block, const Colour (&colours)[4], int limit) {
    Choice choice;
    for (int i = 0; i < 16 && choice.error < limit; ++i)
        choice.Add(block.pixels[i], i, colours);
    return choice;
}

Attempt TryTwoColours(const Block& block, int limit) {
    Colour narrow[2], wide[2];
    FindTwoColours(block, narrow[0], narrow[1]);
    if (narrow[0] == narrow[1])
        return {};
    for (int side = 0; side < 2; ++side)
        for (int i = 0; i < 3; ++i)
            wide[side][i] = Widen(narrow[side][i], 4);

    Attempt best{.error = limit};
    for (int reach = 0; reach < 8; ++reach) {
        int by = Reaches[reach];
        for (int one = 0; one < 2; ++one) {
            auto &a = narrow[one], &b = narrow[1 - one];
            Colour colours[] = {wide[one], Lighter(wide[1 - one], by), wide[1 - one], Lighter(wide[1 - one], -by)};
            Choice choice = Choose(block, colours, best.error);
            if (choice.error >= best.error)
                continue;
            uint64_t bits = Put(a[0] >> 2, 59) | Put(a[0] & 3, 56) | Put(a[1], 52) | Put(a[2], 48) | Put(b[0], 44) | Put(b[1], 40) |
                            Put(b[2], 36) | Put(reach >> 1, 34) | Put(1, 33) | Put(reach & 1, 32) | choice.bits;
            best = {choice.error, Range(bits, 0, true, {0, Put(7, 61), Put(1, 58), Put(7, 61) | Put(1, 58)})};
        }
        Colour colours[] = {Lighter(wide[0], by), Lighter(wide[0], -by), Lighter(wide[1], by), Lighter(wide[1], -by)};
        Choice choice = Choose(block, colours, best.error);
        if (choice.error >= best.error)
            continue;
        // The order of the two colours encodes the lowest bit of the distance, so swap the colours if the bit doesn't match.
        bool isSwapped = (narrow[0] >= narrow[1]) != ((reach & 1) == 1);
        auto &a = narrow[isSwapped], &b = narrow[!isSwapped];
        uint64_t picks = isSwapped ? choice.bits ^ 0xFFFF0000u : choice.bits;
        uint64_t bits = Put(a[0], 59) | Put(a[1] >> 1, 56) | Put(a[1] & 1, 52) | Put(a[2] >> 3, 51) | Put(a[2] & 7, 47) | Put(b[0], 43) |
                        Put(b[1], 39) | Put(b[2], 35) | Put(reach >> 2, 34) | Put(1, 33) | Put(reach >> 1 & 1, 32) | picks;
        bits = Range(bits, 0, false, {0, Put(1, 63)});
        best = {choice.error, Range(bits, 1, true, {0, Put(7, 53), Put(1, 50), Put(7, 53) | Put(1, 50)})};
    }
    return best;
}

// ---- Planar mode

Attempt TryPlane(const Block& block) {
    int start[3], right[3], down[3], error = 0;
    for (int i = 0; i < 3; ++i) {
        float middle = 0, across = 0, along = 0;
        for (int number = 0; number < 16; ++number) {
            float part = static_cast<float>(block.pixels[number][i]);
            middle += part / 16;
            across += part * (number / 4 - 1.5f) / 20;
            along += part * (number % 4 - 1.5f) / 20;
        }
        int most = i == 1 ? 127 : 63;
        auto narrow = [&](float part) { return std::clamp(static_cast<int>(std::lround(part * most / 255)), 0, most); };
        auto widen = [&](int part) { return i == 1 ? part << 1 | part >> 6 : part << 2 | part >> 4; };
        float corner = middle - 1.5f * (across + along);
        start[i] = narrow(corner);
        right[i] = narrow(corner + 4 * across);
        down[i] = narrow(corner + 4 * along);
        int from = widen(start[i]), toRight = widen(right[i]) - from, toBottom = widen(down[i]) - from;
        for (int number = 0; number < 16; ++number) {
            int off = Clamp((number / 4 * toRight + number % 4 * toBottom + 4 * from + 2) >> 2) - block.pixels[number][i];
            error += off * off * Weights[i];
        }
    }
    uint64_t bits = Put(start[0], 57) | Put(start[1] >> 6, 56) | Put(start[1] & 63, 49) | Put(start[2] >> 5, 48) |
                    Put(start[2] >> 3 & 3, 43) | Put(start[2] & 7, 39) | Put(right[0] >> 1, 34) | Put(1, 33) | Put(right[0] & 1, 32) |
                    Put(right[1], 25) | Put(right[2], 19) | Put(down[0], 13) | Put(down[1], 6) | Put(down[2], 0);
    bits = Range(bits, 0, false, {0, Put(1, 63)});
    bits = Range(bits, 1, false, {0, Put(1, 55)});
    return {error, Range(bits, 2, true, {0, Put(7, 45), Put(1, 42), Put(7, 45) | Put(1, 42)})};
}

uint64_t EncodeColours(const Block& block) {
    Attempt best = TryPlane(block);
    auto take = [&](const Attempt& other) {
        if (other.error < best.error)
            best = other;
    };
    for (bool isFlipped : {false, true})
        for (int bits : {4, 5})
            if (best.error > 0)
                take(TryHalves(block, isFlipped, bits));
    if (best.error > 0)
        take(TryTwoColours(block, best.error));
    return best.bits;
}

// ---- Alpha

constexpr int AlphaSteps[16][4] = {{3, 6, 9, 15}, {3, 7, 10, 13}, {2, 5, 8, 13}, {2, 4, 6, 13}, {3, 6, 8, 12}, {3, 7, 9, 11},
                                   {4, 7, 8, 11}, {3, 5, 8, 11},  {2, 6, 8, 10}, {2, 5, 8, 10}, {2, 4, 8, 10}, {2, 5, 7, 10},
                                   {3, 4, 7, 10}, {1, 2, 3, 10},  {4, 6, 8, 9},  {3, 5, 7, 9}};

uint64_t EncodeAlphas(const Block& block) {
    auto [least, most] = std::minmax_element(block.alphas, block.alphas + 16);
    int low = *least, high = *most;
    if (low == high)  // index 4 of table 13 is a modifier of 0, so all pixels get exactly this value
        return Put(low, 56) | Put(1, 52) | Put(13, 48) | 0x924924924924;
    Attempt best;
    for (int table = 0; table < 16; ++table) {
        // The eight alpha values of a table: four are the middle minus a step, four the
        // middle plus a step minus 1. All distances are multiplied by the factor.
        auto& steps = AlphaSteps[table];
        int reach = steps[3] * 2 - 1, needed = (high - low + reach - 1) / reach;
        for (int factor = std::max(1, needed - 1); factor <= std::min(15, needed + 1); ++factor)
            for (int middle : {low + steps[3] * factor, high - (steps[3] - 1) * factor, (low + high + factor) / 2}) {
                middle = Clamp(middle);
                int values[8];
                for (int i = 0; i < 4; ++i) {
                    values[i] = Clamp(middle - steps[i] * factor);
                    values[i + 4] = Clamp(middle + (steps[i] - 1) * factor);
                }
                Attempt attempt{0, Put(middle, 56) | Put(factor, 52) | Put(table, 48)};
                for (int number = 0; number < 16 && attempt.error < best.error; ++number) {
                    int pick = 0, least = INT_MAX;
                    for (int i = 0; i < 8; ++i)
                        if (int off = std::abs(values[i] - block.alphas[number]); off < least) {
                            least = off;
                            pick = i;
                        }
                    attempt.error += least * least;
                    attempt.bits |= Put(pick, 45 - 3 * number);
                }
                if (attempt.error < best.error)
                    best = attempt;
                if (best.error == 0)
                    return best.bits;
            }
    }
    return best.bits;
}

uint8_t* Write(uint8_t* to, uint64_t half) {
    for (int shift = 56; shift >= 0; shift -= 8)
        *to++ = static_cast<uint8_t>(half >> shift);
    return to;
}

uint8_t* EncodeLevel(int width, int height, const std::vector<uint8_t>& pixels, uint8_t* to) {
    for (int top = 0; top < height; top += 4)
        for (int left = 0; left < width; left += 4) {
            Block block;
            for (int number = 0; number < 16; ++number) {
                const uint8_t* pixel = &pixels[(static_cast<size_t>(top + number % 4) * width + left + number / 4) * 4];
                block.pixels[number] = {pixel[0], pixel[1], pixel[2]};
                block.alphas[number] = pixel[3];
            }
            to = Write(Write(to, EncodeAlphas(block)), EncodeColours(block));
        }
    return to;
}

void Halve(int width, int height, std::vector<uint8_t>& pixels) {
    size_t row = static_cast<size_t>(width) * 4;
    uint8_t* to = pixels.data();
    for (int y = 0; y < height; y += 2)
        for (const uint8_t *from = &pixels[y * row], *end = from + row; from < end; from += 4)
            for (int part = 0; part < 4; ++part, ++from)
                *to++ = static_cast<uint8_t>((from[0] + from[4] + from[row] + from[row + 4] + 2) / 4);
}
}  // namespace

size_t PixelBlocks::BytesOf(int width, int height) {
    size_t bytes = 0;
    for (int level = 0; level < Levels; ++level)
        bytes += static_cast<size_t>(width >> level) * (height >> level);
    return bytes;
}

std::vector<uint8_t> PixelBlocks::Encode(int width, int height, std::vector<uint8_t> pixels) {
    if (width <= 0 || height <= 0 || width % Whole != 0 || height % Whole != 0 || pixels.size() != static_cast<size_t>(width) * height * 4)
        throw std::invalid_argument("the sides of pictures in blocks are multiples of 16");
    std::vector<uint8_t> blocks(BytesOf(width, height));
    uint8_t* to = blocks.data();
    for (int level = 0; level < Levels; ++level) {
        to = EncodeLevel(width >> level, height >> level, pixels, to);
        Halve(width >> level, height >> level, pixels);
    }
    return blocks;
}
