#include <gtest/gtest.h>

#include "Engine/Gr/Gles3/Gles3Driver.h"

TEST(Gles3Driver, CountsAGpuAsAGoodOneUnlessItKnowsBetter) {
    constexpr uint64_t MIB = 1 << 20;
    EXPECT_EQ(Gles3GetVideoMemory("Some GPU", 0), 1024 * MIB);
    EXPECT_EQ(Gles3GetVideoMemory("Some GPU", 256 * MIB), 256 * MIB);
    EXPECT_EQ(Gles3GetVideoMemory("llvmpipe (LLVM 15)", 8192 * MIB), 64 * MIB);
}
