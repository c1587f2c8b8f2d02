"""The dining car in its own light."""
from drawing_dining_car import *

print(dining_car())
