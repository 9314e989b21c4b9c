// A device of the OpenGL ES driver that draws in memory, for tests that look at the pixels.
#pragma once

#include "Engine/Gr/Gles3/Gles3Driver.h"
#include "Tests/Engine/Gr/Driver/DeviceTest.h"

class Gles3 : public MemoryDeviceTest {
protected:
    Gles3() {
        static CGles3Driver s_driver;
        Create(GR_INTERFACE_GLES3, s_driver);
    }
};
