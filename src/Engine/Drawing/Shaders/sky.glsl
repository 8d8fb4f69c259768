// What lies behind everything, on the cylinder of a Skybox: a picture around the eye, or without one a gradient.
#pragma sky
#pragma opaque
#pragma vertex
#pragma feature _Picture
uniform vec4 _Color = vec4(1.0);
uniform float _Repeat = 4.0;    // how often the picture goes around
uniform float _Horizon = 0.55;  // where the horizon is in the picture, from its top
uniform float _Height = 1.2;    // of the picture, at a distance of 1
uniform vec4 _Top = vec4(0.047, 0.067, 0.188, 1.0);
uniform vec4 _Middle = vec4(0.54, 0.33, 0.62, 1.0);
uniform vec4 _Bottom = vec4(0.165, 0.145, 0.376, 1.0);

#ifdef VERTEX

void vertex()
{
    uv = vec2(vertexUv.x * _Repeat, _Horizon - vertexPosition.y / _Height);
    gl_Position.z = gl_Position.w * 0.99999;
}

#else

vec4 paint()
{
#ifdef USES_Picture
    vec3 color = textureLod(picture0, vec2(uv.x, clamp(uv.y, 0.002, 0.998)), 0.0).rgb;
#else
    float up = (_Horizon - uv.y) / (uv.y < _Horizon ? _Horizon : 1.0 - _Horizon);
    float near = 1.0 - min(abs(up), 1.0);
    vec3 color = mix(up > 0.0 ? _Top.rgb : _Bottom.rgb, _Middle.rgb, near * near);
#endif
    return vec4(color * _Color.rgb, 1.0);
}

#endif
