#include "Engine/Gr/Img/ImgBltKernels.h"
std::span<const ImgBltConverter> ImgBltGetRepackers() { return {}; }
