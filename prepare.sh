# Shared by ./run and ./test: installs what is missing and builds one preset.

# dpkg-query fails for a package that it has never heard of, which is one of those missing.
missing=$({ dpkg-query -W -f '${db:Status-Status} ${Package}\n' $(cat packages.txt) 2>/dev/null || true; } |
  awk '$1 == "installed" { print $2 }' | sort | comm -13 - <(sort packages.txt))
if [ -n "$missing" ]; then
  root=
  if [ "$(id -u)" != 0 ]; then
    root=sudo
    if ! command -v sudo >/dev/null; then
      echo "There is no sudo here. Please run this as root, then start again:" >&2
      echo "  apt-get update && apt-get install --no-install-recommends" $missing >&2
      exit 1
    fi
  fi
  echo "Installing:" $missing >&2
  $root apt-get update -qq >&2
  $root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >&2
fi

# A build serves one place, one compiler and one state of the system's headers. Ninja may not notice that they
# changed, as packages keep old times: the folder says what it is for, and otherwise starts anew.
# Packages that others only mention are listed, too, and come and go with anything that is installed.
made_for=$(pwd -P; dpkg-query -W -f '${db:Status-Status} ${Package} ${Version}\n' clang-19 '*-dev' | grep ^installed)
configure() {
  [ "$(cat "build/$1/made-for" 2>/dev/null)" != "$made_for" ] || return 0
  rm -rf "build/$1"
  cmake --preset "$1" >&2
  echo "$made_for" >"build/$1/made-for"
}

# As many compilers or tests at once as there are processors, and free gigabytes, for that is what one may take.
jobs=${CMAKE_BUILD_PARALLEL_LEVEL:-$(awk -v jobs="$(nproc)" '
  /^MemAvailable/ { free = int($2 / 2 ^ 20); print free < 1 ? 1 : free < jobs ? free : jobs }' /proc/meminfo)}
build() {
  configure "$1"
  cmake --build --preset "$1" -j "$jobs" >&2
}
