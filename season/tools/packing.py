"""Makes pictures and sounds small."""
PAINTED = ("places", "pictures")


def pack(run, source, png, folder):
    """Puts a WebP file into the place of a PNG file. Painted scenes may differ a little, where nobody sees it."""
    is_painted = png.relative_to(folder).parts[0] in PAINTED or source.name.endswith(".svg.py")
    how = ("-q", 95, "-m", 6, "-sharp_yuv") if is_painted else ("-lossless", "-exact", "-z", 9)
    run(source, "cwebp", "-quiet", *how, png, "-o", png.with_suffix(".webp"))
    png.unlink()


def pack_sound(run, source, wave, target):
    """Puts an MP3 file into the place of a WAV file."""
    rate = ("--abr", 120) if target.parent.name == "music" else ("-V", 4)
    run(source, "lame", "--quiet", "--noreplaygain", "-q", 2, *rate, wave, target)
    wave.unlink()
