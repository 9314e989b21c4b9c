# Sourced by the commands: goes to the project's root, installs missing packages and builds.

set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# InstallPackages play|develop [MORE...]: what packages.txt lists for that, and what this command alone needs.
InstallPackages() {
    local missing=() name last=q
    [ "$1" = play ] || last=d
    shift
    for name in $(sed "s/#.*//; /^\[develop\]/{s/.*//; $last}" packages.txt) "$@"; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$name" 2>/dev/null)" = installed ] || missing+=("$name")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing: ${missing[*]}"
    local sudo=()
    [ "$(id -u)" -eq 0 ] || sudo=(sudo)
    "${sudo[@]}" apt-get update -qq
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends \
        "${missing[@]}" >/dev/null
}

# Build KIND TARGET...: KIND is Release, Sanitize, Threads or Fuzz, and names the folder below Build.
Build() {
    local kind=$1
    shift
    local options=()
    [ "$kind" = Sanitize ] && options=(-DTESSARINE_SANITIZE=ON)
    [ "$kind" = Threads ] && options=(-DTESSARINE_THREADS=ON)
    [ "$kind" = Fuzz ] && options=(-DTESSARINE_FUZZ=ON)
    local output
    output=$(cmake -S . -B "Build/$kind" -G Ninja "${options[@]}" 2>&1) || { echo "$output" >&2; exit 1; }
    cmake --build "Build/$kind" --target "$@"
}

# The sandbox's files: once and on all cores, for every kind of build, so that no program has to wait for them.
MakeContent() {
    Build Release TessarineContent
    Build/Release/TessarineContent --make
}
