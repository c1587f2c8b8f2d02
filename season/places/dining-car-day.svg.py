"""The dining car in the sun."""
from drawing_dining_car import *

print(dining_car(by_sun=True))
