// Pictures, glyphs and plain colour.
vec4 paint()
{
    return picture(uv) * tint;
}
