// The approximations of Math.h for four values at once, with the same bits.
#pragma once

#include "Base/Rtl/Float4.h"

Float4 MathSqrt(Float4 values);
