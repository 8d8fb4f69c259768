// Solids that ignore lights. A light map still applies.
#pragma depth
#pragma cull
#pragma feature _LightMap
uniform vec4 _Color = vec4(1.0);
uniform sampler2D _LightMap;
uniform vec4 _LightMapArea = vec4(0.0, 0.0, 1.0, 1.0);
uniform float _LightMapStrength = 1.0;

vec4 paint()
{
    vec4 color = picture(uv) * tint * premultiply(_Color);
#ifdef USES_LightMap
    color.rgb *= texture(_LightMap, meshUv * _LightMapArea.zw + _LightMapArea.xy).rgb * _LightMapStrength;
#endif
    return foggy(color, place);
}
