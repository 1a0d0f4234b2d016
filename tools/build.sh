# Sourced by ./run and ./test in the project's folder: installs what the build needs and this machine lacks, and builds.

# For Debian and its like. Elsewhere CMake says what is missing.
packages=(
  g++ cmake ninja-build pkg-config python3
  libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libgles-dev libegl1 libgl1-mesa-dri
  libfreetype-dev libharfbuzz-dev libfribidi-dev libpugixml-dev zlib1g-dev libzip-dev nlohmann-json3-dev
  libcurl4-openssl-dev ca-certificates libsqlite3-dev libssl-dev libgtest-dev
)
install_missing() {
  local missing=() root=() package log
  { command -v dpkg-query && command -v apt-get; } >/dev/null || return 0
  for package in "${packages[@]}"; do
    dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -q '^installed' || missing+=("$package")
  done
  [ ${#missing[@]} -gt 0 ] || return 0
  missing+=(libdecor-0-plugin-1-cairo)   # a title bar where there is only Wayland; the build does without
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "Packages are missing. As root: apt-get install ${missing[*]}" >&2; exit 1; }
    root=(sudo)
  fi
  echo "Installing ${missing[*]}"
  log=$(mktemp)
  if ! { "${root[@]}" apt-get -o DPkg::Lock::Timeout=300 update -q &&
         "${root[@]}" env DEBIAN_FRONTEND=noninteractive \
           apt-get -o DPkg::Lock::Timeout=300 install -qy --no-install-recommends "${missing[@]}"; } >"$log" 2>&1; then
    tail -n 20 "$log" >&2
    exit 1
  fi
  rm -f "$log"
}

# What is built lies in build/. Where that can't be written, it lies among this user's own files.
builds=$PWD/build
if ! { mkdir -p "$builds" && [ -w "$builds" ]; } 2>/dev/null; then
  builds=${XDG_CACHE_HOME:-${HOME:-$(mktemp -d)}/.cache}/space-client$PWD
  mkdir -p "$builds" 2>/dev/null || builds=$(mktemp -d)
  ln -sfn "$PWD/res" "$builds/res"   # above the programs, where they look for it
fi

# Ninja's lines: on a terminal how far it is, elsewhere a sign of life now and then.
progress() {
  local line
  while IFS= read -r line; do
    [[ $line =~ ^\[([0-9]+)/[0-9]+\] ]] || continue
    if [ -t 1 ]; then printf '\r%s ' "${BASH_REMATCH[0]}"
    elif [[ ${BASH_REMATCH[1]} == *[05]0 ]]; then echo "${BASH_REMATCH[0]}"
    fi
  done
  [ ! -t 1 ] || printf '\r\033[K'
}

# build PRESET [TARGET...]
build() (
  folder=$builds/$1 log=$builds/$1/build.log
  mkdir -p "$folder"
  exec 9>"$folder/lock"
  flock -n 9 || { echo "Waiting for another build in $folder"; flock 9; }
  install_missing
  echo "Building in $folder; the first time takes some minutes."
  cmake --preset "$1" -B "$folder" >"$log" 2>&1 || { cat "$log" >&2; exit 1; }
  shift
  if ! NINJA_STATUS='[%f/%t] ' cmake --build "$folder" ${1:+--target "$@"} 2>&1 | tee "$log" | progress; then
    grep -E 'error:|undefined reference|^FAILED' "$log" | head -n 30 >&2 || tail -n 30 "$log" >&2
    echo "The build failed; all it said is in $log" >&2
    exit 1
  fi
)
