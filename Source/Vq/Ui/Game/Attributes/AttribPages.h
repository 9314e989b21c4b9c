// The parts of the character window about the player's own character. Each follows its data by itself.
#pragma once

#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"

// The level, the skill points and the progress to the next level.
extern const TFrameProc<> AttribStatsProc;

extern const TFrameProc<> AttribPageFactionProc, AttribPageTitlesProc, AttribPageAccountProc;

// The base of a page of rows, with a line between each two.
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
// The base of a row. Its children's codes must be below LINE.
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
