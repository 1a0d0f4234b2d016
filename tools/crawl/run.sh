#!/usr/bin/env bash
# run.sh [SECONDS [PLAYER...]]: builds the crawler, walks as each player, writes report.md. See README.md.
set -eu
cd "$(dirname "$0")/../.."
seconds=${1:-300}
shift $(($# > 1 ? 1 : $#))
players=${*:-new mid old}
preset=${PRESET:-release} build=build/${PRESET:-release} out=${CRAWL_OUT:-out/crawl}
[ -f "$build/build.ninja" ] || cmake --preset "$preset" >/dev/null
ninja -C "$build" -j "${JOBS:-4}" crawl >"$build/crawl.log" || { tail -n 30 "$build/crawl.log"; exit 1; }
rm -rf "$out"
mkdir -p "$out"
for player in $players; do
  "$build/crawl" --out "$out" --accepted tools/crawl/accepted.txt --player "$player" --seconds "$seconds" --seed "${SEED:-1}" 2>"$out/$player.log" &
done
wait
{
  echo "# What the crawler found"
  cat "$out"/[0-6]*.md 2>/dev/null | c++filt || true
  echo "## Buttons after which nothing is to be seen"
  sed -n 's/^Nothing is to be seen after a tap on/-/p' "$out"/7*.md 2>/dev/null || true
  echo "## Leads to nothing yet"
  cat "$out"/*/progress | grep -P '^later\t' | cut -f2 | sort | uniq -c | sort -rn | sed 's/^ */- /' || true
  echo "## Screens, and the first way there"
  for player in $players; do grep -P '^screen\t' "$out/$player/progress" | sed "s/^screen\t/- $player: **/; s/\t/**: /; s/\ttap / → /g; s/\t/ → /g"; done
} >"$out/report.md"
echo "$out/report.md: $(ls "$out"/[0-9]*.md 2>/dev/null | wc -l) findings, $(cat "$out"/*/progress | grep -P '^screen\t' | cut -f2 | sort -u | wc -l) screens"
