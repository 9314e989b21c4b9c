#!/usr/bin/env bash
# ListAreas.sh OUTPUT AREA:STAMP,STAMP...: writes the list of the sandbox's content areas. Each gets a digest of the
# sources that its makers are built from, so that the catalogue knows which kept files still hold.
set -euo pipefail
output=$1
shift
{
    echo '#include "Sandbox/Content/Content.h"'
    for area in "$@"; do echo "void ${area%%:*}ListFiles(CCatalog& catalog);"; done
    echo 'static constexpr CatalogArea s_areas[] = {'
    for area in "$@"; do
        IFS=, read -ra stamps <<<"${area#*:}"
        echo "    {0x$(cat "${stamps[@]}" | md5sum | cut -c1-16), ${area%%:*}ListFiles},"
    done
    echo '};'
    echo 'std::span<const CatalogArea> ContentGetAreas() { return s_areas; }'
} >"$output.new"
cmp -s "$output.new" "$output" || mv "$output.new" "$output"
