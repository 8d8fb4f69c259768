// The last pass of post-processing: blur, exposure, bloom, colour grading and vignette. Only what is used is compiled in.
#pragma feature _Blurred
#pragma feature _Exposure
#pragma feature _Bloom
#pragma feature _Grading
#pragma feature _Vignette
#pragma feature _VignetteMask
uniform sampler2D _Blurred;
uniform float _BlurMix = 1.0;
uniform sampler2D _Exposure;                // one pixel, written by post_exposure
uniform sampler2D _Bloom;
uniform vec4 _BloomColor = vec4(1.0);       // with the intensity multiplied in
uniform sampler2D _Grading;                 // 16 squares of 16 x 16
uniform vec4 _Vignette = vec4(0.0);         // the centre, and the distances at which the colour begins and is full
uniform vec2 _VignetteShape = vec2(1.414);
uniform sampler2D _VignetteMask;
uniform vec4 _VignetteColor = vec4(0.0, 0.0, 0.0, 1.0);

#ifdef USES_Grading
vec3 grade(vec3 color)
{
    vec3 cell = clamp(color, 0.0, 1.0) * 15.0;
    float square = min(floor(cell.b), 14.0);
    vec2 at = vec2((square * 16.0 + cell.r + 0.5) / 256.0, (cell.g + 0.5) / 16.0);
    return mix(textureLod(_Grading, at, 0.0).rgb, textureLod(_Grading, at + vec2(1.0 / 16.0, 0.0), 0.0).rgb, cell.b - square);
}
#endif

vec4 paint()
{
    vec4 color = picture(uv);
#ifdef USES_Blurred
    color = mix(color, texture(_Blurred, uv), _BlurMix);
#endif
#ifdef USES_Exposure
    color.rgb *= exp2((dot(texelFetch(_Exposure, ivec2(0), 0).rg, vec2(8.0, 8.0 / 255.0)) - 4.0) * 0.5);
#endif
#ifdef USES_Bloom
    // Screened rather than added, so that what is bright already keeps its hue.
    color.rgb += texture(_Bloom, uv).rgb * _BloomColor.rgb * max(1.0 - 0.6 * color.rgb, 0.0);
#endif
#ifdef USES_Grading
    // Glow that lies over clear pixels has no alpha, and passes as it is.
    vec3 glow = max(color.rgb - color.a, 0.0) * (1.0 - color.a);
    color.rgb = grade(color.rgb / max(color.a, 0.004)) * color.a + glow;
#endif
#ifdef USES_Vignette
    float cover = smoothstep(_Vignette.z, _Vignette.w, length((uv - _Vignette.xy) * _VignetteShape));
    color.rgb = mix(color.rgb, _VignetteColor.rgb * color.a, cover * _VignetteColor.a);
#endif
#ifdef USES_VignetteMask
    color.rgb = mix(color.rgb, _VignetteColor.rgb * color.a, (1.0 - texture(_VignetteMask, uv).g) * _VignetteColor.a);
#endif
    return color;
}
