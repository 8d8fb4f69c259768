// Solid things that shine by themselves.
#pragma depth
uniform vec4 _Color = vec4(1.0);

vec4 paint()
{
    return foggy(picture(uv) * tint * vec4(_Color.rgb * _Color.a, _Color.a), place);
}
