// The changes that a stylist can make to a character's appearance word: a number of choices in each slot, his
// size and his sex.
//
//     word = StylistChoose(word, CHAR_APPEARANCE_HAIR, hair);
#pragma once

#include "Vq/Const/ConstAppearance.h"

// How many choices the character's profession and sex have. 0 for slots that can't be changed.
uint32_t StylistGetCount(uint32_t word, ECharAppearance slot);
// The choice after the last is the first again. Any other choice that doesn't exist, such as -1, is the last.
uint32_t StylistChoose(uint32_t word, ECharAppearance slot, uint32_t choice);
uint32_t StylistChooseRandom(uint32_t word);
// Keeps the choices, also those that the other sex lacks.
uint32_t StylistSwitchSex(uint32_t word);
// Replaces choices that the character's sex lacks by its last one.
uint32_t StylistFit(uint32_t word);

// Sizes, from the smallest. Characters begin with the middle one.
constexpr uint32_t STYLIST_SIZES = 16, STYLIST_SIZE_USUAL = 8;
uint32_t StylistGetSize(uint32_t word);
uint32_t StylistSetSize(uint32_t word, uint32_t size);

// Replaces a hair style that shows too little of its colour by another.
uint32_t StylistShowHairColor(uint32_t word);
