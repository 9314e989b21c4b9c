// Views, lists, drop lists, sliders, scroll bars and tab pages in the game's look. Each takes the parameter
// of the engine's control, and answers the same messages. On the interactive thread.
//
//     Create(SIZE, UiCtlDropListProc(sizes), CTL_STYLE_FOCUSABLE);
//     Create(LOG, UiCtlViewProc({0, CtlFrameListProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
#pragma once

#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Controls/Page/CtlPage.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Controls/Value/CtlSlider.h"

extern const TFrameProc<CtlViewPart> UiCtlViewProc;
extern const TFrameProc<CtlListCreate> UiCtlListProc;
extern const TFrameProc<TArray<CodedString>> UiCtlDropListProc;
extern const TFrameProc<> UiCtlDropListPopupProc;
extern const TFrameProc<CtlSliderRange> UiCtlSliderProc;
extern const TFrameProc<> UiCtlScrollProc;
extern const TFrameProc<> UiCtlTabPageProc;
extern const TFrameProc<> UiCtlTabPanelProc;  // to be put on top of each page
