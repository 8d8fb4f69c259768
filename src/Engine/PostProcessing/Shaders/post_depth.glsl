// Ambient occlusion, or with _Reflection set reflections, from the depth buffer. Points are in the camera's space, z ahead.
#pragma feature _Reflection
uniform sampler2D _Depth;
uniform vec4 _Lens = vec4(1.0);         // of the projection: the scale of x and y, the scale and the offset of z
uniform float _Perspective = 1.0;       // 0 for an orthographic camera
uniform vec4 _Occlusion = vec4(0.0);    // intensity, radius, samples, radii
uniform vec4 _Reflection = vec4(0.0);   // intensity, distance, steps, thickness
uniform vec3 _Up = vec3(0.0, 1.0, 0.0);

const float Sky = 1e6;

vec3 pointAt(vec2 at)
{
    ivec2 size = textureSize(_Depth, 0), pixel = clamp(ivec2(at * vec2(size)), ivec2(0), size - 1);
    float depth = texelFetch(_Depth, pixel, 0).r;
    float z = _Perspective > 0.5 ? _Lens.w / (depth * 2.0 - 1.0 - _Lens.z) : (depth * 2.0 - 1.0 - _Lens.w) / _Lens.z;
    vec2 clip = ((vec2(pixel) + 0.5) / vec2(size) * 2.0 - 1.0) * vec2(1.0, -1.0);
    return vec3(clip / _Lens.xy * mix(1.0, z, _Perspective), depth < 1.0 ? z : Sky);
}

vec2 project(vec3 point)
{
    return point.xy * _Lens.xy / mix(1.0, point.z, _Perspective) * vec2(0.5, -0.5) + 0.5;
}

// Of the two neighbours the one at the nearer depth counts, so that outlines don't bend the surface.
vec3 slope(vec2 at, vec3 point, vec2 offset)
{
    vec3 after = pointAt(at + offset) - point, before = point - pointAt(at - offset);
    return abs(after.z) < abs(before.z) ? after : before;
}

// Repeats every 4 x 4 pixels, which post_combine averages.
float jitter()
{
    ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
    return (float((cell.x * 5 + cell.y * 4) % 16) + 0.5) / 16.0;
}

#ifdef USES_Reflection
vec4 shade(vec3 point, vec3 surface)
{
    float strength = _Reflection.x * smoothstep(0.9, 0.98, dot(surface, _Up));
    if (strength <= 0.0) return vec4(0.0);
    vec3 ray = reflect(_Perspective > 0.5 ? normalize(point) : vec3(0.0, 0.0, 1.0), _Up);
    float stride = _Reflection.y / _Reflection.z, start = jitter();
    for (float i = 0.0; i < _Reflection.z; i++)
    {
        float away = (i + start) * stride + 0.02;
        vec3 probe = point + ray * away;
        vec2 at = project(probe);
        if (probe.z <= 0.0 || at != clamp(at, 0.0, 1.0)) break;
        vec3 seen = pointAt(at);
        float behind = probe.z - seen.z;
        if (behind <= 0.0 || behind > _Reflection.w + stride || dot(seen - point, _Up) < 0.01) continue;
        vec2 edge = min(at, 1.0 - at);
        return textureLod(picture0, at, 0.0) * strength * (1.0 - away / _Reflection.y) * smoothstep(0.0, 0.08, min(edge.x, edge.y));
    }
    return vec4(0.0);
}
#else
vec4 shade(vec3 point, vec3 surface)
{
    float sum = 0.0, start = jitter();
    for (float i = 0.0; i < _Occlusion.z; i++)
    {
        float radius = _Occlusion.y * exp2(mod(i, _Occlusion.w) - floor(_Occlusion.w / 2.0));
        float angle = i * 2.39996 + start * 6.28319;
        vec2 offset = vec2(cos(angle), sin(angle)) * radius * (i + 0.5 + fract(start * 4.0) * 0.5) / _Occlusion.z;
        vec3 to = pointAt(project(point + vec3(offset, 0.0))) - point;
        float away = max(length(to), 0.0001);
        sum += max(dot(to, surface) / away - 0.1, 0.0) * (1.0 - smoothstep(radius * 0.5, radius * 2.0, away));
    }
    return vec4(min(sum / _Occlusion.z * 3.0 * _Occlusion.x, 1.0));
}
#endif

vec4 paint()
{
    // The middle of one pixel of the depth buffer, or its neighbours would be chosen by rounding errors.
    vec2 texel = 1.0 / vec2(textureSize(_Depth, 0));
    vec2 at = (floor(uv / texel - 0.25) + 0.5) * texel;
    vec3 point = pointAt(at);
    if (point.z >= Sky) return vec4(0.0);
    return shade(point, normalize(cross(slope(at, point, vec2(texel.x, 0.0)), slope(at, point, vec2(0.0, texel.y)))));
}
