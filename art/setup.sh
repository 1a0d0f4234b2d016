#!/bin/sh
# Debian 12: the tools of the art scripts. Only whoever changes pictures, fonts or sounds needs them.
set -e
cd "$(dirname "$0")"
apt-get -o DPkg::Lock::Timeout=300 update
apt-get -o DPkg::Lock::Timeout=300 install -y --no-install-recommends \
    blender pngquant python3-cairo python3-numpy python3-pil python3-fonttools python3-brotli \
    librsvg2-bin sox libsox-fmt-base fonts-droid-fallback npm
