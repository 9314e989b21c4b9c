// The parts of the character window. All show the local player's own matters, and follow them.
#pragma once

#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"

// The level, the skill points and the way to the next level.
extern const TFrameProc<> AttribStatsProc;

extern const TFrameProc<> AttribPageFactionProc, AttribPageTitlesProc, AttribPageAccountProc;

// A page of rows with a line between each two.
class CAttribRowPage : public CUiPanel {
    enum { LIST };

public:
    void OnFrameCreate();

protected:
    virtual void List() const = 0;
    void Follow(std::span<const uint32_t> ids, const CGmListMaker& make) const {
        GmListFollow(Child(LIST), ids, make);
    }
};
// Its children's codes are below LINE.
class CAttribPageRow : public CGmListRow {
    enum : uint32_t { LINE = 100 };

public:
    static FrameRecipe Base() { return {}; }
    void Arrange(CFrameMargins& margins) final;

protected:
    void Build() final;
    void Refresh() final;

    virtual void BuildRow() = 0;
    virtual void ShowRecord() const = 0;
    virtual void ArrangeRow(CFrameMargins& margins) = 0;
};
