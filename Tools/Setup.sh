# Sourced by the commands: goes to the project's root, installs missing packages and builds.

set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# Tells how far apt-get is, from what it reports of each step: "dlstatus:2:41.5:Retrieving file 3 of 7", and then the
# same with pmstatus while the packages are unpacked.
ShowProgress() {
    local step percent
    while IFS=: read -r step _ percent _; do
        [ -t 1 ] || continue
        [ "$step" = dlstatus ] && step=Downloading || step=Installing
        printf '\r%s the packages: %3d %% ' "$step" "${percent%.*}"
    done
    [ ! -t 1 ] || echo
}

# InstallPackages play|develop [MORE...]: what packages.txt lists for that, and what this command alone needs.
InstallPackages() {
    local missing=() name last=q
    [ "$1" = play ] || last=d
    shift
    for name in $(sed "s/#.*//; /^\[develop\]/{s/.*//; $last}" packages.txt) "$@"; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$name" 2>/dev/null)" = installed ] || missing+=("$name")
    done
    [ ${#missing[@]} -eq 0 ] && return
    local command="apt-get install --no-install-recommends ${missing[*]}" sudo=()
    echo "${#missing[@]} Debian packages are missing, and will be installed."
    [ "$(id -u)" -eq 0 ] || sudo=(sudo)
    # A package list that can't be renewed may still do.
    type "${sudo[@]}" apt-get &>/dev/null && "${sudo[@]}" sh -c "
        apt-get update -qq
        DEBIAN_FRONTEND=noninteractive $command -y -qq -o APT::Status-Fd=3 3>&1 >/dev/null" | ShowProgress && return
    echo "They can't be installed by you. Have an administrator run:  $command" >&2
    exit 1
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
