// An entry of the credits: a caption with its names.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Const/ConstCredits.h"

extern const TFrameProc<CreditsData> CreditsCategoryProc;
