"""Whether the skeletons have what is asked of them."""
import subprocess

import story
from sources import read


class Skeletons:
    """Names found in any of some skeletons."""

    def __init__(self, skeletons):
        self.skeletons = skeletons

    def has(self, kind, name):
        return any(name == entry["name"] for skeleton in self.skeletons for entry in skeleton[kind])

    def shows(self, skins, slot, attachment):
        return any(attachment in skin.get("attachments", {}).get(slot, {})
                   for skeleton in self.skeletons for skin in skeleton["skins"] if skin["name"] in skins)

    def moves(self, animation):
        return all(animation in skeleton["animations"] for skeleton in self.skeletons)


def check(baked, reader):
    assets = baked.records("SpineAsset")
    skeletons = {trn: read(path) for trn, asset in assets.items() if (path := baked.path(asset["SkeletonTRN"]))}

    def of(member):
        named = {kind[member]: None for kind in baked.records("BodyType").values()}
        return Skeletons([skeletons[trn] for trn in named if trn in skeletons])

    body, head = of("SpineSkeletonTRN"), of("SpineHeadSkeletonTRN")
    if body.skeletons and head.skeletons:
        yield from check_equipment(baked, body, head)
        yield from check_bones(baked, skeletons, body, head)
        yield from check_animations(baked, body, head)
    if reader:
        yield from load(baked, reader, assets.values())


def check_equipment(baked, body, head):
    for trn, kind in baked.records("EquipmentType").items():
        where = baked.where("EquipmentType", trn)
        parts = (body, head, Skeletons(body.skeletons + head.skeletons))[kind.get("AvatarPart", 0)]
        for skin in sum(kind.get("DynamicLayerEquipmentSkins", {}).values(), kind.get("EquipmentSkins", [])):
            for name in skin["Skins"]:
                if not parts.has("skins", name):
                    yield f"{where}: no skeleton has the skin {name}"
            for part in skin["EquipmentParts"]:
                slot, attachment = part["SpineSlot"], part["SpineAttachment"]
                if not parts.has("slots", slot):
                    yield f"{where}: no skeleton has the slot {slot}"
                elif skin["Skins"] and not parts.shows(skin["Skins"], slot, attachment):
                    yield f"{where}: the skin {skin['Skins'][0]} has no {attachment} for the slot {slot}"


def check_bones(baked, skeletons, body, head):
    for trn, morph in baked.records("MorphDefinitions").items():
        for values in morph["MorphTargetSkeletonValues"]:
            skeleton = skeletons.get(values["SpineSkeletonTrn"])
            if skeleton and not Skeletons([skeleton]).has("bones", morph["BoneId"]):
                yield f"{baked.where('MorphDefinitions', trn)}: a skeleton has no bone {morph['BoneId']}"
    for thumbnail in baked.records("AvatarThumbnailSettings"):
        bone = thumbnail["Bone"]
        if not (head if thumbnail["BoneOnHead"] else body).has("bones", bone):
            yield f"{baked.where('AvatarThumbnailSettings', bone)}: no skeleton has the bone {bone}"


def check_animations(baked, body, head):
    asked = story.emotions()
    for name in baked.records("AvatarCreatorConfig").get("AvailableAnimations", []):
        asked.setdefault(name, baked.where("AvatarCreatorConfig", name))
    others = baked.records("AvatarAnimationSettings").get("OverrideDefaultByAnimation", {})
    for name in others:
        asked.setdefault(name, baked.where("AvatarAnimationSettings", name))
    for name, where in asked.items():
        shown = others.get(name, {"Body": name, "Head": name})
        for animation, part in ((f"body-{shown['Body']}-loop", body), (f"head-{shown['Head']}-loop", head)):
            if not part.moves(animation):
                yield f"{where}: there is no animation {animation}"


def load(baked, reader, assets):
    """Lets the game's own reader load every skeleton."""
    atlases = {}
    for asset in assets:
        atlas, skeleton = baked.path(asset["AtlasTRN"]), baked.path(asset["SkeletonTRN"])
        if atlas and skeleton:
            atlases.setdefault(atlas, []).append(skeleton)
    for atlas, files in atlases.items():
        done = subprocess.run([reader, "skeletons", atlas, *files], capture_output=True, text=True)
        yield from done.stdout.replace(f"{baked.content}/", "").splitlines()
