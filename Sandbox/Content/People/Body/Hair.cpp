// The list of hair styles. Each has a cut, and optionally a fringe and something tied.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/People/Body/Hairdresser.h"

namespace {

constexpr float SIDES[] = {-1, 1};

// Cuts. `size` is the distance from the skull, or the length below the chin.

void Shorn(CHairdresser& on, float size) { on.AddCap(0.34f + size); }

void Balding(CHairdresser& on, float size) {
    on.AddCap(0.5f, 26, 66);
    for (const float side : SIDES)
        for (const float around : {96.0f, 124.0f, 148.0f, 170.0f})
            on.AddLock({on(side * around, 24, 0.1f), on(side * (around + 4), 0, 0.7f),
                        on(side * (around + 8), -0.5f * (around - 80) - 12 * size, 0.6f + 0.3f * size)},
                       1.3f);
}

void Tousled(CHairdresser& on, float) {
    on.AddCap(0.55f);
    on.AddLock({on(-45, 62, 0.4f), on(10, 58, 1.2f), on(45, 36, 1.05f), on(64, 14, 1)}, 1.5f);
    on.AddLock({on(-60, 74, 0.4f), on(30, 76, 0.9f), on(72, 52, 1.2f), on(88, 30, 1.5f)}, 1.6f);
    for (const float side : {-1.0f, 1.0f}) {
        on.AddLock({on(side * 62, 58, 0.4f), on(side * 78, 30, 0.9f), on(side * 98, 4, 0.9f)}, 1.5f);
        on.AddLock({on(side * 90, 78, 0.5f), on(side * 108, 48, 1.1f), on(side * 122, 16, 1.1f)}, 1.7f);
        on.AddLock({on(side * 130, 84, 0.6f), on(side * 152, 54, 1.2f), on(side * 160, 22, 1.2f)}, 1.7f);
        on.AddLock({on(side * 112, 36, 0.4f), on(side * 124, -4, 0.75f), on(side * 134, -48, 0.7f)}, 1.5f);
        on.AddLock({on(side * 155, 36, 0.4f), on(side * 160, -8, 0.8f), on(side * 166, -66, 0.8f)}, 1.6f);
    }
}

void Spiky(CHairdresser& on, float size) {
    on.AddCap(0.5f);
    int32_t count = 0;
    for (const auto [up, step] : {Coord2f{72, 90}, {48, 45}, {20, 36}, {-16, 36}})
        for (float around = step / 2 - 180; around < 180; around += step) {
            if (up < 40 && std::abs(around) < 85 - up) continue;
            const float length = size * (0.7f + 0.6f * NoiseHash(++count, 0, 1)) * PaintStep(-90, 60, up);
            const Coord3f root = on(around, up, 0),
                          tip = on(around, up, 0.6f + length) + At(0, -0.6f, 0.35f) * length;
            on.AddBunch({{root, 1.6f}, {tip, 0}}, 2);
        }
}

// Combed back from the brow in a wave.
void Swept(CHairdresser& on, float size) {
    on.AddCap(0.5f);
    for (const float side : SIDES) {
        on.AddLock({on(side * 12, 31, 0), on(side * 13, 42, 0.6f), on(side * 40, 72, 0.3f),
                    on(side * 160, 55, 0.6f), on(side * 170, 10, 0.6f)},
                   1.35f, size);
        on.AddLock({on(side * 38, 29, 0), on(side * 46, 40, 0.6f), on(side * 95, 48, 0.6f),
                    on(side * 146, 20, 0.7f)},
                   1.3f, 0.7f * size);
        on.AddLock({on(side * 62, 8, 0), on(side * 88, 20, 0.6f), on(side * 130, -4, 0.9f)}, 1.2f);
        on.AddLock({on(side * 140, 20, 0.3f), on(side * 152, -20, 0.5f), on(side * 162, -70, 0.35f)}, 1.7f);
    }
}

// Combed from the hairline to where it is tied, `tieUp` degrees up the back of the head.
void Taut(CHairdresser& on, float tieUp) {
    constexpr float FLAT = 0.3f;
    on.AddCap(0.45f);
    for (const float side : SIDES) {
        const Coord3f tie = on(side * 176, tieUp, 0.5f);
        on.AddLock({on(side * 15, 32, 0.1f), on(side * 22, 52, 0.55f), on(side * 100, 76, 0.45f),
                    on(side * 165, 35 + tieUp / 2, 0.5f), tie},
                   1.15f, FLAT);
        on.AddLock(
            {on(side * 42, 26, 0.1f), on(side * 62, 42, 0.55f), on(side * 120, 30 + tieUp / 2, 0.55f), tie},
            1.15f, FLAT);
        on.AddLock(
            {on(side * 68, 2, 0.1f), on(side * 95, 14, 0.5f), on(side * 138, 4 + tieUp / 2, 0.5f), tie}, 1.1f,
            FLAT);
    }
}

// Parted in the middle. Behind the ears it keeps clear of shoulders and collars.
void Hang(CHairdresser& on, float length, float wave, float tip) {
    constexpr struct {
        Coord2f root, side;  // degrees around the head and up; `side` is around, at the height of the brows
        Coord2f atJaw, atEnd;
        float width, reach;
    } LOCKS[] = {{{-4, 40}, {58, 28}, {3.8f, 1.7f}, {3.2f, 2.7f}, 1.15f, 0.3f},
                 {{2, 62}, {84, 44}, {4.6f, 0}, {4.4f, 0.6f}, 1.6f, 0.25f},
                 {{20, 86}, {112, 48}, {4.6f, -2.5f}, {5, -4.4f}, 1.8f, 0.5f},
                 {{150, 84}, {140, 46}, {3, -4.6f}, {3.2f, -6.8f}, 1.9f, 0.85f},
                 {{176, 76}, {167, 40}, {1, -5.4f}, {1, -7.2f}, 1.8f, 1}};
    on.AddCap(0.62f);
    for (const float side : SIDES)
        for (const auto& [root, middle, atJaw, atEnd, width, reach] : LOCKS) {
            TArray<Coord3f> path = {on(side * root.x, root.y, 0.4f),
                                    on(side * PaintMix(root.x, middle.x, 0.7f), middle.y, 0.75f),
                                    on(side * middle.x, 0, 0.85f + 0.5f * wave)};
            const float end = length > 0 ? -length * reach : -length, out = PaintStep(-1, 6, length);
            const auto hang = [&](Coord2f at, float scale, float height) {
                path.Add(HeadAt(side * at.x * scale, at.y * scale, height));
            };
            if (end < 1) hang(atJaw, 1 + 0.02f * wave, 2.8f);
            const Coord2f last = atJaw * (0.92f * (1 - out)) + atEnd * out;
            if (wave) hang((atJaw + last) * 0.5f, 1 + 0.25f * wave, (2.8f + end) / 2 - 0.4f);
            hang(last, 1 + 0.08f * wave, end - wave);
            on.AddLock(path, width, 0.55f, tip);
        }
}
void Loose(CHairdresser& on, float length) { Hang(on, length, 0, 0); }
void Bobbed(CHairdresser& on, float length) { Hang(on, length, 0, 0.8f); }
void Wavy(CHairdresser& on, float length) { Hang(on, length, 1, 0); }

void Curly(CHairdresser& on, float size) {
    on.AddCap(0.3f + 0.6f * size);
    int32_t count = 0;
    for (const auto [up, step] :
         {Coord2f{80, 180}, {58, 51.5f}, {36, 32.8f}, {10, 27.7f}, {-20, 25.8f}, {-52, 27.7f}})
        for (float around = step / 2 - 180; around < 180; around += step)
            if (up > 30 || std::abs(around) > (up > 0 ? 60 : 95 - 0.7f * up))
                on.AddCurl(on(around, up, 0.7f * size - 0.2f),
                           (1.05f + 0.35f * size) * (0.85f + 0.3f * NoiseHash(++count, 0, 2)));
}

void Crested(CHairdresser& on, float size) {
    on.AddCap(0.34f);
    for (const auto [around, up] :
         {Coord2f{0, 40}, {0, 60}, {0, 82}, {180, 70}, {180, 46}, {180, 20}, {180, -10}}) {
        const float height = size * (0.55f + 0.45f * PaintStep(-10, 60, up));
        on.AddBunch({{on(around, up, -0.3f), {1.1f, 1.7f}},
                     {on(around, up, 0.5f * height), {0.85f, 1.3f}},
                     {on(around, up, height) + At(0, -1.2f, 0), 0}},
                    3);
    }
}

// Braided close to the skull, from the brow to the neck.
void Rows(CHairdresser& on, float) {
    on.AddCap(0.34f);
    for (const float side : SIDES) {
        on.AddBraid({on(side * 12, 32, 0), on(side * 18, 56, 0.4f), on(side * 90, 78, 0.3f),
                     on(side * 164, 46, 0.3f), on(side * 171, 0, 0.3f), on(side * 173, -70, 0.2f)},
                    0.68f, 8);
        on.AddBraid({on(side * 38, 30, 0), on(side * 56, 48, 0.3f), on(side * 105, 52, 0.3f),
                     on(side * 143, 22, 0.3f), on(side * 155, -64, 0.2f)},
                    0.68f, 7);
        on.AddBraid({on(side * 62, 10, 0), on(side * 88, 24, 0.3f), on(side * 120, 8, 0.3f),
                     on(side * 137, -52, 0.2f)},
                    0.62f, 5);
    }
}

void Locs(CHairdresser& on, float length) {
    on.AddCap(0.5f);
    for (const float side : SIDES)
        for (float around = 60; around < 180; around += 19) {
            const float behind = PaintStep(90, 160, around),
                        end = 2.5f - (length + 2.5f) * (0.55f + 0.45f * behind);
            const Coord3f ear = on(side * around, 0, 0.95f), out = {ear.x, ear.y, 0};
            on.AddBunch({{on(side * (1.3f * around - 70), 48 + 30 * PaintStep(60, 110, around), 0.2f), 0.55f},
                         {on(side * around, 38, 0.85f), 0.85f},
                         {ear, 0.85f},
                         {out * (1.05f + 0.25f * behind) + HeadAt(0, 0, end + 0.8f), 0.72f},
                         {out * (1.06f + 0.27f * behind) + HeadAt(0, 0, end), 0.1f}},
                        2);
        }
}

// Fringes

void SweptFringe(CHairdresser& on) {
    on.AddLock({on(-38, 52, 0.4f), on(-8, 42, 1.1f), on(22, 24, 0.9f), on(44, 6, 0.55f)}, 1.35f);
    on.AddLock({on(-36, 44, 0.3f), on(-20, 32, 0.95f), on(-4, 20, 0.8f), on(10, 11, 0.5f)}, 1.0f);
    on.AddLock({on(-38, 50, 0.3f), on(-48, 34, 0.9f), on(-56, 16, 0.75f), on(-60, -6, 0.5f)}, 1.1f);
}

void BluntFringe(CHairdresser& on) {
    for (const float around : {-44.0f, -22.0f, 0.0f, 22.0f, 44.0f})
        on.AddLock({on(0.6f * around, 62, 0.4f), on(0.9f * around, 38, 0.9f), on(around, 9, 0.5f)}, 0.95f,
                   0.35f, 0.75f);
}

void Curtains(CHairdresser& on) {
    for (const float side : SIDES)
        on.AddLock({on(side * -2, 46, 0.4f), on(side * 24, 32, 0.95f), on(side * 50, 8, 0.75f),
                    on(side * 64, -34, 0.5f)},
                   1.15f);
}

void Wisps(CHairdresser& on) {
    for (const float side : SIDES)
        on.AddLock({on(side * 30, 36, 0.3f), on(side * 54, 14, 0.6f), on(side * 66, -20, 0.4f),
                    on(side * 66, -62, 0.5f)},
                   0.5f, 0.3f);
}

// Tied hair

void AddBun(CHairdresser& on, const Coord3f& root, const Coord3f& way, float size) {
    const Coord3f out = MathNormalize(way) * size;
    on.AddRibbon(root + out * 0.7f, out, 1.25f * size);
    on.AddBunch({{root + out * 0.4f, 0.9f * size},
                 {root + out * 1.5f, 1.85f * size, {}, 0.4f},
                 {root + out * 2.6f, 1.6f * size, {}, 0.8f},
                 {root + out * 3.2f, 0, {}, 1.2f}});
}

void Knot(CHairdresser& on) { AddBun(on, on(180, 55, 0), At(0, -0.65f, 1), 1); }
void Bun(CHairdresser& on) { AddBun(on, on(180, -14, 0), At(0, -1, -0.1f), 1.15f); }
void TwinBuns(CHairdresser& on) {
    for (const float side : SIDES) AddBun(on, on(side * 118, 38, 0), At(side, -0.5f, 0.8f), 0.85f);
}

void Tail(CHairdresser& on) {
    on.AddRibbon(HeadAt(0, -4.9f, 8.5f), At(0, -1, 0.6f), 1.0f);
    on.AddBunch({{HeadAt(0, -4.2f, 8.1f), 0.7f},
                 {HeadAt(0, -6.2f, 8.9f), 1.35f},
                 {HeadAt(0, -7.9f, 6.3f), 1.95f},
                 {HeadAt(0, -7.6f, 1.8f), 1.7f, {}, 0.3f},
                 {HeadAt(0.3f, -7.4f, -1.8f), 1.05f, {}, 0.6f},
                 {HeadAt(0.6f, -8.2f, -5), 0, {}, 0.9f}});
}

void Queue(CHairdresser& on) {
    on.AddRibbon(HeadAt(0, -4.9f, 3.6f), At(0, -1, -0.7f), 0.9f);
    on.AddBunch({{HeadAt(0, -4, 4.2f), 0.7f},
                 {HeadAt(0, -6, 2.4f), 1.25f},
                 {HeadAt(0, -6.7f, -0.4f), 1.1f, {}, 0.3f},
                 {HeadAt(0, -7.3f, -3.4f), 0, {}, 0.6f}});
}

void TwinTails(CHairdresser& on) {
    for (const float side : SIDES) {
        on.AddRibbon(HeadAt(side * 3.9f, -2.6f, 8), At(side, -0.5f, 0.5f), 0.85f);
        on.AddBunch({{HeadAt(side * 3, -2.2f, 7.6f), 0.6f},
                     {HeadAt(side * 5.1f, -3.2f, 8.2f), 1.2f},
                     {HeadAt(side * 6.3f, -3.8f, 5.4f), 1.55f},
                     {HeadAt(side * 5.8f, -3.8f, 2), 1.1f, {}, 0.4f},
                     {HeadAt(side * 6.6f, -4.2f, -0.6f), 0, {}, 0.8f}},
                    4);
    }
}

void Braid(CHairdresser& on) {
    on.AddBraid({HeadAt(0, -4.2f, 5), HeadAt(0, -5.9f, 1.5f), HeadAt(0, -7.2f, -4), HeadAt(0, -7.6f, -11)},
                1.35f, 7);
}

void AddFrontBraid(CHairdresser& on, float side, float radius) {
    on.AddBraid(
        {HeadAt(side * 3.2f, -2.2f, 5), HeadAt(side * 4.1f, -0.4f, 1.4f), HeadAt(side * 4.2f, 3.2f, -1.8f),
         HeadAt(side * 3.9f, 5.7f, -5.4f), HeadAt(side * 3.7f, 6.4f, -9)},
        radius, 7);
}
void SideBraid(CHairdresser& on) { AddFrontBraid(on, -1, 1.3f); }
void TwinBraids(CHairdresser& on) {
    for (const float side : SIDES) AddFrontBraid(on, side, 0.95f);
}

void Wreath(CHairdresser& on) {
    TArray<Coord3f> path;
    for (float around = -180; around <= 200; around += 38)
        path.Add(on(around, 22 + 24 * std::cos(around * TURN_DEGREE), 0.8f));
    on.AddBraid(path, 1.15f, 13);
}

// Sorted from masculine to feminine within each people.
constexpr struct {
    void (*cut)(CHairdresser&, float size);
    float size;
    void (*fringe)(CHairdresser&) = nullptr;
    void (*tie)(CHairdresser&) = nullptr;
} STYLES[HEAD_HAIRS] = {
    {Tousled, 0, SweptFringe},
    {Balding, 0},
    {Shorn, 0.25f},
    {Swept, 1.3f},
    {Spiky, 1.6f},
    {Taut, -20, Curtains, Queue},
    {Curly, 0.5f},
    {Loose, 5},
    {Taut, 30, SweptFringe, Tail},
    {Taut, 52, Wisps, Knot},
    {Wavy, 0.5f},
    {Taut, -10, Curtains, Braid},
    {Wavy, 8, SweptFringe},
    {Bobbed, -0.8f, SweptFringe},
    {Taut, -20, Wisps, Wreath},
    {Taut, -20, BluntFringe, TwinBraids},

    {Tousled, 0, Curtains},
    {Spiky, 2.8f, SweptFringe},
    {Shorn, 0, nullptr, Knot},
    {Balding, 3, nullptr, Queue},
    {Bobbed, -3, BluntFringe},
    {Taut, 30, nullptr, Tail},
    {Swept, 0.9f, nullptr, Braid},
    {Loose, 4, nullptr, Knot},
    {Taut, -14, Curtains, Bun},
    {Bobbed, 9, BluntFringe},
    {Taut, 20, BluntFringe, TwinBuns},
    {Taut, -20, SweptFringe, SideBraid},
    {Bobbed, 0, BluntFringe},
    {Taut, 20, SweptFringe, TwinTails},

    {Shorn, 0},
    {Crested, 2.2f},
    {Swept, 2.1f},
    {Crested, 4, nullptr, Queue},
    {Rows, 0},
    {Locs, -1.5f},
    {Curly, 1},
    {Locs, 5},
    {Rows, 0, nullptr, Knot},
    {Curly, 2.2f},
    {Rows, 0, nullptr, Braid},
    {Locs, 1.5f, nullptr, Knot},
    {Wavy, 5},
    {Rows, 0, Wisps, Tail},
    {Curly, 0.4f, nullptr, TwinBuns},
    {Rows, 0, nullptr, TwinBraids},
    {Wavy, 8, nullptr, Wreath},
};
constexpr HeadKinds KINDS[CHAR_APPEARANCE_SEXES][CHAR_APPEARANCE_CHAPTERS] = {{{0, 12}, {16, 25}, {30, 42}},
                                                                              {{5, 16}, {20, 30}, {34, 47}}};

}  // namespace

HeadKinds HeadGetHairs(ECharSex sex, uint32_t race) { return KINDS[sex][race]; }

Part HeadMakeHair(const Body& body, uint32_t kind) {
    const auto& [cut, size, fringe, tie] = STYLES[kind];
    CHairdresser on(body);
    cut(on, size);
    if (fringe) fringe(on);
    if (tie) tie(on);
    return on.Finish();
}
