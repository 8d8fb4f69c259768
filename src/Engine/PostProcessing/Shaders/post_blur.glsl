// One direction of a Gaussian blur. Each read lies between two pixels and stands for both.
#pragma feature _Wide
uniform vec2 _Step = vec2(0.0);
uniform float _Wide = 0.0;

vec4 pair(float steps)
{
    return picture(uv + _Step * steps) + picture(uv - _Step * steps);
}

vec4 paint()
{
#ifdef USES_Wide
    return picture(uv) * 0.1172 + pair(1.47) * 0.2105 + pair(3.43) * 0.1384 + pair(5.39) * 0.0658 + pair(7.35) * 0.0267;
#else
    return picture(uv) * 0.2270 + pair(1.385) * 0.3162 + pair(3.231) * 0.0703;
#endif
}
