#!/usr/bin/env bash
# Ninja starts this in the build folder for each source file: compile.sh COMPILER ARGUMENT...
# It compiles through the compiler cache, and names no folder above the checkout,
# so that what one checkout has compiled serves all others.
set -euo pipefail
begin=$EPOCHREALTIME
root=${0%/*}
up=$(realpath --relative-to=. "$root")
arguments=("${@/#"$root/"/"$up/"}")
arguments=("${arguments[@]/#"-I$root/"/"-I$up/"}")

# Precompiled headers keep the full path of all they include; this is one that is right everywhere.
export PWD=/proc/self/cwd
# Programs name their sources from the root on; errors name them in full.
arguments+=(-fdebug-compilation-dir=. "-ffile-prefix-map=$up/=" "-ffile-prefix-map=$PWD/$up/=" -fdiagnostics-absolute-paths)

export CCACHE_DEPEND=1 CCACHE_INODECACHE=1 CCACHE_NOHASHDIR=1
export CCACHE_SLOPPINESS=pch_defines,time_macros
ccache "${arguments[@]}" -Xclang -fno-pch-timestamp

# Ninja takes ".." off a path without looking where it leads, which goes wrong after a link such as `cwd`.
command="$*"
depfile=${command#* -MF }
sed -i "s|$PWD/||g" "${depfile%% *}"

# As old as what it was made from: a source that was saved meanwhile is newer, and is compiled again.
object=${command#* -o }
touch -d "@$begin" "${object%% *}"
