#!/usr/bin/env bash
# Each folder of src/ includes only itself and those before it.
floors="base json engine foundation localization model commands client media ui services island menus tutorials tools app"
cd "$(dirname "$0")/../src"
for folder in *; do
  [[ " $floors " == *" $folder "* ]] || { echo "src/$folder stands on no floor: tests/floors.sh lists them all"; exit 1; }
done
grep -rHo '^#include "[a-z0-9_]*/' $floors | awk -F'[/"]' -v floors="$floors" '
  BEGIN { for (i = split(floors, names, " "); i > 0; --i) height[names[i]] = i }
  height[$(NF - 1)] > height[$1] {
    print "src/" substr($0, 1, index($0, ":") - 1) " includes " $(NF - 1) "/, which stands above " $1 "/"
    found = 1
  }
  END { exit found }'
