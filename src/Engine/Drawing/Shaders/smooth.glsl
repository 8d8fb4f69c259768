// The edge filter that replaces multisampling under software drawing. It blurs a pixel along the edge that its four neighbours show.
vec4 paint()
{
    vec4 middle = texture(picture0, uv);
    vec4 left = textureOffset(picture0, uv, ivec2(-1, 0)), right = textureOffset(picture0, uv, ivec2(1, 0));
    vec4 above = textureOffset(picture0, uv, ivec2(0, -1)), below = textureOffset(picture0, uv, ivec2(0, 1));
    vec2 along = abs(vec2(below.g - above.g, left.g - right.g));
    along = min(along / (min(along.x, along.y) + 0.04) * 0.4, 1.0) * float(along.x + along.y >= 0.02);
    vec2 share = along * (1.0 - 0.5 * along.yx);
    return middle * (1.0 - share.x - share.y) + 0.5 * (share.x * (left + right) + share.y * (above + below));
}
