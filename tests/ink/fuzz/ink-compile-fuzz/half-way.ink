VAR x = 4
Half {x + f(x)}
Next.
~ x = 0
~ x = "{x}{1 + f(x)}"
-> END
=== function f(n)
{n}
~ return 4 / n
