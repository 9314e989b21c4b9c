// The choices within an appearance word, which packs a character's looks. They depend on its chapter, sex and
// profession.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstAppearance.h"

constexpr uint32_t CR_OPTIONS_MAX = 16;
constexpr int32_t CR_BODY_SCALE_MIN = -8, CR_BODY_SCALE_MAX = 7;

// The values that the chapter offers for the face, the hair, or the colour of hair or skin. No value comes
// twice, and there are at most CR_OPTIONS_MAX.
TArray<uint32_t> CrAppearanceGetOptions(uint32_t word, ECharAppearance property);
uint32_t CrAppearanceChange(uint32_t word, ECharAppearance property, uint32_t value);

int32_t CrAppearanceGetBodyScale(uint32_t word);
constexpr uint32_t CrAppearancePackBodyScale(int32_t scale) { return static_cast<uint32_t>(scale) & 0xF; }

// 0 if the chapter lacks the profession.
uint32_t CrRandomAppearance(uint32_t race, uint32_t profession, ECharSex sex);
