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
//
// ETC2 also defines the tables below, and at which bit each number is.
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

// Replaces `best` if the other attempt has a smaller error.
void KeepBetter(Attempt& best, const Attempt& other) {
    if (other.error < best.error)
        best = other;
}

int Clamp(int part) { return std::clamp(part, 0, 255); }

// Convert a channel of a colour between 8 bits and fewer. ReduceBits() clamps values that are out of range.
int ExpandBits(int part, int bits) { return bits == 4 ? part * 17 : part << 3 | part >> 2; }
int ReduceBits(float part, int bits) {
    return std::clamp(static_cast<int>(std::lround(part * ((1 << bits) - 1) / 255)), 0, (1 << bits) - 1);
}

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
    int ColourOf(int pixelIndex) const { return static_cast<int>((bits >> pixelIndex & 1) | (bits >> (pixelIndex + 16) & 1) << 1); }
    // Chooses the nearest of four colours for the pixel with this index. ETC2 stores the two bits of the choice 16 places apart.
    void Add(const Colour& pixel, int index, const Colour (&colours)[4]) {
        int best = 0, smallestDistance = INT_MAX;
        for (int i = 0; i < 4; ++i) {
            int distance = Distance(pixel, colours[i]);
            if (distance < smallestDistance) {
                smallestDistance = distance;
                best = i;
            }
        }
        error += smallestDistance;
        bits |= static_cast<uint64_t>(best & 1) << index | static_cast<uint64_t>(best >> 1) << (index + 16);
    }
};

// ---- Individual and differential mode

constexpr int Steps[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};

struct Half {
    Choice choice{.error = INT_MAX};
    Colour colour{};  // 4 or 5 bits per channel
    int table = 0;
};

// Tries a base colour for half a block, with each of the eight tables of steps. Replaces `best` if the error is smaller.
void TryColour(const Block& block, const int (&indices)[8], const Colour& reduced, int bits, Half& best) {
    Colour expanded{ExpandBits(reduced[0], bits), ExpandBits(reduced[1], bits), ExpandBits(reduced[2], bits)};
    for (int table = 0; table < 8; ++table) {
        auto [small, large] = Steps[table];
        Colour colours[] = {Lighter(expanded, small), Lighter(expanded, large), Lighter(expanded, -small), Lighter(expanded, -large)};
        Choice choice;
        for (int i = 0; i < 8 && choice.error < best.choice.error; ++i)
            choice.Add(block.pixels[indices[i]], indices[i], colours);
        if (choice.error < best.choice.error)
            best = {choice, reduced, table};
    }
}

// Finds the best base colour for half a block, and the best table of steps: each pixel is lighter or darker than the base colour by one of
// the table's two steps. In differential mode, otherColour is the base colour of the other half, from which each channel may only differ by
// -4 to 3.
Half FindHalf(const Block& block, const int (&indices)[8], int bits, const Colour* otherColour) {
    float mean[3] = {};
    for (int index : indices)
        for (int i = 0; i < 3; ++i)
            mean[i] += block.pixels[index][i] / 8.0f;

    // Try the mean colour, and also the next darker and the next lighter one. With the steps, they may come nearer to the pixels.
    Half best;
    for (int shift : {0, -1, 1}) {
        Colour reduced;
        for (int i = 0; i < 3; ++i) {
            reduced[i] = std::clamp(ReduceBits(mean[i], bits) + shift, 0, (1 << bits) - 1);
            if (otherColour)
                reduced[i] = std::clamp(reduced[i], (*otherColour)[i] - 4, (*otherColour)[i] + 3);
        }
        TryColour(block, indices, reduced, bits, best);
    }

    // Now it is known which step makes each pixel lighter or darker. Without these steps, the mean is often a better base colour: try it,
    // too.
    float meanWithoutSteps[3] = {};
    for (int index : indices) {
        int colour = best.choice.ColourOf(index);  // 0 and 1 are lighter by the small and the large step, 2 and 3 darker
        int step = Steps[best.table][colour % 2];
        bool isDarker = colour >= 2;
        for (int i = 0; i < 3; ++i)
            meanWithoutSteps[i] += (block.pixels[index][i] - (isDarker ? -step : step)) / 8.0f;
    }
    Colour reduced;
    for (int i = 0; i < 3; ++i) {
        reduced[i] = ReduceBits(meanWithoutSteps[i], bits);
        if (otherColour)
            reduced[i] = std::clamp(reduced[i], (*otherColour)[i] - 4, (*otherColour)[i] + 3);
    }
    if (reduced != best.colour)
        TryColour(block, indices, reduced, bits, best);
    return best;
}

// Tries two modes of the ETC2 format that divide a block into halves, each with a base colour: the individual mode (4 bits a channel) or
// the differential mode (5 bits). isFlipped: the halves are above each other, otherwise side by side.
Attempt TryHalves(const Block& block, bool isFlipped, int bits) {
    int indices[2][8], count[2] = {};
    for (int index = 0; index < 16; ++index) {
        int column = index / 4, row = index % 4;
        int half = isFlipped ? row / 2 : column / 2;
        indices[half][count[half]] = index;
        ++count[half];
    }

    bool isDifferential = bits == 5;
    Half first = FindHalf(block, indices[0], bits, nullptr);
    Half second = FindHalf(block, indices[1], bits, isDifferential ? &first.colour : nullptr);

    uint64_t head = 0;
    for (int i = 0; i < 3; ++i) {
        int a = first.colour[i], b = second.colour[i];
        // In differential mode, the second colour is stored as a difference of 3 bits.
        head = head << 8 | static_cast<uint64_t>(isDifferential ? a << 3 | ((b - a) & 7) : a << 4 | b);
    }
    head = head << 8 | static_cast<uint64_t>(first.table << 5 | second.table << 2 | (isDifferential ? 2 : 0) | (isFlipped ? 1 : 0));
    return {first.choice.error + second.choice.error, head << 32 | first.choice.bits | second.choice.bits};
}

// ---- T and H mode

constexpr int Distances[8] = {3, 6, 11, 16, 23, 32, 41, 64};  // how much lighter or darker a colour can be

// Splits the pixels into two groups along the direction in which their colours differ most, and returns the mean colour of each group with
// 4 bits per channel. The order of the groups doesn't matter.
void FindTwoColours(const Block& block, Colour& first, Colour& second) {
    float mean[3] = {}, direction[3] = {1, 1, 1};
    for (auto& pixel : block.pixels)
        for (int i = 0; i < 3; ++i)
            mean[i] += pixel[i] / 16.0f;
    auto placeAlongDirection = [&](const Colour& pixel) {
        float sum = 0;
        for (int i = 0; i < 3; ++i)
            sum += (pixel[i] - mean[i]) * direction[i];
        return sum;
    };

    // Each round turns the direction further towards the greatest difference (power iteration).
    for (int round = 0; round < 4; ++round) {
        float next[3] = {}, longest = 1e-3f;
        for (auto& pixel : block.pixels) {
            float place = placeAlongDirection(pixel);
            for (int i = 0; i < 3; ++i)
                next[i] += (pixel[i] - mean[i]) * place;
        }
        for (float part : next)
            longest = std::max(longest, std::abs(part));
        for (int i = 0; i < 3; ++i)
            direction[i] = next[i] / longest;
    }

    float sums[2][3] = {};
    int counts[2] = {};
    for (auto& pixel : block.pixels) {
        int side = placeAlongDirection(pixel) > 0 ? 1 : 0;
        ++counts[side];
        for (int i = 0; i < 3; ++i)
            sums[side][i] += pixel[i];
    }
    for (int i = 0; i < 3; ++i) {
        first[i] = ReduceBits(counts[0] ? sums[0][i] / counts[0] : mean[i], 4);
        second[i] = ReduceBits(counts[1] ? sums[1][i] / counts[1] : mean[i], 4);
    }
}

// Returns the value at its place in a half of the block. `lowest` is the number of its lowest bit there.
uint64_t Put(int value, int lowest) { return static_cast<uint64_t>(value) << lowest; }

// Set in all modes except the individual one. SetUnusedBits() explains how T, H and planar differ from differential mode.
constexpr uint64_t DifferentialBit = uint64_t{1} << 33;

enum Channel { Red, Green, Blue };

// Decoders of the ETC2 format recognise its T, H and planar mode by a channel that is invalid in differential mode: the sum of its base and
// its difference overflows the range of 5 bits. Adds the first of the `candidates`, combinations of unused bits, with which the channel
// overflows, or doesn't.
uint64_t SetUnusedBits(uint64_t bits, Channel channel, bool mustOverflow, std::initializer_list<uint64_t> candidates) {
    auto overflows = [&](uint64_t bits) {
        int start = 59 - channel * 8;  // each channel has a byte: 5 bits for the base, then 3 for the difference
        int base = static_cast<int>(bits >> start & 31);
        int change = static_cast<int>(bits >> (start - 3) & 7);
        int signedChange = change & 4 ? change - 8 : change;
        int sum = base + signedChange;
        return sum < 0 || sum > 31;
    };
    for (uint64_t unusedBits : candidates)
        if (overflows(bits | unusedBits) == mustOverflow)
            return bits | unusedBits;
    return bits;  // never happens, because one of the candidates always fits
}

// Chooses the nearest of four colours for each pixel. Stops early if the error reaches the limit.
Choice ChooseColours(const Block& block, const Colour (&colours)[4], int limit) {
    Choice choice;
    for (int i = 0; i < 16 && choice.error < limit; ++i)
        choice.Add(block.pixels[i], i, colours);
    return choice;
}

struct TwoColours {
    Colour reduced[2];  // 4 bits per channel
    Colour expanded[2];  // the same with 8 bits
};

// Tries the T mode of the ETC2 format, which uses one of the two colours as it is (plainSide: 0 or 1), and the other one also lighter and
// darker. The format defines at which bit each number is.
Attempt TryT(const Block& block, const TwoColours& pair, int plainSide, int distanceIndex, int maxError) {
    int by = Distances[distanceIndex];
    auto &plain = pair.expanded[plainSide], &varied = pair.expanded[1 - plainSide];
    Colour colours[] = {plain, Lighter(varied, by), varied, Lighter(varied, -by)};
    Choice choice = ChooseColours(block, colours, maxError);
    if (choice.error >= maxError)
        return {};

    auto &a = pair.reduced[plainSide], &b = pair.reduced[1 - plainSide];
    uint64_t bits = Put(a[0] >> 2, 59) | Put(a[0] & 3, 56) | Put(a[1], 52) | Put(a[2], 48) | Put(b[0], 44) | Put(b[1], 40) | Put(b[2], 36) |
                    Put(distanceIndex >> 1, 34) | DifferentialBit | Put(distanceIndex & 1, 32) | choice.bits;
    // Decoders recognise this mode by a red that is out of range. Depending on the colours, this takes none, some or all of the unused bits
    // 58 and 61 to 63, so SetUnusedBits() tries these four cases.
    return {choice.error, SetUnusedBits(bits, Red, /*mustOverflow=*/true, {0, Put(7, 61), Put(1, 58), Put(7, 61) | Put(1, 58)})};
}

// Tries the H mode of the ETC2 format, which uses both colours only lighter or darker. The format defines at which bit each number is.
Attempt TryH(const Block& block, const TwoColours& pair, int distanceIndex, int maxError) {
    int by = Distances[distanceIndex];
    auto &first = pair.expanded[0], &second = pair.expanded[1];
    Colour colours[] = {Lighter(first, by), Lighter(first, -by), Lighter(second, by), Lighter(second, -by)};
    Choice choice = ChooseColours(block, colours, maxError);
    if (choice.error >= maxError)
        return {};

    // The order of the two colours encodes the lowest bit of the distance, so swap the colours if the bit doesn't match.
    bool isSwapped = (pair.reduced[0] >= pair.reduced[1]) != ((distanceIndex & 1) == 1);
    auto &a = pair.reduced[isSwapped ? 1 : 0], &b = pair.reduced[isSwapped ? 0 : 1];
    uint64_t choiceBits = isSwapped ? choice.bits ^ 0xFFFF0000u : choice.bits;  // swaps the colours 0 and 1 with 2 and 3
    uint64_t bits = Put(a[0], 59) | Put(a[1] >> 1, 56) | Put(a[1] & 1, 52) | Put(a[2] >> 3, 51) | Put(a[2] & 7, 47) | Put(b[0], 43) |
                    Put(b[1], 39) | Put(b[2], 35) | Put(distanceIndex >> 2, 34) | DifferentialBit | Put(distanceIndex >> 1 & 1, 32) |
                    choiceBits;
    // Decoders recognise this mode by a green that is out of range, while red isn't. SetUnusedBits() tries which of the unused bits lead to
    // this: 63 for red, 50 and 53 to 55 for green.
    bits = SetUnusedBits(bits, Red, /*mustOverflow=*/false, {0, Put(1, 63)});
    return {choice.error, SetUnusedBits(bits, Green, /*mustOverflow=*/true, {0, Put(7, 53), Put(1, 50), Put(7, 53) | Put(1, 50)})};
}

// Tries the two modes of the ETC2 format that suit edges. Both use two colours: T uses one of them as it is (plainSide) and the other one
// also lighter and darker, H uses both only lighter or darker. If no attempt has a smaller error than maxError, returns an unusable one.
Attempt TryTwoColours(const Block& block, int maxError) {
    TwoColours pair;
    FindTwoColours(block, pair.reduced[0], pair.reduced[1]);
    if (pair.reduced[0] == pair.reduced[1])
        return {};
    for (int side = 0; side < 2; ++side)
        for (int i = 0; i < 3; ++i)
            pair.expanded[side][i] = ExpandBits(pair.reduced[side][i], 4);

    Attempt best{.error = maxError};
    for (int distanceIndex = 0; distanceIndex < 8; ++distanceIndex) {
        for (int plainSide = 0; plainSide < 2; ++plainSide)
            KeepBetter(best, TryT(block, pair, plainSide, distanceIndex, best.error));
        KeepBetter(best, TryH(block, pair, distanceIndex, best.error));
    }
    return best;
}

// ---- Planar mode

// Tries the planar mode of the ETC2 format. Finds the gradient that is nearest to all pixels, for each channel on its own. It is stored as
// its colour at the first pixel, and at the places one block further right and one block further down.
Attempt TryPlane(const Block& block) {
    int start[3], right[3], down[3];  // with 6, 7 and 6 bits for red, green and blue
    int error = 0;
    for (int i = 0; i < 3; ++i) {
        float mean = 0, changePerColumn = 0, changePerRow = 0;
        for (int index = 0; index < 16; ++index) {
            float part = static_cast<float>(block.pixels[index][i]);
            mean += part / 16;
            // Linear regression: 20 is the sum of the squares of all 16 distances from the middle.
            changePerColumn += part * (index / 4 - 1.5f) / 20;
            changePerRow += part * (index % 4 - 1.5f) / 20;
        }

        bool isGreen = i == 1;
        int max = isGreen ? 127 : 63;
        auto reduce = [&](float part) { return std::clamp(static_cast<int>(std::lround(part * max / 255)), 0, max); };
        auto expand = [&](int part) { return isGreen ? part << 1 | part >> 6 : part << 2 | part >> 4; };
        float corner = mean - 1.5f * (changePerColumn + changePerRow);
        start[i] = reduce(corner);
        right[i] = reduce(corner + 4 * changePerColumn);
        down[i] = reduce(corner + 4 * changePerRow);

        int from = expand(start[i]);
        int toRight = expand(right[i]) - from;
        int toBottom = expand(down[i]) - from;
        for (int index = 0; index < 16; ++index) {
            int decoded = Clamp((index / 4 * toRight + index % 4 * toBottom + 4 * from + 2) >> 2);
            int difference = decoded - block.pixels[index][i];
            error += difference * difference * Weights[i];
        }
    }

    // The format defines at which bit each number is.
    uint64_t bits = Put(start[0], 57) | Put(start[1] >> 6, 56) | Put(start[1] & 63, 49) | Put(start[2] >> 5, 48) |
                    Put(start[2] >> 3 & 3, 43) | Put(start[2] & 7, 39) | Put(right[0] >> 1, 34) | DifferentialBit | Put(right[0] & 1, 32) |
                    Put(right[1], 25) | Put(right[2], 19) | Put(down[0], 13) | Put(down[1], 6) | Put(down[2], 0);
    // Decoders recognise this mode by a blue that is out of range, while red and green aren't. SetUnusedBits() tries which of the unused
    // bits lead to this: 63 for red, 55 for green, 42 and 45 to 47 for blue.
    bits = SetUnusedBits(bits, Red, /*mustOverflow=*/false, {0, Put(1, 63)});
    bits = SetUnusedBits(bits, Green, /*mustOverflow=*/false, {0, Put(1, 55)});
    return {error, SetUnusedBits(bits, Blue, /*mustOverflow=*/true, {0, Put(7, 45), Put(1, 42), Put(7, 45) | Put(1, 42)})};
}

// Returns the colours of a block in the mode with the smallest error. Stops as soon as a mode has no error.
uint64_t EncodeColours(const Block& block) {
    Attempt best = TryPlane(block);
    for (bool isFlipped : {false, true})
        for (int bits : {4, 5})  // individual and differential mode
            if (best.error > 0)
                KeepBetter(best, TryHalves(block, isFlipped, bits));
    if (best.error > 0)
        KeepBetter(best, TryTwoColours(block, best.error));
    return best.bits;
}

// ---- Alpha

constexpr int AlphaSteps[16][4] = {{3, 6, 9, 15}, {3, 7, 10, 13}, {2, 5, 8, 13}, {2, 4, 6, 13}, {3, 6, 8, 12}, {3, 7, 9, 11},
                                   {4, 7, 8, 11}, {3, 5, 8, 11},  {2, 6, 8, 10}, {2, 5, 8, 10}, {2, 4, 8, 10}, {2, 5, 7, 10},
                                   {3, 4, 7, 10}, {1, 2, 3, 10},  {4, 6, 8, 9},  {3, 5, 7, 9}};

// Encodes the alphas with one of the tables of the ETC2 format. The format defines how eight values follow from the table, a middle and a
// factor, and at which bit each number is. Stops early if the error reaches maxError.
Attempt TryAlphaTable(const Block& block, int table, int factor, int middle, int maxError) {
    auto& steps = AlphaSteps[table];
    int values[8];
    for (int i = 0; i < 4; ++i) {
        values[i] = Clamp(middle - steps[i] * factor);
        values[i + 4] = Clamp(middle + (steps[i] - 1) * factor);
    }

    Attempt attempt{0, Put(middle, 56) | Put(factor, 52) | Put(table, 48)};
    for (int index = 0; index < 16 && attempt.error < maxError; ++index) {
        int nearest = 0, smallestDistance = INT_MAX;
        for (int i = 0; i < 8; ++i) {
            int distance = std::abs(values[i] - block.alphas[index]);
            if (distance < smallestDistance) {
                smallestDistance = distance;
                nearest = i;
            }
        }
        attempt.error += smallestDistance * smallestDistance;
        attempt.bits |= Put(nearest, 45 - 3 * index);
    }
    return attempt;
}

// Returns the alphas of a block. Tries all tables, with the factors that spread their values about as far as the alphas of the block.
uint64_t EncodeAlphas(const Block& block) {
    auto [smallest, largest] = std::minmax_element(block.alphas, block.alphas + 16);
    int low = *smallest, high = *largest;
    if (low == high)  // index 4 of table 13 is a modifier of 0, so all pixels get exactly this value
        return Put(low, 56) | Put(1, 52) | Put(13, 48) | 0x924924924924;

    Attempt best;
    for (int table = 0; table < 16; ++table) {
        // In the ETC2 format, the values reach from largestStep below the middle to largestStep - 1 above it.
        int largestStep = AlphaSteps[table][3];
        int span = largestStep * 2 - 1;
        int neededFactor = (high - low + span - 1) / span;  // the smallest one with which the values reach from low to high
        for (int factor = std::max(1, neededFactor - 1); factor <= std::min(15, neededFactor + 1); ++factor) {
            // Try three positions: the lowest value is the lowest alpha, the highest value is the highest alpha, or the values lie in the
            // middle between both. Add `factor` there, because they reach one factor further down than up.
            for (int middle : {low + largestStep * factor, high - (largestStep - 1) * factor, (low + high + factor) / 2}) {
                auto attempt = TryAlphaTable(block, table, factor, Clamp(middle), best.error);
                if (attempt.error < best.error)
                    best = attempt;
                if (best.error == 0)
                    return best.bits;
            }
        }
    }
    return best.bits;
}

// Writes half a block, the highest byte first.
uint8_t* Write(uint8_t* to, uint64_t half) {
    for (int shift = 56; shift >= 0; shift -= 8)
        *to++ = static_cast<uint8_t>(half >> shift);
    return to;
}

// Writes the blocks of a picture to `to`, and returns the end of what it has written. Width and height are multiples of 4. The format
// stores the pixels of a block column by column.
uint8_t* EncodeLevel(int width, int height, const std::vector<uint8_t>& pixels, uint8_t* to) {
    for (int top = 0; top < height; top += 4) {
        for (int left = 0; left < width; left += 4) {
            Block block;
            for (int index = 0; index < 16; ++index) {
                int x = left + index / 4, y = top + index % 4;
                const uint8_t* pixel = &pixels[(static_cast<size_t>(y) * width + x) * 4];
                block.pixels[index] = {pixel[0], pixel[1], pixel[2]};
                block.alphas[index] = pixel[3];
            }
            to = Write(to, EncodeAlphas(block));
            to = Write(to, EncodeColours(block));
        }
    }
    return to;
}

// Replaces each 2 x 2 pixels by their mean. The smaller picture is at the start of `pixels`.
void Halve(int width, int height, std::vector<uint8_t>& pixels) {
    size_t row = static_cast<size_t>(width) * 4;  // in bytes
    uint8_t* to = pixels.data();
    for (int y = 0; y < height; y += 2) {
        for (int x = 0; x < width; x += 2) {
            const uint8_t* from = &pixels[y * row + x * 4];
            for (int part = 0; part < 4; ++part, ++from)
                *to++ = static_cast<uint8_t>((from[0] + from[4] + from[row] + from[row + 4] + 2) / 4);
        }
    }
}
}  // namespace

size_t PixelBlocks::BytesOf(int width, int height) {
    size_t bytes = 0;
    for (int level = 0; level < Levels; ++level)
        bytes += static_cast<size_t>(width >> level) * (height >> level);
    return bytes;
}

// Encodes a picture in blocks of 4 × 4 pixels, and after it the mipmap levels, which are half and a quarter as large.
std::vector<uint8_t> PixelBlocks::Encode(int width, int height, std::vector<uint8_t> pixels) {
    // With sides that are multiples of 16, the smallest level consists of whole blocks, too.
    bool hasWholeBlocks = width > 0 && height > 0 && width % SideMultiple == 0 && height % SideMultiple == 0;
    if (!hasWholeBlocks || pixels.size() != static_cast<size_t>(width) * height * 4)
        throw std::invalid_argument("the sides of pictures in blocks are multiples of 16");

    std::vector<uint8_t> blocks(BytesOf(width, height));
    uint8_t* to = blocks.data();
    for (int level = 0; level < Levels; ++level) {
        to = EncodeLevel(width >> level, height >> level, pixels, to);
        Halve(width >> level, height >> level, pixels);
    }
    return blocks;
}
