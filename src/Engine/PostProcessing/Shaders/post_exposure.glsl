// Measures the picture and moves the exposure towards what it needs. The result is (stops + 4) / 8, split over red and green,
// because eight bits are too coarse for a slow change.
uniform sampler2D _Previous;
uniform vec2 _Adaptation = vec2(1.0);   // the share of the way that is gone in this frame, in a brighter and in a darker view
uniform vec3 _Range = vec3(0.0);        // the least and the greatest exposure, and the brightness aimed at

vec4 paint()
{
    float sum = 0.0;
    for (int i = 0; i < 256; i++)
        sum += dot(textureLod(picture0, (vec2(i % 16, i / 16) + 0.5) / 16.0, 0.0).rgb, vec3(0.299, 0.587, 0.114));
    float stops = clamp(2.0 * log2(max(_Range.z, 0.001) / max(sum / 256.0, 0.001)), _Range.x, _Range.y);
    float wanted = clamp((stops + 4.0) / 8.0, 0.0, 1.0);
    float previous = dot(texelFetch(_Previous, ivec2(0), 0).rg, vec2(1.0, 1.0 / 255.0));
    float value = mix(previous, wanted, wanted < previous ? _Adaptation.x : _Adaptation.y) * 255.0;
    return vec4(floor(value) / 255.0, fract(value), 0.0, 1.0);
}
