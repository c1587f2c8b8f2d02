-> a
=== a
{ x:
- 1: { y
* [open {"quote} -> nowhere(
~ temp = 3 +
- - (g
=== function f(ref a, -> b
# tag {a|b
