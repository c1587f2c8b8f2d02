"""The observation car by night, with its lamps out."""
from drawing_observation_car import *

print(observation_car(lit=False))
