// A sprite as a bar: full up to _Process, empty beyond. The picture gives shape and shading, so it should be light.
#pragma vertex
#pragma across
uniform float _Process = 1.0;
uniform vec4 _Color = vec4(0.24, 0.84, 0.65, 1.0);
uniform vec4 _LowColor = vec4(1.0, 0.42, 0.36, 1.0);
uniform vec4 _EmptyColor = vec4(0.07, 0.09, 0.18, 0.85);
uniform float _Low = 0.3;   // below this share the bar has the low colour

VARYING float across;

#ifdef VERTEX

void vertex()
{
#ifdef MESH
    across = vertexUv.x;
#else
    across = vertexCustom;
#endif
}

#else

vec4 paint()
{
    vec4 full = mix(_LowColor, _Color, over(_Low, 0.08, _Process));
    float filled = _Process >= 1.0 ? 1.0 : _Process <= 0.0 ? 0.0 : over(across, max(fwidth(across), 0.0001), _Process);
    return picture(uv) * tint * mix(premultiply(_EmptyColor), premultiply(full), filled);
}

#endif
