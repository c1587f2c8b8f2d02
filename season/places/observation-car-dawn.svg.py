"""The observation car, running away from the sunrise."""
from drawing_observation_car import *

print(observation_car(dawn=True))
