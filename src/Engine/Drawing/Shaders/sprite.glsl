// A picture that can flash and dissolve like a model.
#pragma feature _Dissolve
uniform vec4 _Color = vec4(1.0);
uniform vec4 _Flash = vec4(1.0, 1.0, 1.0, 0.0);         // alpha is the amount
uniform float _Dissolve = 1.0;                          // 1 is whole, 0 and less is gone
uniform vec4 _DissolveColor = vec4(1.0, 0.6, 0.2, 1.0);

vec4 paint()
{
    vec4 color = picture(uv) * tint * premultiply(_Color);
    color.rgb = mix(color.rgb, _Flash.rgb * color.a, _Flash.a);
#ifdef USES_Dissolve
    vec2 texel = uv * vec2(textureSize(picture0, 0));
    color = dissolve(color, vec3(texel, (texel.x - texel.y) * 0.7), _Dissolve, _DissolveColor.rgb);
#endif
    return color;
}
