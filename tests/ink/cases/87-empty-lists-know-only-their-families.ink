LIST Fruit = (apple), pear
LIST Tool = saw, axe
-> shed
=== shed ===
~ temp basket = Fruit - apple
{basket:full|empty}: {LIST_ALL(basket)}
{LIST_ALL(Tool)}
{LIST_ALL(basket)}
~ Fruit = ()
{LIST_INVERT(Fruit)}
{list_of(basket)} and {list_of(Tool)}
-> END
=== function list_of(ref things)
~ return LIST_ALL(things)
