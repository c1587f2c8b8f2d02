#!/usr/bin/env bash
# Whoever has finished goes on when an update brings a chapter behind theirs, from both endings, and only then. A device
# without that update leaves the journey alone, and "coming soon" can be left and entered as often as one likes.
# next-chapter.sh PLAY PICTURES
set -euo pipefail
source "$(dirname "$0")/sittings.sh"
"$(dirname "$0")/../season/next-chapter.py" "$work/shows"

is_over='see EndInterstitial/Back
wait 1
press EndInterstitial/Back
see no EndInterstitial/Back
see Ride again'
continue='see Continue
wait 1
see no EndInterstitial
press Continue'

for ending in "On the carousel" "On the train"; do
    rm -rf "$work/data"
    run_this --content "$work/shows/last-page/content" <<END
$first_start
press Next until How does it end?
press $ending
always play
wait for scene End
update $work/shows/earlier/content
quit
$is_over
update $work/shows/announced/content
quit
$is_over
END
    cp -r "$work/data" "$work/misled"
    run_this --content "$work/shows/chapter/content" <<END
$continue
see There it is. It was behind the mountain all the time. Mira 0, Zola 1.
kill
$continue
see There it is. It was behind the mountain all the time. Mira 0, Zola 1.
wait 1
END
done

cat >"$work/script" <<END
$continue
scene End
quit
$is_over
END
run misled --content "$work/shows/unled/content"

export CLOUD=$work/cloud
run_this --content "$work/shows/chapter/content" <<'END'
press Continue
press Next until I told you that it would be salty.
wait 4
away
END
cat >"$work/script" <<'END'
press Continue
see A newer version of the game has saved it. Update the game to go on. Nothing of it has been changed.
wait 1
picture needs-update
press OK
see no Modal
press Continue
see A newer version of the game has saved it. Update the game to go on. Nothing of it has been changed.
quit
END
run phone --content "$work/shows/last-page/content"
run_this --content "$work/shows/chapter/content" <<'END'
press Continue
see I told you that it would be salty.
press Next until Ride again
wait 4
away
END
cat >"$work/script" <<'END'
press Ride again
see A newer version of the game has saved it. Update the game to go on. Nothing of it has been changed.
quit
END
run phone --content "$work/shows/last-page/content"
unset CLOUD

# It only stops whom it would lead astray.
first_line='see For the log. Horse: home. Delay: one minute. Across from you: the staff. Reason: personal.'
rm -r "$work/data"
run_this --content "$work/shows/unled/content" <<END
$first_start
press Next until How does it end?
press On the train
$first_line
wait 1
away
END
run_this --content "$work/shows/last-page/content" <<END
press Continue
$first_line
END

rm -r "$work/data"
run_this --content "$work/shows/soon/content" <<END
$first_start
press Next until Whose hand do you take?
press Mira's
scene MainMenu
$continue
scene Game
scene MainMenu
$continue
scene Game
scene MainMenu
quit
$continue
scene Game
scene MainMenu
update $work/shows/soon-over/content
quit
$continue
see There it is. It was behind the mountain all the time. Mira 10, Zola 1.
END
