// The replacement shader of a shadow camera: everything is plain white where it covers.
#pragma rough
vec4 paint()
{
#ifdef MESH
    return vec4(1.0);
#else
    return vec4(picture(uv).a * tint.a);
#endif
}
