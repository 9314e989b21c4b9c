#include "Engine/Services/PostProc/PostProcSearch.h"

#include "Base/Rtl/Format.h"

const char POST_SEARCH_VERTEX[] = R"(vs_3_0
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
std::string PostProcWriteSsao() {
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
std::string PostProcWriteFxaa() {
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
