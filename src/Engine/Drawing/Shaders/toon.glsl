// Creatures: three tones of the surface's own colour, a rim of light from the upper left, and an outline that is heavier below.
// The sun is fixed to the eye, so a model looks like its drawing from every side.
#pragma depth
#pragma opaque
#pragma cull
#pragma vertex
#pragma outline
#pragma surfaces
#pragma feature _Picture
#pragma feature _Dissolve
uniform vec4 _Color = vec4(1.0);
uniform float _Mood = 0.0;                              // which of the faces in the picture
uniform float _Outline = 1.0;                           // width; 0 draws none
uniform vec4 _Flash = vec4(1.0, 1.0, 1.0, 0.0);         // alpha is the amount
uniform float _Dissolve = 1.0;                          // 1 is whole, 0 and less is gone
uniform vec4 _DissolveColor = vec4(1.0, 0.6, 0.2, 1.0);

VARYING vec3 turned;    // the normal as the eye sees it
VARYING vec3 sight;     // from the surface to the eye, likewise
VARYING vec3 unposed;
VARYING vec3 look;      // glow, gloss, facets
VARYING vec2 cover;     // how open to the light, how much paint

const vec3 Shadow = vec3(0.42, 0.36, 0.6), Light = vec3(1.0, 0.957, 0.863), Sun = vec3(-0.44, 0.56, 0.70);

#ifdef VERTEX

void vertex()
{
    turned = toEye * normal;
    sight = toEye * (viewer.w > 0.0 ? viewer.xyz - place : viewer.xyz * 1000.0 - place);
    unposed = vertexPosition * 100.0;
    look = vertexLook.xyz;
    cover = vec2(1.0 - vertexPaint.x, vertexPaint.y);
    uv.x += vertexPaint.z * floor(_Mood + 0.5);
    tint = vec4(tint.rgb * _Color.rgb, 1.0);
#ifdef OUTLINE
    // Equally wide on the screen at any distance, and set back so that it doesn't show in shallow folds.
    float halfScreen = gl_Position.w / zoom;
    vec3 pushed = normal * vertexLook.w * _Outline * (0.0034 - 0.0016 * turned.y) - toViewer(place) * 0.009;
    gl_Position = view * vec4(place + pushed * halfScreen, 1.0);
#endif
}

#else

vec3 shaded()
{
#if defined(USES_Picture) && defined(PAINTED)
    vec4 drawn = picture(uv) * cover.y;
#else
    vec4 drawn = vec4(0.0);
#endif
    vec3 base = tint.rgb * (1.0 - drawn.a) + drawn.rgb;
    vec3 toSight = normalize(sight);
#ifdef FACETED
    vec3 facet = normalize(cross(dFdx(sight), dFdy(sight)));
    vec3 n = normalize(mix(turned, facet * sign(dot(facet, toSight)), look.z));
#else
    vec3 n = normalize(turned);
#endif
    float open = cover.x, bare = 1.0 - drawn.a;
    float sun = dot(n, Sun), edge = 1.0 - max(dot(n, toSight), 0.0);
    float lit = sun - (1.0 - open) * 0.3;
    // Keeps eyes dark in the light.
    float bright = min(max(base.r, max(base.g, base.b)) * 1.3, 1.0);

    // Shade is the colour deepened by itself and leaning to violet; merely darker, pale colours turn grey.
    vec3 shade = base * mix(vec3(1.0), base / max(bright, 0.2), 0.3) * mix(vec3(1.0), Shadow, 0.34);
    vec3 color = mix(shade, base, 0.72 * over(0.3, 0.06, lit) + 0.28 * clamp(lit + 0.35, 0.0, 1.0));
    color = mix(color, shade * shade / max(base, 0.05), clamp((0.86 - open) * 1.4, 0.0, 0.8));
    float highlight = 0.16 * over(0.9, 0.025, sun) * open * bare;
    float gloss = 0.6 * look.y * over(0.965, 0.012, dot(n, normalize(Sun + toSight)));
    color = mix(color, Light, (highlight + gloss) * bright * bright);
    color = mix(color, mix(base, Light, 0.6), over(0.5, 0.06, edge * dot(n.xy, vec2(-0.78, 0.62))) * over(0.75, 0.2, open) * bare);
    color += rimLight * over(0.5, 0.22, edge * dot(n.xy, vec2(0.97, 0.1))) * open * bare;
    // Faces stay readable in the shade.
    return mix(color, base, max(look.x, 0.3 * drawn.a));
}

vec4 paint()
{
#ifdef OUTLINE
    vec4 color = vec4(tint.rgb * Shadow * 0.82, 1.0);
#else
    vec4 color = vec4(shaded(), 1.0);
#endif
    color.rgb = mix(color.rgb, _Flash.rgb, _Flash.a);
#ifdef USES_Dissolve
    color = dissolve(color, unposed, _Dissolve, _DissolveColor.rgb);
#endif
    return foggy(color, place);
}

#endif
