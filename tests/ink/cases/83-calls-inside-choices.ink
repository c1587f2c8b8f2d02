VAR n = 1
EXTERNAL act(a)
EXTERNAL calc(a)
Start.
* {calc(1) == 7} [Yes {calc(2)}]
* [No]
- Then {calc(3)}{act(4)}, ok.
~ act(5)
~ act("six")
End.
<> Really.
-> END
