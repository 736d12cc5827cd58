#!/usr/bin/env bash
# Every source is laid out as .clang-format says. `tests/format.sh --mend` does it.
cd "$(dirname "$0")/.."
[ "${1:-}" = --mend ] && how="-i" || how="--dry-run -Werror"
find src tests bench -name '*.h' -o -name '*.cpp' | xargs -P 4 -n 100 clang-format-19 $how && exit
[ "$how" = -i ] || echo "These lines are laid out otherwise. tests/format.sh --mend does it." >&2
exit 1
