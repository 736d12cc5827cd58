#!/usr/bin/env bash
# Reads each of the sources that were changed last by itself, or with --all every source. Whole builds compile
# folders together, and do not notice that a file lacks an include.
set -euo pipefail
cd "$(dirname "$0")/.."
cmake --preset daily >/dev/null

if [ "${1:-}" = --all ]; then
  sources=$(git ls-files '*.cpp')
else
  changed=$({ git diff --name-only HEAD; git ls-files --others --exclude-standard; git log --name-only --format= -10; } |
    grep -E '^(src|tests)/.*\.(cpp|h)$' | awk '!known[$0]++' || true)
  # A header is read with the source of its name, or else with one that includes it.
  sources=$(for file in $changed; do
    source=${file%.*}.cpp
    [ -f "$source" ] || source=$(grep -rlF --include='*.cpp' "#include \"${file#*/}\"" src tests | sort | head -1 || true)
    echo "$source"
  done | awk '$0 && !known[$0]++' | head -30)
fi

commands=$(sed -n 's/^ *"command": "\(.*\)",$/\1/p' build/daily/compile_commands.json | sed 's/\\\(.\)/\1/g' |
  awk -v root="$PWD/" 'NR == FNR { wanted[root $0]; next } $NF in wanted' <(echo "$sources") -)
if [ -z "$commands" ]; then
  echo "No source was changed lately."
  exit
fi

cd build/daily
ninja --quiet $(grep -o '[^ ]*\.pch' <<<"$commands" | sort -u | sed "s|^$PWD/||")
# Code would take longer than all the rest, and tells nothing about includes.
xargs -P "$(nproc)" -d '\n' -I{} sh -c 'said=$({} -fsyntax-only 2>&1) || { echo "$said"; exit 1; }' <<<"$commands" >&2
echo "$(wc -l <<<"$commands") sources compile by themselves."
