INCLUDE 1
Main {x}.
-> one
%
VAR x = 3
From a file.
INCLUDE 2
%
=== one
{ shuffle once:
- a
- b
}
+ {one < 5} [again] -> one
* -> END
