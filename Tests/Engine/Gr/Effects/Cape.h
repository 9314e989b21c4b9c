// A cape for tests, measurements and pictures: a grid that hangs down from its locked top row, with a simpler
// level of detail that has every other column and row.
#pragma once

#include <array>

#include "Engine/Gr/Effects/GrCloth.h"

struct Cape {
    // Odd numbers, from 3 up.
    uint32_t columns = 9, rows = 13;
    Coord2f size = {40, 60};
    uint32_t flags = 0;

    HGrCloth Create() const {
        struct Vertex {
            Coord3f position;
            Coord2f uv;
        };
        // The top row comes first, then what both levels have, then the rest.
        TArray<Vertex> vertices;
        TArray<uint16_t> numbers;
        TArray<Coord2u> places;
        numbers.SetCount(columns * rows);
        const auto number = [&](uint32_t x, uint32_t y) -> uint16_t& { return numbers[y * columns + x]; };
        uint32_t sharedCount = 0;
        for (const int pass : {0, 1, 2}) {
            for (uint32_t y = 0; y < rows; ++y)
                for (uint32_t x = 0; x < columns; ++x) {
                    if ((y == 0 ? 0 : x % 2 || y % 2 ? 2 : 1) != pass) continue;
                    const Coord2f uv = {static_cast<float>(x) / static_cast<float>(columns - 1),
                                        static_cast<float>(y) / static_cast<float>(rows - 1)};
                    number(x, y) =
                        static_cast<uint16_t>(vertices.Add({{(uv.x - 0.5f) * size.x, 0, uv.y * size.y}, uv}));
                    places.Add({x, y});
                }
            if (pass == 1) sharedCount = static_cast<uint32_t>(vertices.Count());
        }

        const auto makeLevel = [&](uint32_t step, TArray<uint16_t>& indices) {
            TArray<GrClothConstraint> constraints;
            const auto tie = [&](uint16_t a, uint16_t b) {
                if (std::min(a, b) >= columns || std::max(a, b) >= columns)
                    constraints.Add({{std::min(a, b), std::max(a, b)},
                                     MathLength(vertices[a].position - vertices[b].position)});
            };
            for (uint32_t y = 0; y < rows; y += step)
                for (uint32_t x = 0; x < columns; x += step) {
                    if (x) tie(number(x - step, y), number(x, y));
                    if (y) tie(number(x, y - step), number(x, y));
                    if (!x || !y) continue;
                    const uint16_t a = number(x - step, y - step), b = number(x, y - step), c = number(x, y),
                                   d = number(x - step, y);
                    indices.Append(std::array{a, b, c, a, c, d});
                    tie(a, c);
                    tie(b, d);
                }
            return constraints;
        };
        TArray<uint16_t> indices, simpleIndices;
        const TArray<GrClothConstraint> constraints = makeLevel(1, indices),
                                        simpleConstraints = makeLevel(2, simpleIndices);
        // Each removed vertex lies between two that stay.
        TArray<GrClothBlend> removed;
        for (size_t i = sharedCount; i < vertices.Count(); ++i) {
            const auto [x, y] = places[i];
            const uint32_t right = x % 2, down = y % 2;
            removed.Add({{0.5f, 0.5f, 0}, {number(x - right, y - down), number(x + right, y + down), 0}});
        }

        const HGrCloth cloth = GrClothCreate({.vertices = std::as_bytes(std::span(vertices)),
                                              .indices = indices,
                                              .lockedCount = columns,
                                              .flags = flags});
        GrClothSetConstraints(cloth, 0, constraints);
        GrClothAddLod(cloth, sharedCount, simpleIndices, removed);
        GrClothSetConstraints(cloth, 1, simpleConstraints);
        return cloth;
    }
};
