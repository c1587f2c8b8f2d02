one <>
two
three<>
<> four
<>five
~ temp x = 1
six <>
~ x = 2
<> seven {x}
{f()}<>
eight <> {f()} <> nine
ten <> -> eleven
=== eleven
<> eleven
-> END
=== function f()
fn <>
