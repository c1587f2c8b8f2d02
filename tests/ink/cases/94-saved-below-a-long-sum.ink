VAR x = 1
-> outer ->
-> END
=== outer
-> inner ->
{x + (x * 2 + (x * 3 + (x * 4 + (x * 5 + (x * 6 + (x * 7 + (x * 8 + (x * 9 + last(x)))))))))}
->->
=== inner
* [Count]
- ->->
=== function last(n)
~ temp a = n
~ temp b = a
~ temp c = b
~ temp d = c
~ return d * 10
