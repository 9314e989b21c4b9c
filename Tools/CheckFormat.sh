#!/usr/bin/env bash
# Fails when a source file isn't formatted as .clang-format says. With --mend it formats them instead.
source "$(dirname "$0")/Setup.sh"
InstallPackages develop
options=(--dry-run -Werror)
[ "${1-}" != --mend ] || options=(-i)
find Source Sandbox Tests Benchmarks Fuzz Tools \( -name '*.cpp' -o -name '*.h' \) -print0 |
    xargs -0 -n 50 -P "$(nproc)" clang-format "${options[@]}"
