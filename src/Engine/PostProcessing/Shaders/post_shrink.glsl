// Shrinks a picture to a quarter of its width. With a threshold only what is brighter remains.
#pragma feature _Threshold
uniform vec4 _Threshold = vec4(0.0);    // x: the brightness, y: the width of the transition around it

vec4 bright(vec2 at)
{
    vec4 color = picture(at);
#ifdef USES_Threshold
    float brightness = 0.5 * (max(color.r, max(color.g, color.b)) + dot(color.rgb, vec3(0.299, 0.587, 0.114)));
    color *= over(_Threshold.x, max(_Threshold.y * 2.0, 0.01), brightness);
#endif
    return color;
}

vec4 paint()
{
    vec2 texel = 1.0 / vec2(textureSize(picture0, 0));
    vec2 across = vec2(texel.x, -texel.y);
    return 0.25 * (bright(uv - texel) + bright(uv + texel) + bright(uv - across) + bright(uv + across));
}
