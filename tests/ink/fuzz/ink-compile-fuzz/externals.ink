EXTERNAL act()
EXTERNAL ask()
Line. {ask()} # t {act()}
~ act()
More {act()} text {ask()}.
* [x {act()}] -> k
* {ask()} y
- -> k
=== k
text
{act()} {ask()}
~ temp x = ask() + ask()
{x}
-> END
=== function f()
one
{act()}two
~ return 3
=== function act()
acting
~ return 1
=== function ask()
~ return 2
