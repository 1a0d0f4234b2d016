# Sourced by ./run and ./test: installs what the build needs and this machine lacks. For Debian 12.
packages=(
  g++ ccache cmake ninja-build pkg-config python3
  libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libgles-dev libegl1 libgl1-mesa-dri
  libfreetype-dev libharfbuzz-dev libpugixml-dev zlib1g-dev libzip-dev nlohmann-json3-dev
  libcurl4-openssl-dev ca-certificates libsqlite3-dev libssl-dev libgtest-dev
)
missing=()
for package in "${packages[@]}"; do
  dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -q '^installed' || missing+=("$package")
done
if [ ${#missing[@]} -gt 0 ]; then
  echo "Installing ${missing[*]}"
  root=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "These need root, and there is no sudo: install them and try again." >&2; exit 1; }
    root=(sudo)
  fi
  log=$(mktemp)
  if ! { "${root[@]}" apt-get update -q &&
         "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends "${missing[@]}"; } >"$log" 2>&1; then
    tail -n 20 "$log" >&2
    exit 1
  fi
  rm -f "$log"
fi

# build PRESET [TARGET...]: quiet unless it fails.
build() {
  local preset=$1 log
  shift
  log=$(mktemp)
  if ! { cmake --preset "$preset" && cmake --build --preset "$preset" ${1:+--target "$@"}; } >"$log" 2>&1; then
    grep -nE 'error|Error|FAILED' "$log" | head -n 30 >&2 || tail -n 30 "$log" >&2
    echo "The build failed; all it said is in $log" >&2
    exit 1
  fi
  rm -f "$log"
}
