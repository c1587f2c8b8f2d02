"""Makes pictures and sounds small."""
import re

PAINTED = ("places", "pictures")
SIZE = re.compile(r'<svg\b[^>]*?\bwidth="(\d+)" height="(\d+)"')


def zoom_for(drawing):
    """Where both sides are powers of two, a little less: some drivers compile anew when such a picture is shown."""
    size = SIZE.match(drawing)
    return 127 / 128 if size and all(int(side).bit_count() == 1 for side in size.groups()) else 1


def pack(run, source, png, folder):
    """Puts a WebP file into the place of a PNG file. Painted scenes may differ a little, where nobody sees it."""
    is_painted = png.relative_to(folder).parts[0] in PAINTED or source.name.endswith(".svg.py")
    how = ("-q", 90, "-m", 6, "-sharp_yuv") if is_painted else ("-lossless", "-exact", "-z", 9)
    run(source, "cwebp", "-quiet", *how, png, "-o", png.with_suffix(".webp"))
    png.unlink()


def pack_sound(run, source, wave, target):
    """Puts an MP3 file into the place of a WAV file."""
    rate = ("--abr", 96, "--resample", 44.1) if target.parent.name == "music" else ("-V", 4)
    run(source, "lame", "--quiet", "--noreplaygain", "-q", 2, *rate, wave, target)
    wave.unlink()
