#include "Picture"

#ifndef VERTEX
void main()
{
    result = texture(_MainTex, uv);
}
#endif
