// Dims the screen except for up to four holes. Each is (left, bottom, right, top) from the screen's centre; zero switches it off.
uniform vec4 _ClipRect0 = vec4(0.0);
uniform vec4 _ClipRect1 = vec4(0.0);
uniform vec4 _ClipRect2 = vec4(0.0);
uniform vec4 _ClipRect3 = vec4(0.0);
uniform float _Radius = 24.0;   // of the holes' corners
uniform float _Softness = 12.0; // how far outside a hole the dimming is full

float dimming(vec4 hole, vec2 at)
{
    vec2 reach = abs(hole.zw - hole.xy) * 0.5;
    float radius = min(_Radius, min(reach.x, reach.y));
    float away = length(max(abs(at - (hole.xy + hole.zw) * 0.5) - reach + radius, 0.0)) - radius;
    return reach.x * reach.y > 0.0 ? clamp(away / max(_Softness, 0.01), 0.0, 1.0) : 1.0;
}

vec4 paint()
{
    vec2 at = place.xy - SCREEN_SIZE * 0.5;
    float dim = min(min(dimming(_ClipRect0, at), dimming(_ClipRect1, at)), min(dimming(_ClipRect2, at), dimming(_ClipRect3, at)));
    return picture(uv) * tint * dim;
}
