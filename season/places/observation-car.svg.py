"""The observation car under northern lights."""
from drawing_observation_car import *

print(observation_car())
