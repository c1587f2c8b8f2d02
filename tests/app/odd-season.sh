#!/usr/bin/env bash
# A season that does what none has done yet, on a telephone that dies at every line.
# odd-season.sh PLAY PICTURES
set -euo pipefail
source "$(dirname "$0")/sittings.sh"
"$(dirname "$0")/../season/odd-season.py" "$work/show"

in_the_dark="top-breton outer-waistcoat bottom-cargo legs-socks neck-bow hat-headscarf"

line() {  # line TEXT CHECKS...: goes on to this line and dies there; the checks hold before and after
    local text="\"$1\""
    shift
    printf '%s\n' "press Next until $text" "wait 1" "$@" kill "press Continue" "see $text" "see no Loading" "$@"
}

run_this --content "$work/show/content" <<END
$first_start
$(line "All change. This train has fallen in love with another one." | sed "s/Continue/Start/")
$(line "This is your Conductor. I have a date tonight. Kindly look out of the windows." "see Ring/Inside/Grille")
press Next until CharacterPresentation/Card/Continue
see no OutsideSpeakerDialogue
see no DramaMeter/Panel
kill
press Continue
press CharacterPresentation/Card/Continue
$(line "So that's what a voice looks like." "looks mira Default winking")
$(line "I'd sit across from him. If I knew where that is.")
$(line "There. Changed. He'll hear the difference." "looks mira Evening happy")
$(line "I was leaving. I've stopped." "looks mira Evening happy")
$(line "She has changed again. In there. In the dark." "looks mira ChosenByTags happy $in_the_dark")
$(line "Is that my heart or the boiler?")
$(line "The boiler, then.")
$(line "And his goes up to eleven." "see Ground/Grille")
$(line "He talks. Somebody has to be good at the rest." 'see no "You learned what matters to Robin"')
$(line "There's a courier under the table, by the way.")
press Home
see "S2 E1: Warm Side of the Mountain"
see Face/Ground/Grille
press "The Conductor"
see Window/Grille
press Close
press "Zola"
see no Window/Grille
see "xe/xem"
press Close
press "Jun"
see "she/xem"
press Close
press Continue
$(line "First it rained tea. Now it's him." "wait 4" "see EmojiBomb")
$(line "A bee has sat down on the timetable.")
$(line "It is still there. So is she.")
$(line "The stop is at 1, 2, and the bee at 1, 2.")
$(line "For the timetable it sits at -2, 1, 0.")
$(line "Who is she?" 'see "A voice in the dark"' "see no DramaMeter/Panel" texts)
press "A voice in the dark"
$(line "That was the whole question.")
$(line "Two voices. In one loudspeaker." 'see "???"')
$(line "We arrive together.")
press Next until "Ride again"
END
