#!/usr/bin/env bash
# Home from the evening clothes, into the wardrobe of one's card, a death: the story still waits at the evening clothes.
# evening-clothes.sh PLAY PICTURES
set -euo pipefail
source "$(dirname "$0")/sittings.sh"

# Somebody tries an outfit on at the first mirror, and changes their shoes.
run_this <<END
$first_mirror
press Category outfits
press "AvatarElementButton: trn:game:1:data:equipmentset:dining-car"
wait 1
drag Category tops left 500
press Category shoes
wait 1
press Next
wait 1
press Footer/Confirm
press Yes
scene Game
see no Loading
END

run_this <<'END'
always press Continue
always press Start
always play
wait for "There is a rail of evening clothes at the end of the corridor. People leave them behind. People leave in a hurry."
END

run_this <<'END'
press Continue
scene Game
see no Loading
press Dialogue/Main/Next until "Dress up"
wait 1
press "Dress up"
press Dialogue/Main/Next until AvatarCreator/AboveBar/Panel
see no Loading
# The evening clothes are worn, not an outfit of the first mirror.
selected AvatarElementButton: trn:game:1:data:equipment:top-shirt
press Category dresses
press "AvatarElementButton: trn:game:1:data:equipment:dress-dots"
wait 1
press Safe/Home
press Yes
scene MainMenu
see no Loading
wait 1

press "You"
wait 1
press "Change look"
scene AvatarCreator
see no Loading
press Category shoes
wait 1
press Next
wait 1
picture closet
press Footer/Confirm
press Yes
scene MainMenu
press "OK"
wait 1
press Continue
scene AvatarCreator
see no Loading
kill

scene AvatarCreator
see no Loading
wait 1
# Still in the dress: no top is worn, and the first one is where keys begin.
selected AvatarElementButton: trn:game:1:data:equipment:top-tee
picture evening-clothes
press Footer/Confirm
press Yes
scene Game
see "The window looks at you twice. So will they."

# Who starts over meets people in the clothes of that hour.
press Dialogue/Main/Next until "Seven people pretend to read a menu with one item on it. They are reading each other."
looks oksana Evening neutral
press Game/Safe/Home
scene MainMenu
see no Loading
wait 1
press Tabs/Scenes
wait 1
press "Start over"
press Yes
see no Yes
wait 1
press Tabs/Home
wait 1
press Start
scene Game
see no Loading
press Dialogue/Main/Next until "You made it, you're the late one, I had you down as a shower around half past nine and you're perfectly dry!"
wait 1
looks oksana Default happy
END
