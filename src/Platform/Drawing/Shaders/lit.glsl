// Solid things in the light of the scene.
#pragma depth
uniform vec4 _Color = vec4(1.0);
uniform sampler2D _LightMap; // white where there is none
uniform vec4 _LightMapArea = vec4(0.0, 0.0, 1.0, 1.0);

vec4 paint()
{
    vec4 color = picture(uv) * tint * vec4(_Color.rgb * _Color.a, _Color.a);
    vec3 drawn = texture(_LightMap, uv * _LightMapArea.zw + _LightMapArea.xy).rgb;
    return foggy(vec4(color.rgb * light(place, normalize(normal)) * drawn, color.a), place);
}
