VAR x = 3
{ x:
- 1: one
- 3:
  three
  ~ x = 7
- else: other
}
{
- x == 3: still
- x == 7: seven {x > 5:big} <>
}
 tail
{ x > 5:
  * [in block] -> picked
  + {x > 100} [never] -> picked
}
* [outside]
- -> END
=== picked
{ x == 7 && true:
  { x != 7:
    no
  - else:
    inner
    { stopping:
    - s1
    - s2
    }
  }
}
-> END
