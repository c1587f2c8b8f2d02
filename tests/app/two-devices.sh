#!/usr/bin/env bash
# Somebody plays on a phone, goes on with a tablet, and comes back to the phone, where the journey goes on by itself, also
# when it was looked at there in between. When the phone has gone on as well, without a connection: which journey is it to
# be? Asked in three languages, upright and sideways, with both answers.
# two-devices.sh PLAY PICTURES
set -euo pipefail
source "$(dirname "$0")/sittings.sh"
export CLOUD=$work/cloud

cat >"$work/script" <<END
wait 3
$first_start
see Dialogue/Main/Next
wait 5
press Dialogue/Main/Next
wait 5
press Dialogue/Main/Next
wait 5
press Safe/Home
see Continue
wait 4
END
run phone
cat >"$work/script" <<'END'
press Continue
see Dialogue/Main/Next
wait 2
press Dialogue/Main/Next
wait 2
press Dialogue/Main/Next
wait 2
press Safe/Home
see Continue
wait 4
END
cp "$work/script" "$work/home"
# The tablet is put away in the middle of a scene.
sed -i 's/^press Safe.*/away/; /^see Continue/,$d' "$work/script"
run tablet
cp -r "$CLOUD" "$work/cloud-before"
cp -r "$work/phone" "$work/again"
cat >"$work/script" <<'END'
see Continue
wait 1
press Bar/Rewards
wait 2
press Bar/Home
wait 1
press Continue
see Dialogue/Main/Next
wait 1
press Safe/Home
see Continue
wait 1
END
(unset CLOUD && run again --language de --size 1280x720 --orientation Landscape)
mv "$work/home" "$work/script"
run again
# One line further than the tablet.
sed -i '2a wait 2\npress Dialogue/Main/Next' "$work/script"
(unset CLOUD && run phone)

ask() {  # ask LANGUAGE BUTTON SIZE
    rm -rf "$work/again" "$CLOUD"
    cp -r "$work/phone" "$work/again"
    cp -r "$work/cloud-before" "$CLOUD"
    printf '%s\n' "see $2" "wait 1" "picture conflict-$1-$3" "press $2" "see no $2" "wait 4" >"$work/script"
    run again --language "$1" --size "$3"
}
ask en_US "This device" 720x1280
ask en_US "Cloud" 1280x720
ask de_DE "Cloud" 720x1280
ask de_DE "Dieses Gerät" 1280x720
ask ja_JP "この端末" 720x1280
ask ja_JP "クラウド" 1280x720

# Who has only looked into the mirror has the look that the tablet has made meanwhile.
rm -r "$CLOUD" "$work/phone" "$work/tablet"
cat >"$work/script" <<END
$first_start
scene Game
see no Loading
press Dialogue/Main/Next until AvatarNameCreator
away
END
run phone
cat >"$work/script" <<'END'
scene AvatarCreator
see no Loading
press AvatarNameCreator/Confirm
see no AvatarNameCreator
press Category hair
wait 1
press Paint hair-black
wait 1
press Footer/Confirm
press Yes
scene Game
see Dialogue/Main/Next
away
END
run tablet
printf '%s\n' 'scene AvatarCreator' 'see no Loading' 'wait 6' 'away' >"$work/script"
(unset CLOUD && run phone)
printf '%s\n' 'press Continue' 'scene Game' >"$work/script"
run phone
