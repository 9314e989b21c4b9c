// Props that players can walk on or through.

#include "Sandbox/Content/Path/PathShape.h"

CPathShape PathContentMakeBridge(float length, float width, float rise) {
    constexpr int SPANS = 12;
    constexpr float DECK_THICKNESS = 16;
    const auto getDeck = [&](int joint, float x) {
        const float fromMiddle = 2.0f * float(joint) / SPANS - 1;
        return Coord3f{x, fromMiddle * length / 2, -rise * (1 - fromMiddle * fromMiddle)};
    };
    TArray<PathFloorCorner> deck;
    for (int joint = 0; joint <= SPANS; ++joint)
        deck.Add({getDeck(joint, width / 2), joint == SPANS ? PATH_OPEN_TO_GROUND : PATH_CLOSED});
    for (int joint = SPANS; joint >= 0; --joint)
        deck.Add({getDeck(joint, -width / 2), joint == 0 ? PATH_OPEN_TO_GROUND : PATH_CLOSED});

    CPathShape shape;
    shape.AddFloor(deck, PATH_HOLLOW);
    for (int joint = 0; joint < SPANS; joint += 2) {
        const Coord3f from = getDeck(joint, -width / 2), to = getDeck(joint + 2, width / 2);
        const float z = std::max(from.z, to.z);
        shape.AddSolid({from.x, from.y, to.x, to.y}, z, z + DECK_THICKNESS);
    }
    return shape;
}

CPathShape PathContentMakeTerrace(float stairsLength, float stairsWidth, Coord2f terraceSize, float height) {
    constexpr float PIER = 22, RAILING = 75;
    const float x = stairsWidth / 2, z = -height;
    const RectF terrace = {-terraceSize.x / 2, stairsLength, terraceSize.x / 2, stairsLength + terraceSize.y};
    // Between the balustrade's piers, except at the stairs.
    const RectF floor = {terrace.x0 + PIER, terrace.y0 + PIER, terrace.x1 - PIER, terrace.y1 - PIER};
    CPathShape shape;
    shape.AddFloor({{{-x, 0, 0}, PATH_OPEN_TO_GROUND},
                    {{x, 0, 0}},
                    {{x, terrace.y0, z}, PATH_OPEN_TO_FLOOR},
                    {{-x, terrace.y0, z}}});
    shape.AddFloor({{{floor.x0, floor.y0, z}},
                    {{-x, floor.y0, z}},
                    {{-x, terrace.y0, z}, PATH_OPEN_TO_FLOOR},
                    {{x, terrace.y0, z}},
                    {{x, floor.y0, z}},
                    {{floor.x1, floor.y0, z}},
                    {{floor.x1, floor.y1, z}},
                    {{floor.x0, floor.y1, z}}});
    shape.AddBox(terrace, height);
    // Solids for the camera: from beside the terrace it would look over the balustrade, and not see the
    // player. The piers stand on the terrace's edge.
    const RectF rail = {terrace.x0 - PIER, terrace.y0 - PIER, terrace.x1 + PIER, terrace.y1 + PIER};
    for (const RectF& side : {RectF{rail.x0, rail.y0, floor.x0, rail.y1},
                              {floor.x1, rail.y0, rail.x1, rail.y1},
                              {rail.x0, floor.y1, rail.x1, rail.y1},
                              {rail.x0, rail.y0, -x, floor.y0},
                              {x, rail.y0, rail.x1, floor.y0}})
        shape.AddSolid(side, z - RAILING, z, PATH_SOLID_CAMERA);
    return shape;
}

CPathShape PathContentMakeJetty(float length, float width, float height) {
    const float x = width / 2, ramp = length / 4, z = -height;
    CPathShape shape;
    shape.AddFloor({{{-x, 0, 0}, PATH_OPEN_TO_GROUND},
                    {{x, 0, 0}},
                    {{x, ramp, z}},
                    {{x, length, z}},
                    {{-x, length, z}},
                    {{-x, ramp, z}}});
    return shape;
}

CPathShape PathContentMakeGate(float passageWidth, float depth, float towerWidth, float height) {
    constexpr float DOOR_THICKNESS = 12;
    const float x = passageWidth / 2, y = depth / 2, archZ = -height * 2 / 3;
    CPathShape shape;
    // The portals end at the corners of the towers' outlines, so that players who slide along them aren't
    // stopped.
    const float end = y + PATH_HALF_BODY;
    shape.AddFloor({{{-x, -end, 0}, PATH_OPEN_TO_GROUND},
                    {{x, -end, 0}},
                    {{x, end, 0}, PATH_OPEN_TO_GROUND},
                    {{-x, end, 0}}});
    shape.AddBox({-x - towerWidth, -y, -x, y}, height);
    shape.AddBox({x, -y, x + towerWidth, y}, height);
    shape.AddSolid({-x, -y, x, y}, -height, archZ);
    shape.AddSolid({-x, -DOOR_THICKNESS / 2, x, DOOR_THICKNESS / 2}, archZ, PATH_HEADROOM,
                   PATH_SOLID_IN_STATE_2);
    return shape;
}
