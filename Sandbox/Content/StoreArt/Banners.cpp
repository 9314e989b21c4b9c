// The banners of the start page.
#include "Sandbox/Content/Skin/Skin.h"

void PaintBannerFill(CCanvas& canvas) { CSkin(canvas).Fill(SdfBox({0, 0, 1024, 256}), SKIN_SLATE); }
void PaintPromoSky(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintPromoWare(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerPromotion(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerWelcome(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerChapters(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerStorage(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerUnderlay(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerLanterns(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerWedding(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerWildwood(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerMidwinter(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerPageant(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerHirelings(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerRegatta(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerTourney(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerMasque(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerKilnDaysEve(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerSaltFairEve(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerHarvestEve(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerKilnDays(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerSaltFair(CCanvas& canvas) { PaintBannerFill(canvas); }
void PaintBannerHarvest(CCanvas& canvas) { PaintBannerFill(canvas); }
