-> stall("figs")
=== stall(fruit)
~ temp price = 3
~ temp next = -> bargain
-> next
- (bargain) The {fruit} cost {price}.
<- offers
-> DONE
- (offers)
* [Pay {price}]
  You eat {fruit}.
  -> END
