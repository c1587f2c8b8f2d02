INCLUDE trn:game:1:asset:story:header
INCLUDE trn:game:1:data:scene:1
INCLUDE trn:game:1:data:scene:2
INCLUDE trn:game:1:data:scene:3
INCLUDE trn:game:1:data:scene:4
-> aboard
-> END
