EXTERNAL shout(word)
VAR depth = -1
{ depth:
- -1: Below ground.
- 1: Never shown.
}
~ shout("Hey")
The shaft { depth > 5:
	is deep.
}
An echo: -> echo
=== echo
{ depth > 5:
	Never shown.
} 
"hey".
{ depth < 0:
	* [Climb] {&-> ladder|-> rope}
	* [Wait]
		{ stopping:
		- -> rope
		}
}
=== ladder
A rung breaks.
-> END
=== rope
The rope holds.
-> END
=== function shout(word)
{word}!
