#!/usr/bin/env bash
# Somebody plays the season on a phone, to each of its ends. Then the show goes on: a chapter comes, which has lost some of
# their clothes, and later another season. Their tablet gets each update after the phone, and is used before it does.
# show-goes-on.sh PLAY PICTURES
set -euo pipefail
source "$(dirname "$0")/sittings.sh"
"$(dirname "$0")/../season/show-goes-on.py" "$work/shows"

sit() {  # sit DEVICE CONTENT: does what stands in the standard input
    cat >"$work/script"
    run "$1" --content "$work/shows/$2/content"
}

sit evening season <<END
$first_mirror
wait 1
$(in_black_and_dots hair-quiff)
press That's me
press Yes
scene Game
see There you are. Yes. That suits you.
END
sit evening season <<'END'
always press Continue
always play
wait for I've got the ticket and everything.
END

continue='see Continue
wait 1
see no EndInterstitial
press Continue'
needs_update="$continue
see A newer version of the game has saved it. Update the game to go on. Nothing of it has been changed.
press OK
see no Modal"
damaged='allow error Error deserializing object: SpritesTRN'
in_stand_ins='looks player Default happy a hair-bob/hair-black dress-knit/dress-cream'
in_their_own='looks player Default happy a hair-quiff/hair-black dress-dots/dress-cream'

export CLOUD=$work/cloud
at_sea='It really is the sea. Mira 52, coins 70.'
# They have heard the last line, and hear the end once more, in its new words.
declare -A next_lines=(
    ["Move over. I'm staying too."]="One more?"
    ["Come back with us"]="The lamps are out. I have counted them."
)
for goodbye in "${!next_lines[@]}"; do
    rm -rf "$CLOUD" "$work/phone" "$work/tablet"
    cp -r "$work/evening" "$work/phone"
    sit phone season <<END
press Tabs/Achievements
wait 1
press All aboard
wait 3
press Tabs/Home
wait 1
press Continue
press Dialogue/Main/Next until $goodbye
press $goodbye
wait 1
END
    sit phone season <<'END'
always press Continue
always play
wait for scene End
see Ride again
END

    sit phone chapter <<END
$damaged
$continue
see ${next_lines[$goodbye]}
press Dialogue/Main/Next until $at_sea
see no Loading
wait 1
picture show-goes-on
$in_stand_ins
press Dialogue/Main/Next
see Nobody has told the timetable. Do you go in?
wait 4
away
END
done

sit tablet season <<<"$needs_update"
cp -r "$work/phone" "$work/ashore"
sit tablet chapter <<END
$damaged
$continue
see Nobody has told the timetable. Do you go in?
press Dialogue/Main/Next until Up to the knees
press Up to the knees
see Up to the shoulders!
wait 1
press Dialogue/Main/Next
scene MainMenu
$continue
scene Game
scene MainMenu
wait 4
END

sit phone years <<END
$continue
see Somebody has left the light on for us. Mira 62, coins 70.
see no Loading
wait 1
$in_their_own
wait 4
away
END
sit tablet chapter <<<"$damaged
$needs_update"
sit tablet years <<END
$continue
see Somebody has left the light on for us. Mira 62, coins 70.
see no Loading
wait 1
$in_their_own
END

# Somebody else has been told right behind their answer that more is coming.
CLOUD=$work/elsewhere
sit ashore chapter <<END
$damaged
$continue
press Dialogue/Main/Next until Not without my shoes
press Not without my shoes
scene MainMenu
END
sit ashore years <<END
$continue
see Somebody has left the light on for us. Mira 52, coins 70.
END
