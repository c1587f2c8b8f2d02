VAR k = 0
-> top
=== top
{k}
* {k > 0} (no) label-like text
* (lab) {k >= 0} {lab == 0} first
* {top > 1}
  {k < 5}
  second
+ {false} never
* -> out
- ~ k++
-> top
=== out
Out after {top}.
+ -> again
=== again
{again < 3: -> out}
* ->
  fell
  -> END
