// The programs that search the screen around each pixel, as texts for the assembler.
#pragma once

#include <string>

extern const char POST_SEARCH_VERTEX[];  // for both
std::string PostProcWriteSsao();
std::string PostProcWriteFxaa();
