// The edge filter that replaces multisampling under software drawing.
vec4 paint()
{
    return smoothEdges(uv);
}
