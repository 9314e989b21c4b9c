// The choices within an appearance word. Its chapter, sex and profession decide which there are.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstAppearance.h"

constexpr uint32_t CR_OPTIONS_MAX = 16;
constexpr int32_t CR_BODY_SCALE_MIN = -8, CR_BODY_SCALE_MAX = 7;

// The values that the chapter offers for face, hair, its colour or the skin's: each once, and at most
// CR_OPTIONS_MAX.
TArray<uint32_t> CrAppearanceGetOptions(uint32_t word, ECharAppearance property);
uint32_t CrAppearanceChange(uint32_t word, ECharAppearance property, uint32_t value);

int32_t CrAppearanceGetBodyScale(uint32_t word);
constexpr uint32_t CrAppearancePackBodyScale(int32_t scale) { return static_cast<uint32_t>(scale) & 0xF; }

// 0 where the chapter lacks the profession.
uint32_t CrRandomAppearance(uint32_t race, uint32_t profession, ECharSex sex);
