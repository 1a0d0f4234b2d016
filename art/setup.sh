#!/bin/sh
# Debian 12: the tools of the art scripts. Only whoever changes pictures, fonts or sounds needs them.
set -e
cd "$(dirname "$0")"
need="blender pngquant python3-cairo python3-numpy python3-pil python3-scipy python3-fonttools python3-brotli librsvg2-bin lame flite fonts-droid-fallback fonts-noto-core"
command -v npm >/dev/null || need="$need npm"
if ! dpkg -s $need >/dev/null 2>&1; then
    [ "$(id -u)" = 0 ] || root=sudo
    ${root:-} apt-get -o DPkg::Lock::Timeout=300 update
    ${root:-} apt-get -o DPkg::Lock::Timeout=300 install -y --no-install-recommends $need
fi
# typefaces, symbols, flags: read from here, drawn into res/
mkdir -p work/npm
cd work/npm
for p in exo-2=@fontsource/exo-2@5.3.0 orbitron=@fontsource/orbitron@5.3.0 game-icons=@iconify-json/game-icons@1.2.4 \
        flag-icons=flag-icons@7.6.0 noto-emoji=@expo-google-fonts/noto-emoji@0.4.7; do
    [ -d "${p%%=*}" ] && continue
    mkdir -p "${p%%=*}"
    t=$(npm pack "${p#*=}" --silent)
    tar xzf "$t" -C "${p%%=*}"
    rm "$t"
done
