# author: me
# title: x
Line # one # two {1 + 1} # three
{true:Cond #yes|No #no} more #end
-> k
=== k
#knottag
 # second # third
Text.#tight
* Choice #a # b
* [x#c] #d
- #lonely
After.
-> END
