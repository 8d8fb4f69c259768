// Lays ambient occlusion and reflections over the picture, and averages their noise away.
#pragma feature _Occlusion
#pragma feature _Reflection
uniform sampler2D _Occlusion;
uniform vec4 _OcclusionColor = vec4(0.0, 0.0, 0.0, 1.0);
uniform sampler2D _Reflection;

vec4 averaged(sampler2D layer)
{
    vec2 texel = 1.0 / vec2(textureSize(layer, 0));
    vec2 across = vec2(texel.x, -texel.y);
    return 0.25 * (texture(layer, uv - texel) + texture(layer, uv + texel) + texture(layer, uv - across) + texture(layer, uv + across));
}

vec4 paint()
{
    vec4 color = picture(uv);
#ifdef USES_Reflection
    vec4 mirrored = averaged(_Reflection);
    color.rgb = color.rgb * (1.0 - mirrored.a) + mirrored.rgb * color.a;
#endif
#ifdef USES_Occlusion
    color.rgb *= mix(vec3(1.0), _OcclusionColor.rgb, averaged(_Occlusion).a);
#endif
    return color;
}
