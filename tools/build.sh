# What ./run, ./test and .ci/run share: the packages that the project needs, and the build of a preset.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

packages=(
    g++ cmake ninja-build ccache pkg-config
    qt6-base-dev qt6-base-private-dev qt6-wayland libqt6svg6 qt6-translations-l10n
    libfreeimage-dev liblcms2-dev libjpeg-dev libtiff-dev libopenjp2-7-dev libjxr-dev libsane-dev libx11-dev
    libgtest-dev libbenchmark-dev poppler-utils imagemagick libjxr-tools libtiff-tools
    breeze-icon-theme fonts-noto-cjk icc-profiles-free colord-data libgs-common
)

# Installs the packages that are missing; asks nothing and starts nothing when all are there.
install_packages() {
    command -v apt-get >/dev/null || return 0
    local installed missing=() as_root=()
    installed=" $(dpkg-query -W -f='${db:Status-Status}:${Package} ' "${packages[@]}" 2>/dev/null || true)"
    for package in "${packages[@]}"; do
        [[ $installed == *" installed:$package "* ]] || missing+=("$package")
    done
    ((${#missing[@]})) || return 0

    echo "Installing: ${missing[*]}"
    if ((EUID)); then
        if ! command -v sudo >/dev/null; then
            echo "This needs root. Run as root, then try again: apt-get install ${missing[*]}" >&2
            return 1
        fi
        as_root=(sudo)
    fi
    "${as_root[@]}" apt-get update -q
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends "${missing[@]}"
}

# build PRESET [TARGET ...]: in build/PRESET; all targets when none is named.
build() {
    local preset=$1
    shift
    # Paths relative to the checkout let a fresh clone find what another one has compiled before.
    export CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros
    (
        cd "$root"
        cmake --preset "$preset" >/dev/null
        cmake --build --preset "$preset" ${1:+--target "$@"}
    )
}

# run_tests PRESET [ctest option ...]
run_tests() {
    local preset=$1
    shift
    ctest --test-dir "$root/build/$preset" --parallel "$(nproc)" --output-on-failure --no-tests=error "$@"
}
