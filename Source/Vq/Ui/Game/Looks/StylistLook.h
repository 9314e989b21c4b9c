// What a stylist can change of a character's appearance word: in each slot one of so many choices, his size,
// and his sex.
//
//     word = StylistChoose(word, CHAR_APPEARANCE_HAIR, hair);
#pragma once

#include "Vq/Const/ConstAppearance.h"

// How many there are for his profession and sex. 0 for slots that can't be changed.
uint32_t StylistGetCount(uint32_t word, ECharAppearance slot);
// One beyond the last choice is the first again; any other that doesn't exist, such as -1, is the last.
uint32_t StylistChoose(uint32_t word, ECharAppearance slot, uint32_t choice);
uint32_t StylistChooseRandom(uint32_t word);
// Keeps all choices, so that switching back loses none.
uint32_t StylistSwitchSex(uint32_t word);
// With the last choice in place of those that his sex lacks.
uint32_t StylistFit(uint32_t word);

// Choices of size, from the smallest. One in the middle is the size that characters begin with.
constexpr uint32_t STYLIST_SIZES = 16, STYLIST_SIZE_USUAL = 8;
uint32_t StylistGetSize(uint32_t word);
uint32_t StylistSetSize(uint32_t word, uint32_t size);

// Another hair style in the place of one that shows too little of its colour.
uint32_t StylistShowHairColor(uint32_t word);
