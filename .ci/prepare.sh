# Sourced by ./run and ./test: installs what is missing on Debian, and builds into a folder.

packages=(cmake ninja-build g++ ccache mold qt6-base-dev qt6-websockets-dev qt6-svg-dev qt6-webengine-dev
    libsqlite3-dev zlib1g-dev libssl-dev libgtest-dev fonts-noto-color-emoji fonts-wqy-microhei
    fonts-noto-ui-core pkg-config qt6-multimedia-dev libavformat-dev libavcodec-dev libswresample-dev libswscale-dev
    libspeex-dev libspeexdsp-dev libopenh264-dev librtmp-dev libphonenumber-dev)

install_missing() {
    command -v apt-get >/dev/null || return 0
    local missing=() install=(apt-get install --no-install-recommends) package sudo=
    for package in "${packages[@]}"; do
        [[ $(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null) == installed ]] || missing+=("$package")
    done
    ((${#missing[@]})) || return 0
    [[ $EUID == 0 ]] || sudo=sudo
    if [[ $sudo ]] && ! sudo true 2>/dev/null; then
        printf 'Some packages are missing. Let root install them, and start this again:\n\n    %s\n' \
            "${install[*]} ${missing[*]}"
        exit 1
    fi
    echo "Installing ${missing[*]}"
    $sudo apt-get update -q
    $sudo env DEBIAN_FRONTEND=noninteractive "${install[@]}" -qy "${missing[@]}"
}

# build FOLDER TARGETS CMAKE-OPTIONS...
build() {
    local folder=$1 targets=$2 lock
    shift 2
    # Two at once, as of an impatient second ./run, would spoil each other's files.
    mkdir -p "$folder"
    exec {lock}>"$folder/.lock"
    flock -n "$lock" || { echo "Waiting for another build"; flock "$lock"; }
    # A folder that was moved or renamed still names its old place.
    local fresh=()
    grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$(pwd -P)" "$folder/CMakeCache.txt" || fresh=(--fresh)
    if ! cmake -G Ninja -S . -B "$folder" "${fresh[@]}" --log-level=WARNING "$@"; then
        command -v apt-get >/dev/null || echo "It needs these packages, named as in Debian: ${packages[*]}"
        exit 1
    fi
    # shellcheck disable=SC2086
    cmake --build "$folder" --target $targets
    exec {lock}>&-
}
