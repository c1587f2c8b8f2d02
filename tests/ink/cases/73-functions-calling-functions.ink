VAR total = 0
{add(2, 3)} {twice(add(1, 1))} {even(4)} {pick("b")}
~ total = add(total, 5)
~ total += twice(2)
{total} {name()}{name()}
{add(1,1) == 2: ok}
~ tell("x")
-> END
=== function add(a, b)
~ return a + b
=== function twice(x)
~ return add(x, x)
=== function even(n)
{ n == 0:
  ~ return true
- else:
  ~ return odd(n - 1)
}
=== function odd(n)
{ n == 0: 
  ~ return false 
}
~ return even(n - 1)
=== function pick(s)
{ s:
- "a": ~ return 1
- "b": ~ return "two"
}
=== function name()
{&Ann|Ben}
=== function tell(w)
Told {w}.
