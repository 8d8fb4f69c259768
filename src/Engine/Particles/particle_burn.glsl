// A particle that burns away like paper. The first number of its custom data says how much is left, from 1 (whole) to 0.
#pragma vertex
uniform vec4 _DissolveColor = vec4(1.0, 0.6, 0.2, 1.0);

flat VARYING float remaining;

#ifdef VERTEX
void vertex()
{
    remaining = vertexCustom;
}
#else
vec4 paint()
{
    vec2 texel = uv * vec2(textureSize(picture0, 0));
    return dissolve(picture(uv) * tint, vec3(texel, (texel.x - texel.y) * 0.7), remaining, _DissolveColor.rgb);
}
#endif
