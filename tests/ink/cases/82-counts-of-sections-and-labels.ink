-> k
=== k
- (top) {k} {top} {k.s}
{top < 2: -> top}
-> s
= s
{k} {s} {TURNS_SINCE(-> k)} {TURNS_SINCE(-> s)} {TURNS_SINCE(-> other)}
+ [a] {TURNS_SINCE(-> k.s)}
  {s < 2: -> k}
  -> other
=== other
{k} {k.s} {READ_COUNT(-> k.top)} {other}
-> END
