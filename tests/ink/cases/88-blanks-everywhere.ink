LIST  L  =  a , ( b ) , c = 5 , ( d = 7 ) , ( e ) = 9 
VAR  v  =  ( a , b ) 
CONST  k1  =  -3 
EXTERNAL  ext ( p , q ) 
~ temp  t  =  f ( 1 , 2 ) 
~ t  +=  1 
~ t  ++ 
{ f ( t , k1 ) } { v } { ( a , c ) } { LIST_COUNT ( L ) } { ext ( 1 , 2 ) }
{ & one | two } { ! once } { ~ same | same }
{ t  :
	- 5  : five 
	- 6 :	six
- else  :  other
}
{ stopping :  
  -  first  
  - second 
}
{ shuffle  once  :
- only
}
* ( lab )  { t }  { not  false } text [  only ]  rest  
+ ( lab2 ) [ x ] -> kn ( 1 , -> end ) 
- ( g ) -> kn ( 2 , -> end ) 
==  kn  ( n , -> z )  ==
{ n }  { lab } { g }
-> z 
===  function  f ( x , y )  ===
~ return  x  +  y 
=== function ext( a , b )
~ return "ext" 
=== end
{ READ_COUNT( -> kn ) } { TURNS_SINCE( -> kn ) }
-> END  
