// Glows, sparks and beams: adds light to what is behind.
#pragma add
uniform vec4 _Color = vec4(1.0);

vec4 paint()
{
    return picture(uv) * tint * premultiply(_Color);
}
