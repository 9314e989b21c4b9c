// The half of the props that knows no graphics: where they stand, and what walkers must go round. Plain
// values; any thread. Props.h draws them.
//
//     TRY(PrBloat(stripped, files, models, progress, bloated));
//     const PrData props = TRY(PrDataImport(bloated.Bytes(), files));
#pragma once

#include "Engine/Map/PathBuild/PathBloat.h"
#include "Engine/Map/Props/Data/PrFlags.h"
#include "Engine/Map/Props/Data/PrFormat.h"
#include "Engine/Map/Props/Data/PrModelSource.h"

constexpr uint32_t PR_NO_ID = ~0u;

struct PrPropInfo {
    FilePath model;
    PrPose pose;
    uint8_t flags;  // EPrFlags
    uint32_t id = PR_NO_ID;
    FilePath texture = {};  // mostly empty
};

// What PathBloatInputs wants of the props.
struct PrBuildData {
    TArray<PathPoint> collisionPoints;  // those on the ground first
    TArray<uint16_t> planeProps;
    TArray<Coord2f> portalPoints;
};

struct PrData {
    TArray<PrPropInfo> props;
    TArray<PrIdRecord> ids;  // a prop may have several
    PrBuildData build;
};

// Reads the Bloated chunk; `files` is its dependency list.
Result<PrData> PrDataImport(std::span<const std::byte> bloated, std::span<const FilePath> files);
// Appends the Bloated chunk for a Stripped one. Asks once for each model.
Result<void> PrBloat(std::span<const std::byte> stripped, std::span<const FilePath> files,
                     const PrModelSource& models, MsProgress& progress, ByteWriter& bloated);
