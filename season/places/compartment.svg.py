"""Compartment fourteen, seen from its door: the bunk, the window, and the radio that has never worked."""
from drawing_compartment import *

print(compartment())
