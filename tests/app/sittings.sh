# For those who play in several sittings: source it with PLAY PICTURES.
play=$1 pictures=$2
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

first_start='press Take your seat
see no Take your seat
wait 1
press Start'
first_mirror="$first_start
scene Game
see no Loading
press Dialogue/Main/Next until AvatarNameCreator
see no Loading
press AvatarNameCreator/Confirm
see no AvatarNameCreator"
in_black_and_dots() {  # in_black_and_dots HAIR: at the mirror, black hair in this style, and a dress with dots
    printf '%s\nwait 0.3\n' 'press Category hair' "press AvatarElementButton: trn:game:1:data:equipment:$1" \
        'press Paint hair-black' 'drag Category outfits left 500' 'press Category dresses' \
        'press AvatarElementButton: trn:game:1:data:equipment:dress-dots' 'press Paint dress-cream'
}

run() {  # run DEVICE OPTIONS...: does what stands in $work/script
    local device=$1
    shift
    "$play" "$work/script" --data "$work/$device" --pictures "$pictures" "$@" >"$work/log" 2>&1 || {
        grep -v 'Info\]' "$work/log" | tail -20
        exit 1
    }
}
run_this() {  # run_this OPTIONS...: does what stands in the standard input
    cat >"$work/script"
    run data "$@"
}
