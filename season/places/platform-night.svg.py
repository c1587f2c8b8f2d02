"""Platform two at twenty to ten in the evening: the Aurelia is about to leave."""
from drawing_platform import *

print(platform_by_night(21 + 40 / 60))
