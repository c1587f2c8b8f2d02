"""Makes pictures small."""
PAINTED = ("places", "pictures")


def pack(run, source, png, folder):
    """Puts a WebP file into the place of a PNG file. Painted scenes may differ a little, where nobody sees it."""
    is_painted = png.relative_to(folder).parts[0] in PAINTED
    how = ("-q", 95, "-m", 6, "-sharp_yuv") if is_painted else ("-lossless", "-exact", "-z", 9)
    run(source, "cwebp", "-quiet", *how, png, "-o", png.with_suffix(".webp"))
    png.unlink()
