#!/bin/sh
# Debian 12: the tools of the art scripts. Only whoever changes pictures, fonts or sounds needs them.
set -e
cd "$(dirname "$0")"
apt-get -o DPkg::Lock::Timeout=300 update
apt-get -o DPkg::Lock::Timeout=300 install -y --no-install-recommends \
    blender pngquant python3-cairo python3-numpy python3-pil python3-fonttools python3-brotli \
    librsvg2-bin sox lame libsox-fmt-base fonts-droid-fallback npm
# typefaces, symbols, flags: read from here, drawn into res/
mkdir -p work/npm
cd work/npm
for p in exo-2=@fontsource/exo-2@5.3.0 orbitron=@fontsource/orbitron@5.3.0 game-icons=@iconify-json/game-icons@1.2.4 \
        flag-icons=flag-icons@7.6.0; do
    [ -d "${p%%=*}" ] && continue
    mkdir -p "${p%%=*}"
    t=$(npm pack "${p#*=}" --silent)
    tar xzf "$t" -C "${p%%=*}"
    rm "$t"
done
