-> yard
=== yard ===
~ temp coins = 1
<- helper(coins)
~ earn(coins) 
You hold {coins}.
-> count(coins) ->
Still {coins}.
-> market(coins, coins)
=== helper(ref purse) ===
~ purse += 10
+ [Ask the helper]
  ~ purse = purse * 2
  The helper counts {purse}.
  -> END
=== function earn(ref purse)
~ purse++
=== count(ref purse) ===
~ earn(purse)
->->
=== market(ref purse, start) ===
~ purse -= 3
The market leaves {purse} of {start}.
-> home(purse)
=== home(ref rest) ===
~ earn(rest)
Home with {rest}.
* [Sleep]
  {rest} in the morning.
  -> END
