#!/usr/bin/env bash
# Fails when a file includes one from a room that it may not know. A room knows those before it in its floor's
# list, and upstairs knows all of downstairs. ARCHITECTURE.md tells what the rooms are.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/../src"

core="base picture color transform file adjust blend effect select vector brush document tools layer style filter
      light imitate"
ui="look widgets canvas shell preview color transform file adjust select vector brush tools layer edit style light
    filter imitate panels devices help"

grep -r '^#include' core ui/*/ | awk -F'[:/"<> ]+' -v core="$(echo $core)" -v ui="$(echo $ui)" '
    BEGIN {
        n = split(core, rooms, " "); for (i = 1; i <= n; ++i) rank["core/" rooms[i]] = i
        m = split(ui, rooms, " ");   for (i = 1; i <= m; ++i) rank["ui/" rooms[i]] = n + i
    }
    {
        for (i = 1; $i != "#include"; ++i);
        from = $1 "/" $2; to = $(i + 1) "/" $(i + 2)
        if (!(from in rank)) { print "a room that the plan lacks: " $0; bad = 1 }
        else if (to ~ /^(core|ui)\// && (!(to in rank) || rank[to] > rank[from])) { print "may not know: " $0; bad = 1 }
    }
    END { exit bad }'
