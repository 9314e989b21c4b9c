#include "Engine/Services/PostProc/PostProcPrograms.h"

#include <algorithm>
#include <array>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Shader/MaterialWriter.h"

// Every pass draws a quad, or a grid, from (0, 0) at the top left to (1, 1). A pixel gets the coordinate of
// its top left corner, so that half a texel more is a texel's middle.

namespace {

// Packed blocks of states
constexpr uint32_t SOURCE_BLEND = 19, DEST_BLEND = 20, BLEND = 27;
constexpr uint32_t SOURCE_ALPHA = 5, INVERSE_SOURCE_ALPHA = 6;
constexpr uint32_t ADDRESS_U = 1, ADDRESS_V = 2, MAG_FILTER = 5, MIN_FILTER = 6;
constexpr uint32_t CLAMP = 3, POINT = 1, LINEAR = 2;

// c1 holds 2, −2, −1 and 1 in all vertex programs, and r0 becomes the position.
std::string MakeVertex(std::string_view constants, std::string_view coords) {
    return StrPrintf(R"(vs_1_1
        %s
        def c1, 2, -2, -1, 1
        dcl_position v0
        mad r0.xy, v0, c1, c1.zw
        mov r0.zw, c1.w
        sub r0.z, r0.z, r0.w
        mov oPos, r0
        %s)",
                     constants, coords);
}

// One texture at its texels' middles, and perhaps another.
const std::string VERTEX_PLAIN = MakeVertex(R"(constant ScreenDimsInv c0
        def c2, 0.5, 0, 0, 0)",
                                            R"(mov r1, c0
        mad oT0.xy, r1, c2.x, v0)");
const std::string VERTEX_TWO = MakeVertex(R"(constant ScreenDimsInv c0
        constant BloomDimsInv c3
        def c2, 0.5, 0, 0, 0)",
                                          R"(mov r1, c0
        mov r2, c3
        mad oT0.xy, r1, c2.x, v0
        mad oT1.xy, r2, c2.x, v0)");

constexpr char PIXEL_COPY[] = R"(ps_1_1
    tex t0
    mov r0, t0)";

// Sixteen texels by four reads, of which bright ones keep most.
const std::string VERTEX_BRIGHT = MakeVertex(R"(constant ScreenDimsInv c0
        def c2, 1, 3, 0, 0)",
                                             R"(mov r1, c0
        mad oT0.xy, r1, c2.x, v0
        mad oT1.xy, r1, c2.yx, v0
        mad oT2.xy, r1, c2.xy, v0
        mad oT3.xy, r1, c2.y, v0)");
constexpr char PIXEL_BRIGHT[] = R"(ps_1_1
    def c0, 0.25, 0.25, 0.25, 0.25
    def c1, 0.2125, 0.7154, 0.0721, 0
    tex t0
    tex t1
    tex t2
    tex t3
    mul r0, t0, c0
    mad r0, t1, c0, r0
    mad r0, t2, c0, r0
    mad r0, t3, c0, r0
    dp3 r1, r0, c1
    mul r0, r0, r1)";

// Seven texels in a row by four reads. c0: the texel's size, 0 and the width of the blur.
std::string MakeBlur(char axis) {
    return MakeVertex(
        "constant BlurParams c0\n def c2, 0.5, 0, 0, 0\n"
        "def c3, -2.247664, -0.444672, 1.339244, 3",
        StrPrintf(R"(mov r1, c0
        mad r2.xy, r1, c2.x, v0
        mov r1.xy, c2.y
        mul r1.%c, c0.%c, c0.w
        mad oT0.xy, r1, c3.x, r2
        mad oT1.xy, r1, c3.y, r2
        mad oT2.xy, r1, c3.z, r2
        mad oT3.xy, r1, c3.w, r2)",
                  axis, axis));
}
constexpr char PIXEL_BLUR[] = R"(ps_1_1
    def c0, 0.1479136, 0.1479136, 0.1479136, 0.1479136
    def c1, 0.4874275, 0.4874275, 0.4874275, 0.4874275
    def c2, 0.3280261, 0.3280261, 0.3280261, 0.3280261
    def c3, 0.03663285, 0.03663285, 0.03663285, 0.03663285
    tex t0
    tex t1
    tex t2
    tex t3
    mul r0, t0, c0
    mad r0, t1, c1, r0
    mad r0, t2, c2, r0
    mad r0, t3, c3, r0)";

// The part of the source that holds the level: c0 is its left, top, right and bottom.
const std::string VERTEX_REGION = MakeVertex(R"(constant ScreenViewport c0)", R"(mov r1, c0
        sub r1.zw, r1, r1.xxxy
        mad oT0.xy, v0, r1.zw, r1.xy)");
// Nine reads about the place, clamped to the region.
std::string MakeBloom(float start, float axis, float diagonal, float inset, bool isFirst) {
    std::string text = StrPrintf(R"(ps_2_0
        constant ScreenViewport c0
        constant ScreenDimsInv c1
        def c2, %f, %f, %f, %f
        def c3, 0.25, 0.125, 0.0625, 0
        def c4, 0.299, 0.587, 0.114, 0
        dcl t0.xy
        dcl_2d s0
        mov r1, c1
        mad r3.xy, r1, c2.w, c0
        mad r4.xy, r1, -c2.w, c0.zw
        mad r0.xy, r1, c2.x, t0
        )",
                                 start, axis, diagonal, inset);
    const auto read = [&text](const char* offset, const char* weight, bool isSum) {
        text += StrPrintf("%s\nmax r2.xy, r2, r3\nmin r2.xy, r2, r4\ntexld r2, r2, s0\n", offset);
        text +=
            isSum ? StrPrintf("mad r5, r2, c3.%s, r5\n", weight) : StrPrintf("mul r5, r2, c3.%s\n", weight);
    };
    read("mov r2.xy, r0", "x", false);
    for (const char* axisName : {"x", "y"})
        for (const char* sign : {"", "-"})
            read(StrPrintf("mov r2.xy, r0\nmad r2.%s, r1, %sc2.y, r0", axisName, sign).c_str(), "y", true);
    for (const char* signX : {"", "-"})
        for (const char* signY : {"", "-"})
            read(StrPrintf("mad r2.x, r1, %sc2.z, r0\nmad r2.y, r1, %sc2.z, r0", signX, signY).c_str(), "z",
                 true);
    if (isFirst) text += "dp3 r6, r5, c4\nmul r5, r5, r6\n";
    return text + "mov oC0, r5";
}

// Bloom over the scene: t0 is the scene, t1 the bloom, c0 its amount.
constexpr char PIXEL_COMPOSITE[] = R"(ps_1_1
    constant BloomAmount c0
    tex t0
    tex t1
    mul_x2 r0, t1, c0
    add r0, r0, t0)";
constexpr char PIXEL_COMPOSITE_SCREEN[] = R"(ps_1_1
    constant BloomAmount c0
    tex t0
    tex t1
    mul_x2_sat r0, t1, c0
    mad r0, t0, 1-r0, r0)";
constexpr char PIXEL_COMPOSITE_SATURATION[] = R"(ps_1_1
    constant BloomAmount c0
    constant PostProcSaturation c1
    def c2, 0.2125, 0.7154, 0.0721, 0
    tex t0
    tex t1
    dp3 r1, t0, c2
    mov_sat r0, c1
    lrp r1, r0, t0, r1
    mul_x2 r0, t1, c0
    add r0, r0, r1)";
// Dark parts take the tint by multiplying, bright ones as light that is added.
constexpr char PIXEL_COMPOSITE_TINT[] = R"(ps_2_0
    constant BloomAmount c0
    constant PostProcSaturation c1
    constant PostProcTintColor c2
    constant PostProcTintColorComp c3
    def c4, 0.2125, 0.7154, 0.0721, 1
    dcl t0.xy
    dcl t1.xy
    dcl_2d s0
    dcl_2d s1
    texld r0, t0, s0
    texld r1, t1, s1
    dp3 r2, r0, c4
    mov r3, c1
    lrp r4, r3, r0, r2
    mul r5, r4, c2
    sub r6, c4.w, r4
    mul r6, r6, c3
    sub r6, c4.w, r6
    mul r2, r2, r2
    lrp r7, r2, r6, r5
    mov r3, c2.w
    lrp r4, r3, r7, r4
    add r1, r1, r1
    mad r4, r1, c0, r4
    mov oC0, r4)";

// Three waves shift the grid, and none its rim. c4: amplitude, scale, phase.
std::string MakeDistortionVertex() {
    const auto wave = [](const char* target, const char* way) {
        return StrPrintf(R"(mad r3.x, %s, c4.y, c4.z
            mad r3.x, r3.x, c5.x, c5.y
            frc r3.x, r3.x
            mad r3.x, r3.x, c5.z, c5.w
            sincos r4.xy, r3.x, c5, c5
            mul %s, r4.y, c4.x
            )",
                         way, target);
    };
    return R"(vs_2_0
        constant ScreenDimsInv c0
        constant BloomDimsInv c3
        constant DistortAFT c4
        def c1, 2, -2, -1, 1
        def c2, 0.5, 1.41421356, 10, 0.33333333
        def c5, 0.15915494, 0.5, 6.28318531, -3.14159265
        def c6, 0.001, 0, 0, 0
        dcl_position v0
        sub r0.xy, v0, c2.x
        mov r0.zw, c6.y
        dp3 r1.w, r0, r0
        rsq r1.w, r1.w
        mul r1.xy, r0, r1.w
        mov r1.z, c6.y
        dp3 r2.x, r0, r1
        add r2.y, r0.x, r0.y
        sub r2.z, r0.y, r0.x
        mul r2.yz, r2, c2.y
        )" +
           wave("r5.x", "r2.x") + wave("r5.y", "r2.y") + wave("r5.z", "r2.z") +
           R"(mul r5.yz, r5, c2.y
        mul r6.xy, r1, r5.x
        add r6.xy, r6, r5.y
        sub r6.x, r6.x, r5.z
        add r6.y, r6.y, r5.z
        sub r7.xy, c1.w, v0
        min r7.xy, r7, v0
        mul r7.xy, r7, c2.z
        min r7.xy, r7, c1.w
        mul r7.x, r7.x, r7.y
        sge r7.y, r7.x, c6.x
        mul r7.x, r7.x, r7.y
        mul r7.x, r7.x, c2.w
        mad r6.xy, r6, r7.x, v0
        mad r0.xy, r6, c1, c1.zw
        mov r0.z, c6.y
        mov r0.w, c1.w
        mov oPos, r0
        mov r1, c0
        mov r2, c3
        mad oT0.xy, r1, c2.x, v0
        mad oT1.xy, r2, c2.x, v0)";
}

// The last picture, larger or smaller about the screen's middle. c3: where it begins, its size, and amount.
const std::string VERTEX_MOTION_BLUR = MakeVertex(R"(constant ScreenDimsInv c0
        constant MotionBlur c3
        def c2, 0.5, 0, 0, 0)",
                                                  R"(mov r1, c0
        mad r1.xy, r1, c2.x, v0
        mad oT0.xy, r1, c3.y, c3.x)");
constexpr char PIXEL_MOTION_BLUR[] = R"(ps_1_1
    constant MotionBlur c0
    tex t0
    mov r0, t0
    mov r0.a, c0)";

// Darkens what is there by the mask.
constexpr char PIXEL_TRANSFER[] = R"(ps_2_0
    constant TransferAmount c0
    def c1, 0, 1, 0, 0
    dcl t0.xy
    dcl_2d s0
    texld r0, t0, s0
    mov r1, c1.x
    mad r1.w, r0.x, -c0.x, c1.y
    mov oC0, r1)";

constexpr char VERTEX_3[] = R"(vs_3_0
    constant ScreenDimsInv c0
    def c1, 2, -2, -1, 1
    def c2, 0.5, 0, 0, 0
    dcl_position v0
    dcl_position o0
    dcl_texcoord0 o1
    mad r0.xy, v0, c1, c1.zw
    mov r0.z, c2.y
    mov r0.w, c1.w
    mov o0, r0
    mov r1, c0
    mad r1.xy, r1, c2.x, v0
    mov r1.zw, c2.y
    mov o1, r1)";

// How much of the sky over each point other surfaces hide. From the point, eight ways go out over the screen;
// wherever something rises higher over the point's own surface than all before it on the way, it hides more.
// c0: reach, angle that doesn't count, exponent.
std::string MakeSsao() {
    // The place in view space of what the screen shows at a coordinate; w becomes 1 over the clip space's.
    const auto findPlace = [](const char* target, const char* at) {
        return StrPrintf(R"(texldl r20, %s, s0
            mad r21.xy, %s, c8.x, c8.yz
            mul r21.y, r21.y, c8.y
            mad r22, r21.x, c2, c5
            mad r22, r21.y, c3, r22
            mad r22, r20.x, c4, r22
            rcp r20.w, r22.w
            mul %s.xyz, r22, r20.w
            mov %s.w, r22.w
            )",
                         at, at, target, target);
    };
    std::string text = R"(ps_3_0
        constant SsaoParams c0
        constant ScreenDimsInv c1
        constant ProjInv0 c2
        constant ProjInv1 c3
        constant ProjInv2 c4
        constant ProjInv3 c5
        constant ProjScale c6
        def c8, 2, -1, -1, 0
        def c9, 12.9898, 78.233, 43758.55, 6.28318531
        def c10, 0.70710678, 0.125, 0.5, 1
        defi i0, 8, 0, 0, 0
        defi i1, 4, 0, 0, 0
        dcl_texcoord0 v0
        dcl_2d s0
        mov r0, c8.w
        mov r0.xy, v0
        )";
    text += findPlace("r1", "r0");
    // Which way the surface looks, from the nearer neighbours
    const struct {
        const char *place, *offset;
    } neighbours[] = {{"r2", "mov r6, r0\nadd r6.x, r0.x, -c1.x"},
                      {"r3", "mov r6, r0\nadd r6.x, r0.x, c1.x"},
                      {"r4", "mov r6, r0\nadd r6.y, r0.y, -c1.y"},
                      {"r5", "mov r6, r0\nadd r6.y, r0.y, c1.y"}};
    for (const auto& neighbour : neighbours)
        text += std::string(neighbour.offset) + "\n" + findPlace(neighbour.place, "r6");
    text += R"(sub r2, r1, r2
        sub r3, r3, r1
        sub r4, r1, r4
        sub r5, r5, r1
        sub r6.x, r3_abs.z, r2_abs.z
        cmp r2.xyz, r6.x, r2, r3
        sub r6.x, r5_abs.z, r4_abs.z
        cmp r4.xyz, r6.x, r4, r5
        crs r7.xyz, r2, r4
        nrm r7.xyz, r7
        dp3 r6.x, r7, r1
        cmp r7.xyz, r6.x, -r7, r7

        // The first way, turned by chance, and as long as a step of the reach is here
        mul r8.x, r0.x, c9.x
        mad r8.x, r0.y, c9.y, r8.x
        sincos r9.xy, r8.x
        mul r8.x, r9.y, c9.z
        frc r8.x, r8.x
        mul r8.x, r8.x, c9.w
        sincos r9.xy, r8.x
        mul r10.x, c0.x, r1.w
        mul r10.x, r10.x, c10.y
        mov r11, c8.w
        rep i0
            mul r12.x, r9.x, c6.x
            mul r12.y, r9.y, c6.y
            mul r12.xy, r12, r10.x
            mov r13, r0
            mov r14.x, c0.y
            rep i1
                add r13.xy, r13, r12
                rcp r15.x, c1.x
                rcp r15.y, c1.y
                mul r16.xy, r13, r15
                frc r17.xy, r16
                sub r16.xy, r16, r17
                add r16.xy, r16, c10.z
                mul r16.xy, r16, c1
                mov r16.zw, c8.w
                )";
    text += findPlace("r17", "r16");
    text += R"(sub r17.xyz, r17, r1
                dp3 r18.x, r17, r17
                rsq r18.y, r18.x
                dp3 r18.z, r17, r7
                mul r18.z, r18.z, r18.y
                rcp r18.w, c0.x
                mul r18.w, r18.w, r18.w
                mul r18.x, r18.x, r18.w
                sub r18.x, c10.w, r18.x
                sub r19.x, r18.z, r14.x
                if_gt r18.x, c8.w
                    if_gt r19.x, c8.w
                        mad r11.x, r19.x, r18.x, r11.x
                        mov r14.x, r18.z
                    endif
                endif
            endrep
            mul r9.xy, r9, c10.x
            sub r20.x, r9.x, r9.y
            add r20.y, r9.x, r9.y
            mov r9.xy, r20
        endrep
        mul r11.x, r11.x, c10.y
        max r11.x, r11.x, c8.w
        pow r11.x, r11.x, c0.z
        sub_sat r11, c10.w, r11.x
        mov r11.w, c10.w
        mov oC0, r11)";
    return text;
}

// Smooths edges of the finished picture. Where brightness jumps, the edge is followed both ways to its ends;
// the nearer the end, the more the pixel takes of what lies across.
std::string MakeFxaa() {
    std::string text = R"(ps_3_0
        constant ScreenDimsInv c0
        def c1, 0, 1, 2, 0.5
        def c2, 0.166, 0.0833, 0.75, 0.25
        def c3, 0.08333333, 3, -2, 0
        def c10, 1, 1.5, 2, 4
        def c11, 12, 0, 0, 0
        dcl_texcoord0 v0
        dcl_2d s0
        mov r0, c1.x
        mov r0.xy, v0
        texldl r1, r0, s0
        )";
    // Brightness of the neighbours: r2 north, south, west, east; r3 the corners.
    const struct {
        const char *target, *x, *y;
    } reads[] = {{"r2.x", "0", "-"}, {"r2.y", "0", "+"}, {"r2.z", "-", "0"}, {"r2.w", "+", "0"},
                 {"r3.x", "-", "-"}, {"r3.y", "+", "-"}, {"r3.z", "-", "+"}, {"r3.w", "+", "+"}};
    for (const auto& read : reads) {
        text += "mov r4, r0\n";
        for (const auto& [axis, way] : {std::pair("x", read.x), std::pair("y", read.y)})
            if (*way != '0')
                text += StrPrintf("add r4.%s, r0.%s, %sc0.%s\n", axis, axis, *way == '-' ? "-" : "", axis);
        text += StrPrintf("texldl r5, r4, s0\nmov %s, r5.y\n", read.target);
    }
    text += R"(// The range of brightness about the pixel
        min r4.xy, r2, r2.zwzw
        min r4.x, r4.x, r4.y
        min r4.x, r4.x, r1.y
        max r5.xy, r2, r2.zwzw
        max r5.x, r5.x, r5.y
        max r5.x, r5.x, r1.y
        sub r4.y, r5.x, r4.x
        mul r4.z, r5.x, c2.x
        max r4.z, r4.z, c2.y
        mov r20, r1
        if_ge r4.y, r4.z
            // How much the pixel stands out from all of them: for dots and thin lines
            add r5.xy, r2, r2.zwzw
            add r5.x, r5.x, r5.y
            add r5.zw, r3.xyxy, r3.zwzw
            add r5.z, r5.z, r5.w
            mad r5.x, r5.x, c1.z, r5.z
            mad r5.x, r5.x, c3.x, -r1.y
            rcp r5.y, r4.y
            mul_sat r5.x, r5_abs.x, r5.y
            mad r5.y, r5.x, c3.z, c3.y
            mul r5.x, r5.x, r5.x
            mul r5.x, r5.x, r5.y
            mul r5.x, r5.x, r5.x
            mul r5.x, r5.x, c2.z

            // Whether the edge runs along x: r6.x compares bends down the columns with those along the rows
            add r6.x, r2.x, r2.y
            mad r6.x, r1.y, c3.z, r6.x
            add r6.y, r2.z, r2.w
            mad r6.y, r1.y, c3.z, r6.y
            add r7.x, r3.x, r3.z
            mad r7.x, r2.z, c3.z, r7.x
            add r7.y, r3.y, r3.w
            mad r7.y, r2.w, c3.z, r7.y
            add r7.z, r3.x, r3.y
            mad r7.z, r2.x, c3.z, r7.z
            add r7.w, r3.z, r3.w
            mad r7.w, r2.y, c3.z, r7.w
            mul r6.x, r6_abs.x, c1.z
            mul r6.y, r6_abs.y, c1.z
            add r6.x, r6.x, r7_abs.x
            add r6.x, r6.x, r7_abs.y
            add r6.y, r6.y, r7_abs.z
            add r6.y, r6.y, r7_abs.w
            sub r6.x, r6.x, r6.y

            // r8: the two neighbours across the edge; r9: a step across; r10: a step along
            cmp r8.xy, r6.x, r2, r2.zwzw
            mov r9, c1.x
            mov r10, c1.x
            cmp r9.x, r6.x, c1.x, c0.x
            cmp r9.y, r6.x, c0.y, c1.x
            cmp r10.x, r6.x, c0.x, c1.x
            cmp r10.y, r6.x, c1.x, c0.y
            sub r11.x, r8.x, r1.y
            sub r11.y, r8.y, r1.y
            // The steeper side is where the edge is
            sub r11.z, r11_abs.x, r11_abs.y
            cmp r9.xy, r11.z, -r9, r9
            cmp r8.x, r11.z, r8.x, r8.y
            max r11.w, r11_abs.x, r11_abs.y
            mul r11.w, r11.w, c2.w
            add r8.x, r8.x, r1.y
            mul r8.x, r8.x, c1.w

            // Along the border between both rows, until the brightness leaves that of the border. r12 and r13 are
            // the ends, r14 tells which of them go on, and r15 how far the brightness is off there.
            mov r18, r0
            mad r18.xy, r9, c1.w, r0
            mov r12, r18
            mov r13, r18
            mov r14, c1.y
            )";
    for (const char* step : {"c10.x", "c10.y", "c10.z", "c10.w", "c11.x"})
        text += StrPrintf(R"(mul r16.xy, r14, %s
            mad r12.xy, r10, -r16.x, r12
            mad r13.xy, r10, r16.y, r13
            texldl r17, r12, s0
            sub r15.x, r17.y, r8.x
            texldl r17, r13, s0
            sub r15.y, r17.y, r8.x
            sub r16.xy, r15_abs, r11.w
            cmp r14.xy, r16, c1.x, c1.y
            )",
                          step);
    text += R"(sub r12.xy, r18, r12
            add r12.x, r12.x, r12.y
            sub r13.xy, r13, r18
            add r12.y, r13.x, r13.y
            // The nearer end counts, if the brightness there leaves to the other side than the pixel's
            sub r16.x, r12.y, r12.x
            cmp r15.x, r16.x, r15.x, r15.y
            min r16.y, r12.x, r12.y
            add r16.z, r12.x, r12.y
            rcp r16.z, r16.z
            mad r16.y, r16.y, -r16.z, c1.w
            sub r16.x, r1.y, r8.x
            mul r16.x, r16.x, r15.x
            cmp r16.y, r16.x, c1.x, r16.y
            max r16.y, r16.y, r5.x
            mad r0.xy, r9, r16.y, r0
            texldl r20, r0, s0
        endif
        mov r20.w, c1.y
        mov oC0, r20)";
    return text;
}

struct Program {
    std::string vertex, pixel;
    uint32_t layers = 1;   // textures of the material
    uint32_t samples = 1;  // that the pixel program reads, layer after layer
    bool isBlended = false;
    bool isSmooth = true;
};

Program MakeProgram(EPostProgram program) {
    switch (program) {
        case POST_PROGRAM_COPY: return {VERTEX_PLAIN, PIXEL_COPY};
        case POST_PROGRAM_BRIGHT: return {VERTEX_BRIGHT, PIXEL_BRIGHT, 1, 4};
        case POST_PROGRAM_BLUR_H: return {MakeBlur('x'), PIXEL_BLUR, 1, 4};
        case POST_PROGRAM_BLUR_V: return {MakeBlur('y'), PIXEL_BLUR, 1, 4};
        case POST_PROGRAM_BLOOM_FIRST: return {VERTEX_REGION, MakeBloom(1, 1.5f, 1.589754f, 1, true)};
        case POST_PROGRAM_BLOOM_DOWN: return {VERTEX_REGION, MakeBloom(1, 1.5f, 1.589754f, 1, false)};
        case POST_PROGRAM_BLOOM_UP: return {VERTEX_REGION, MakeBloom(0.25f, 1, 1, 0.5f, false)};
        case POST_PROGRAM_COMPOSITE: return {VERTEX_TWO, PIXEL_COMPOSITE, 2, 2};
        case POST_PROGRAM_COMPOSITE_SCREEN: return {VERTEX_TWO, PIXEL_COMPOSITE_SCREEN, 2, 2};
        case POST_PROGRAM_COMPOSITE_SATURATION: return {VERTEX_TWO, PIXEL_COMPOSITE_SATURATION, 2, 2};
        case POST_PROGRAM_COMPOSITE_TINT: return {VERTEX_TWO, PIXEL_COMPOSITE_TINT, 2, 2};
        case POST_PROGRAM_COMPOSITE_DISTORTION: return {MakeDistortionVertex(), PIXEL_COMPOSITE_TINT, 2, 2};
        case POST_PROGRAM_MOTION_BLUR: return {VERTEX_MOTION_BLUR, PIXEL_MOTION_BLUR, 1, 1, true};
        case POST_PROGRAM_TRANSFER: return {VERTEX_PLAIN, PIXEL_TRANSFER, 1, 1, true};
        case POST_PROGRAM_SSAO: return {VERTEX_3, MakeSsao(), 1, 1, false, false};
        case POST_PROGRAM_FXAA: return {VERTEX_3, MakeFxaa()};
        case POST_PROGRAMS: break;
    }
    ASSERT_NO_CASE(program);
}

ShaderAssembly Assemble(const std::string& text) {
    auto assembly = ShaderAssemble(text);
    if (!assembly) LogPrintf(LOG_FATAL, "%s", assembly.Error());
    ASSERT(assembly);
    return std::move(*assembly);
}

ByteArray MakeMaterial(const Program& program) {
    MaterialShaders shaders{
        .textures = {}, .programs = {Assemble(program.vertex), Assemble(program.pixel)}, .techniques = {}};
    const uint32_t filter = program.isSmooth ? LINEAR : POINT;
    for (uint32_t layer = 0; layer < program.layers; ++layer)
        shaders.textures.Add({static_cast<int32_t>(layer),
                              {1u << ADDRESS_U | 1u << ADDRESS_V | 1u << MAG_FILTER | 1u << MIN_FILTER, CLAMP,
                               CLAMP, filter, filter}});
    MaterialPass pass{.pixelProgram = 1, .vertexProgram = 0};
    for (uint32_t i = 0; i < program.samples; ++i) pass.textures.Add(std::min(i, program.layers - 1));
    if (program.isBlended)
        pass.states = {1u << SOURCE_BLEND | 1u << DEST_BLEND | 1u << BLEND, 0, SOURCE_ALPHA,
                       INVERSE_SOURCE_ALPHA, 1};
    shaders.techniques.Add({.name = "low",
                            .passes = {std::move(pass)},
                            .pixelVersion = static_cast<uint16_t>(shaders.programs[1].tokens[0]),
                            .vertexVersion = static_cast<uint16_t>(shaders.programs[0].tokens[0])});
    return MaterialWrite({.textureCount = static_cast<uint8_t>(program.layers)}, shaders);
}

}  // namespace

std::span<const std::byte> PostProcGetProgram(EPostProgram program) {
    static std::array<ByteArray, POST_PROGRAMS> materials;
    ByteArray& material = materials[program];
    if (material.IsEmpty()) material = MakeMaterial(MakeProgram(program));
    return material;
}
