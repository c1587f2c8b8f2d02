#!/usr/bin/env bash
# Whoever comes back finds the same people. An evening with each body: calm, and with a restart, a turn and an update at
# every place, some of which lack what the player wears. What was chosen is the table that both are held against. With
# "others" as the body, two players take turns on one device.
# yourself.sh PLAY PICTURES BODY
set -euo pipefail
source "$(dirname "$0")/sittings.sh"
body=$3
declare -A names=([a]=Slim [b]=Broad [c]=Soft)

content() {  # content NAME HAIR SHOES [OUTFIT]: Robin has these, and the player's OUTFIT is not drawn yet
    local there=$work/$1/cdn/content
    cp -rs "$PWD/build/content" "$work/$1"
    rm "$there"/story/{root,encore}.ink "$there/data/avatars.json"
    { echo 'INCLUDE trn:game:1:asset:story:header'; cat tests/app/stories/yourself.ink; } >"$there/story/root.ink"
    cat >"$there/story/encore.ink" <<'END'
=== encore ===
~ AddListenerExternal("PreSpeak", "before_line")
~ AddListenerExternal("PostSpeak", "after_line")
~ Place(corridor, Player)
~ CharacterOutfitSetExternal(Robin, "Evening")
~ CharacterOutfitSetExternal(Player, "Everyday")
Narrator: Encore.
-> END
END
    python3 - "$there/data/avatars.json" "${@:2}" <<'END'
import json, sys
to, hair, shoes, *missing = sys.argv[1:]
people = json.load(open("build/content/cdn/content/data/avatars.json"))
robin = people["trn:game:1:data:avatar:robin"]
for worn in (robin["Equipments"], *robin["Outfits"].values()):
    worn["trn:game:1:data:equipmentslot:hair"]["EquipmentTRN"] = f"trn:game:1:data:equipment:hair-{hair}"
    worn["trn:game:1:data:equipmentslot:shoes"]["PaintTRN"] = f"trn:game:1:data:texturepaint:shoes-{shoes}"
for outfit in missing:
    del people["trn:game:1:data:avatar:player"]["Outfits"][outfit]
json.dump(people, open(to, "w"))
END
}

lose() {  # lose NAME: that content has neither the player's skin nor most of what they wear, and cannot read the rest
    python3 - "$work/$1/cdn/content/data" <<'END'
import json, pathlib, sys

def change(name, change):
    file = pathlib.Path(sys.argv[1], name + ".json")
    records = json.loads(file.read_text())
    change(records)
    file.unlink()
    file.write_text(json.dumps(records))

def lose(records):
    for piece in ("hair-dreads", "eyes-almond", "mouth-soft", "dress-dots", "top-shirt", "shoes-chelsea"):
        del records["trn:game:1:data:equipment:" + piece]
    for piece in ("nose-small", "bottom-slacks"):
        records["trn:game:1:data:equipment:" + piece]["SpritesTRN"] = 5

skin = "trn:game:1:data:texturesfloatparameterspaint:skin-deep"
change("equipment", lose)
change("skin-paints", lambda paints: paints.pop(skin))
change("body-types", lambda bodies: [body["SkinPaintsTRN"].remove(skin) for body in bodies.values()])
END
}

turn() { printf '%s\n' 'turn 640x360' 'wait 0.3' 'turn 360x640' 'wait 0.3'; }
# Whoever comes back has an upright screen again.
at_mirror() {  # at_mirror UPDATE ENDING [LINE...]
    printf '%s\n' "update $work/$1" "$2" 'scene AvatarCreator' 'see no Loading' "${@:3}"
}
in_story() {  # in_story UPDATE ENDING
    printf '%s\n' "update $work/$1" "$2" 'press Go/Continue' 'scene Game' 'see no Loading' 'wait 1'
}

start_over='press Safe/Home
scene MainMenu
see no Loading
press Tabs/Scenes
wait 0.7
press "Start over"
see Yes'
thats_me="press \"That's me\"
see \"Step out of the mirror like this?\"
press Yes"

evening() {
    cat <<END
allow error Error deserializing object
allow error That was the function
always press Tutorial/Tap
$first_mirror
press "${names[$body]}"
wait 1
press Paint skin-deep
wait 0.3
$(in_black_and_dots hair-dreads)
$(at_mirror second quit 'press AvatarNameCreator/Confirm' 'see no AvatarNameCreator' 'turn 640x360')
$thats_me
scene Game
see "I had somebody else in mind."
$(in_story third quit)
looks player Default neutral $body skin-deep hair-dreads/hair-black dress-dots/dress-cream
looks robin Default angry
$(turn)
press Dialogue/Main/Next until AvatarCreator/AboveBar/Panel
see no Loading
wait 5
$(at_mirror fourth kill)
$(turn)
$thats_me
scene Game
see "Now I see it."
$(in_story third kill)
looks player Evening neutral $body skin-deep hair-dreads/hair-black
looks robin Default surprised
$(turn)
$(in_story fourth quit)

# Other shoes, from the player's card, for the evening only.
press Safe/Home
scene MainMenu
see no Loading
press "You"
press "Change look"
scene AvatarCreator
see no Loading
press Category shoes
wait 0.3
press Paint shoes-red
wait 0.3
$thats_me
scene MainMenu
press "OK"
see no "OK"
press Tabs/Rewards
wait 0.7
press Sorts/Scenes
wait 0.7
press "Watch"
scene Game
see no Loading
press Dialogue/Main/Next until Loading
scene MainMenu
see no Loading
press Tabs/Home
wait 0.7
press Go/Continue
scene Game
see no Loading
$(in_story third kill)
looks player Evening neutral $body skin-deep hair-dreads/hair-black shoes-chelsea/shoes-red
looks robin Default surprised
$(in_story fourth quit)
press Dialogue/Main/Next until "That was yesterday."
$(in_story third kill)
looks player Default happy $body skin-deep hair-dreads/hair-black dress-dots/dress-cream
looks robin Evening neutral

# Who has joined in, and who is in love.
press Safe/Home
scene MainMenu
see no Loading
see "Jun"
see Right/trn:game:1:data:character:jun
END
}

# Bea stays as she is drawn, Anna is broad. Who signs in again finds open what was open.
others() {
    cat <<END
player bea
always press Tutorial/Tap
$first_mirror
$thats_me
scene Game
see "I had somebody else in mind."
see no Loading

player anna
$first_mirror
player anna
wait 1
see Footer/Confirm
press "Broad"
wait 1
$(is_bea)
player anna
scene MainMenu
see no Loading
press Go/Continue
scene AvatarCreator
see no Loading
press AvatarNameCreator/Confirm
see no AvatarNameCreator
$thats_me
$(is_anna)

$start_over
player anna
wait 1
press Yes
$(is_bea)
press Dialogue/Main/Next until AvatarCreator/AboveBar/Panel
see no Loading
$thats_me
scene Game
see no Loading

press Dialogue/Main/Next until "Ride again"
player bea
wait 1
see "Ride again"
player anna
see no "Ride again"
scene MainMenu
see no Loading
press Go/Continue
$(is_anna)
$start_over
player bea
see no Yes
scene MainMenu
see no Loading

# Only the player is new on the second ride.
press "Ride again"
scene Game
see no Loading
press Dialogue/Main/Next until AvatarNameCreator
see no Loading
press AvatarNameCreator/Confirm
see no AvatarNameCreator
$thats_me
scene Game
see "I had somebody else in mind."
see no Loading
looks robin Default angry
END
}
is_anna() { printf '%s\n' 'scene Game' 'see "I had somebody else in mind."' 'see no Loading' 'looks player Default neutral b'; }
is_bea() {
    printf '%s\n' 'player bea' 'see no Yes' 'scene MainMenu' 'see no Loading' 'press Go/Continue' 'scene Game' \
        'see "I had somebody else in mind."' 'see no Loading' 'looks player Default neutral'
}

content third afro red
if [ "$body" = others ]; then
    others >"$work/script"
    run device --content "$work/third" --size 360x640
    exit
fi
content first bob sky Evening
content second bun navy Evening
content fourth quiff plum
lose second
lose fourth
evening >"$work/script"
run eventful --content "$work/first" --size 360x640
at_mirror() { :; }
in_story() { :; }
turn() { :; }
evening >"$work/script"
run calm --content "$work/third" --size 360x640
