-> street
=== street ===
You walk.
-> shop ->
The street again.
* [Look back] -> END
=== shop ===
<- clerk
The shop is small.
* [Browse]
  Dust.
  ->->
=== clerk ===
A clerk nods.
* [Pay and go]
  The bell rings.
  ->->
