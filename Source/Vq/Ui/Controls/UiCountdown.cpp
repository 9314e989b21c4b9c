#include "Vq/Ui/Controls/UiCountdown.h"

#include "Base/Rtl/Str.h"
#include "Engine/Text/Text.h"
#include "Vq/Ui/Controls/Assets.h"

CodedView UiCountdown::Format() const {
    const int32_t whole = std::abs(GetSeconds());
    return TextEncodeId(TEXT_COUNTDOWN, StrPrintf(u"%02i", whole / 60), StrPrintf(u"%02i", whole % 60));
}
