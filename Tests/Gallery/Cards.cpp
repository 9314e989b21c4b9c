// The photos on the cards of character creation: the sandbox's people in its places; and views without
// people, for the loading screen. The variable CARD names the one to show; Tools/TakePhotos.sh takes them
// all.
#include "Sandbox/Content/Places/Places.h"
#include "Tests/Gallery/Actor.h"
#include "Tests/Gallery/MapView.h"

namespace {

constexpr Actor CAST[CHAR_PROFESSIONS] = {
    {},
    {{MAN, CHAR_PROFESSION_MASON, OUTFIT_GRAND, 2, 2, 3, 0, 3, false}, ITEM_MODEL_SWORD, GAIT_SWORD},
    {{WOMAN, CHAR_PROFESSION_DROVER, OUTFIT_GRAND, 5, 1, 2, 1, 3}, ITEM_MODEL_GLAIVE, GAIT_POLE},
    {{MAN, CHAR_PROFESSION_GLAZIER, OUTFIT_GRAND, 11, 4, 3, 4, 3}, ITEM_MODEL_ROD, GAIT_ROD},
    {{WOMAN, CHAR_PROFESSION_LAMPLIGHTER, OUTFIT_GRAND, 8, 3, 4, 5, 4}, ITEM_MODEL_ROD, GAIT_ROD},
    {{MAN, CHAR_PROFESSION_KILNWRIGHT, OUTFIT_GRAND, 8, 1, 0, 0, 4}, ITEM_MODEL_STAFF, GAIT_STAFF},
    {{WOMAN, CHAR_PROFESSION_WEAVER, OUTFIT_GRAND, 4, 5, 6, 3, 2}, ITEM_MODEL_ROD, GAIT_ROD},
    {{MAN, CHAR_PROFESSION_FOWLER, OUTFIT_GRAND, 3, 3, 2, 6, 3}, ITEM_MODEL_BOW, GAIT_BOW},
    {{WOMAN, CHAR_PROFESSION_TIDEWARDEN, OUTFIT_GRAND, 2, 2, 5, 0, 4}, ITEM_MODEL_STAFF, GAIT_STAFF},
    {{WOMAN, CHAR_PROFESSION_CUTLER, OUTFIT_GRAND, 5, 4, 1, 2, 0}, ITEM_MODEL_KNIFE, GAIT_KNIVES},
    {{MAN, CHAR_PROFESSION_BELLRINGER, OUTFIT_GRAND, 4, 0, 4, 1, 3}, ITEM_MODEL_FLAIL, GAIT_FLAIL},
};

// A figure that stands so far before the camera and to its right, and has turned so far from it.
struct Role {
    ECharProfession profession;
    float ahead = 0, right = 0, turnRadians = 0.35f;
    const char* sequence = "stdidl";
    float phase = 0;
};
struct Shot {
    std::string_view name;
    EPlace place;
    Coord3f eye, target;  // x, y, and the height over the ground
    TArray<Role> roles = {};
};

Shot Portrait(std::string_view name, ECharProfession profession, EPlace place, Coord2f eye, Coord2f toward,
              float distance = 128) {
    const Coord2f at = eye + MathNormalize(toward - eye) * distance;
    return {name, place, {eye.x, eye.y, 44}, {at.x, at.y, 43}, {{profession, distance}}};
}

TArray<Shot> GetShots() {
    constexpr auto MASON = CHAR_PROFESSION_MASON, DROVER = CHAR_PROFESSION_DROVER,
                   WEAVER = CHAR_PROFESSION_WEAVER, CUTLER = CHAR_PROFESSION_CUTLER,
                   FOWLER = CHAR_PROFESSION_FOWLER;
    // clang-format off
    return {
        {"Adventure", PLACE_COUNTRY, {700, -2450, 48}, {2400, -2400, 130}, {{MASON, 175, -42}, {FOWLER, 200, 50, -0.4f}, {CHAR_PROFESSION_DROVER, 160, 8, -0.1f}}},
        {"Match", PLACE_ARENA, {-700, -200, 48}, {600, 330, 110}, {{MASON, 150, -30, 1.2f, "attack", 0.3f}, {CUTLER, 155, 30, -1.2f, "attack", 0.45f}}},
        {"Chapter1", PLACE_TOWN, {-40, -170, 42}, {1500, 130, 230}, {{MASON, 190, -48}, {WEAVER, 200, 44, -0.4f}}},
        {"Chapter2", PLACE_COUNTRY, {-1000, 600, 42}, {-500, 1900, 10}, {{CHAR_PROFESSION_TIDEWARDEN, 160, -34}, {FOWLER, 190, 42, -0.4f}}},
        {"Chapter3", PLACE_COUNTRY, {4000, 3300, 100}, {5200, 3900, 290}, {{CUTLER, 180, -38}, {CHAR_PROFESSION_BELLRINGER, 210, 46, -0.4f}}},
        Portrait("Mason", MASON, PLACE_TOWN, {-1500, -60}, {1500, 130}),
        Portrait("Drover", DROVER, PLACE_COUNTRY, {-4300, -2000}, {-3000, -600}),
        Portrait("Glazier", CHAR_PROFESSION_GLAZIER, PLACE_TOWN, {700, -100}, {1060, -500}),
        Portrait("Lamplighter", CHAR_PROFESSION_LAMPLIGHTER, PLACE_TOWN, {-40, -170}, {1500, 330}),
        Portrait("Kilnwright", CHAR_PROFESSION_KILNWRIGHT, PLACE_TOWN, {400, -1720}, {320, -1340}),
        Portrait("Weaver", WEAVER, PLACE_TOWN, {600, 1350}, {750, 1900}),
        Portrait("Fowler", FOWLER, PLACE_COUNTRY, {1200, -2450}, {2400, -2400}),
        Portrait("Tidewarden", CHAR_PROFESSION_TIDEWARDEN, PLACE_COUNTRY, {-1000, 600}, {-500, 1900}),
        Portrait("Cutler", CUTLER, PLACE_ARENA, {-300, -200}, {600, 330}),
        Portrait("Bellringer", CHAR_PROFESSION_BELLRINGER, PLACE_TOWN, {930, -110}, {2100, 0}),
        Portrait("Man", MASON, PLACE_TOWN, {-40, -170}, {1500, 130}, 100),
        Portrait("Woman", DROVER, PLACE_TOWN, {-40, -170}, {1500, 130}, 100),
        {"Kilns", PLACE_TOWN, {760, -1290, 130}, {930, -1900, 170}},
        {"Garden", PLACE_TOWN, {690, 1390, 70}, {750, 1900, 120}},
        {"Market", PLACE_TOWN, {620, 60, 80}, {1400, 620, 190}},
        {"River", PLACE_TOWN, {-3150, 1500, 150}, {-2600, -200, 160}},
        {"Mill", PLACE_TOWN, {-2330, 2420, 90}, {-1600, 2800, 260}},
        {"Country", PLACE_COUNTRY, {-6450, -1250, 520}, {-2300, -2000, 260}},
        {"Hamlet", PLACE_COUNTRY, {-5950, -2720, 90}, {-5100, -2380, 150}},
        {"Bridge", PLACE_COUNTRY, {-3100, -3300, 240}, {-2300, -2200, 110}},
        {"Crossroads", PLACE_COUNTRY, {-200, -2900, 100}, {-400, -1800, 170}},
        {"Jetty", PLACE_COUNTRY, {-1300, 650, 170}, {-400, 1800, 60}},
        {"Clearing", PLACE_COUNTRY, {4050, -3350, 110}, {4900, -3000, 130}},
        {"StoneRing", PLACE_COUNTRY, {-5600, 2650, 300}, {-5800, 3700, 100}},
        {"Dome", PLACE_COUNTRY, {4440, 3410, 90}, {5200, 3850, 330}},
        {"Stands", PLACE_ARENA, {300, -500, 90}, {-200, 900, 190}},
    };
    // clang-format on
}

HModel Cast(const Role& role, Coord2f eye, Coord2f forward) {
    const HModel model = ActorMake(CAST[role.profession], role.sequence, role.phase);
    const Coord2f right = {forward.y, -forward.x};
    const Coord2f facing = right * std::sin(role.turnRadians) - forward * std::cos(role.turnRadians);
    ModelSetPositionForward(model, MapOver(eye + forward * role.ahead + right * role.right, 0),
                            {facing.x, facing.y, 0});
    return model;
}

}  // namespace

GALLERY_SCENE_OF_SIZE(CardPhoto, 360, 360) {
    constexpr float TARGET_DISTANCE = 100;  // what stands before the target would fade
    const TArray<Shot> shots = GetShots();
    const char* const name = std::getenv("CARD");
    const auto shot = name ? std::ranges::find(shots, name, &Shot::name) : shots.begin();
    ASSERT(shot != shots.end());

    PostProcInit(POST_PROC_TINT | POST_PROC_OVERLAYS | POST_PROC_FXAA);
    const auto view = std::make_shared<CMapView>(PLACES[shot->place].fileId);
    const Coord2f eye = {shot->eye.x, shot->eye.y}, target = {shot->target.x, shot->target.y};
    MapCamera camera = {MapOver(eye, shot->eye.z), MapOver(target, shot->target.z)};
    camera.target = camera.position + MathNormalize(camera.target - camera.position) * TARGET_DISTANCE;
    for (const Role& role : shot->roles) view->agents.Add(Cast(role, eye, MathNormalize(target - eye)));
    GrTextureFinishLoads();
    return {MAP_VIEW_FRAMES + 1, [=] {
                // Long enough for the eye to get used to the light.
                PostProcUpdate(1);
                view->Draw(camera);
            }};
}
