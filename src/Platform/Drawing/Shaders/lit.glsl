// Solid things in the light of the scene.
#pragma depth
uniform vec4 _Color = vec4(1.0);

vec4 paint()
{
    vec4 color = picture(uv) * tint * vec4(_Color.rgb * _Color.a, _Color.a);
    return vec4(color.rgb * light(place, normalize(normal)), color.a);
}
