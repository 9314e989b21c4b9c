// The OpenGL ES driver without a window, as long as the object lives.
#pragma once

#include <cstdlib>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Gles3/Gles3Driver.h"

class BenchDriver {
public:
    BenchDriver() {
        unsetenv("DISPLAY");
        unsetenv("WAYLAND_DISPLAY");
        PropContextSetDefault(&m_context);
        DdiDriverRegister(GR_INTERFACE_GLES3, &m_driver);
    }

private:
    PropContext m_context{true};
    CGles3Driver m_driver;
};
