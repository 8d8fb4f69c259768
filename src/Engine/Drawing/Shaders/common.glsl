// Prepended to every shader. A shader is one .glsl file of the engine, named as materials name it. It defines paint(), which returns
// a pixel's premultiplied colour. Uniforms whose names begin with "_" are material properties; their initialisers are the defaults.
//
// #pragma depth        writes depth: what uses it is drawn among the solids
// #pragma opaque       never blends
// #pragma cull         skips the back faces of meshes, unless the material sets _TwoSided
// #pragma add          adds its colour to the target
// #pragma sky          is drawn after the solids and before everything transparent
// #pragma vertex       has a vertex stage: the file is also compiled with VERTEX defined, and its vertex() runs after the standard one
// #pragma outline      meshes are drawn a second time with OUTLINE defined, back faces only
// #pragma rough        small views may draw meshes with fewer triangles
// #pragma surfaces     PAINTED and FACETED are defined only for the triangles of a mesh that need them
// #pragma across       sprite renderers put the position across the sprite, 0 to 1, into vertexCustom
// #pragma feature _X   USES_X is defined for materials that give _X a texture, or a value other than its default
//
// The same file draws quads (SLOTS textures, chosen by the vertex) and meshes (MESH, SKINNED). MASK is defined while a mask is drawn.

// Quads always show their picture.
#ifndef MESH
#define PAINTED
#endif

#ifdef VERTEX
#define VARYING out
#else
#define VARYING in
#endif

VARYING vec3 place;     // in the world, or on the screen
VARYING vec3 normal;
VARYING vec2 uv;        // from the picture's upper left corner
VARYING vec2 meshUv;    // the same without the material's offset and scale
VARYING vec4 tint;      // premultiplied
flat VARYING uint slot;

uniform mat4 view;      // world to clip space
uniform vec3 eye;
uniform mat3 toEye;     // turns directions so that x is right, y up and z towards the viewer
uniform vec4 viewer;    // the eye with w = 1, or the direction to an orthographic one with w = 0
uniform float zoom;     // half screen heights for one world unit, at w = 1

vec3 toViewer(vec3 at) { return normalize(viewer.xyz - at * viewer.w); }

vec4 premultiply(vec4 color) { return vec4(color.rgb * color.a, color.a); }

#ifdef VERTEX

layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexUv;
layout(location = 2) in vec4 vertexColor;

#ifdef MESH
layout(location = 3) in vec3 vertexNormal;
layout(location = 4) in vec4 vertexLook;    // glow, gloss, facets, outline
layout(location = 5) in vec3 vertexPaint;   // occlusion, paint, mood step
uniform vec4 meshColor;
uniform vec4 pictureArea;                   // offset and scale
const float vertexCustom = 0.0;
#else
layout(location = 3) in uint vertexSlot;
layout(location = 4) in float vertexCustom;
const vec4 vertexLook = vec4(0.0);
const vec3 vertexPaint = vec3(0.0, 1.0, 0.0);
#endif

#ifdef SKINNED
layout(location = 6) in uvec4 vertexBones;
layout(location = 7) in vec4 vertexWeights;
uniform mat3x4 bones[MAX_BONES];

mat3x4 toWorld()
{
    return bones[vertexBones.x] * vertexWeights.x + bones[vertexBones.y] * vertexWeights.y
        + bones[vertexBones.z] * vertexWeights.z + bones[vertexBones.w] * vertexWeights.w;
}
#else
uniform mat3x4 world;

mat3x4 toWorld() { return world; }
#endif

// Projectors draw a surface again and must meet exactly the same depth.
invariant gl_Position;

void vertex();

void main()
{
#ifdef MESH
    mat3x4 rows = toWorld();
    place = vec4(vertexPosition, 1.0) * rows;
    // Cofactors keep normals upright under uneven scale.
    mat3 cofactors = mat3(cross(rows[1].xyz, rows[2].xyz), cross(rows[2].xyz, rows[0].xyz), cross(rows[0].xyz, rows[1].xyz));
    normal = normalize(vertexNormal * cofactors) * sign(dot(rows[0].xyz, cofactors[0]));
    uv = vertexUv * pictureArea.zw + pictureArea.xy;
    tint = premultiply(vertexColor * meshColor);
    slot = 0u;
#else
    place = vertexPosition;
    normal = toViewer(place);
    uv = vertexUv;
    tint = premultiply(vertexColor);
    slot = vertexSlot;
#endif
    meshUv = vertexUv;
    gl_Position = view * vec4(place, 1.0);
#ifdef OWN_VERTEX
    vertex();
#endif
}

#else

uniform sampler2D picture0;
#if SLOTS > 1
uniform sampler2D picture1;
#endif
#if SLOTS > 2
uniform sampler2D picture2;
uniform sampler2D picture3;
#endif

out vec4 result;

vec4 picture(vec2 at)
{
#if SLOTS > 2
    if (slot == 3u) return texture(picture3, at);
    if (slot == 2u) return texture(picture2, at);
#endif
#if SLOTS > 1
    if (slot == 1u) return texture(picture1, at);
#endif
#if SLOTS > 0
    return slot == 4u ? vec4(1.0) : texture(picture0, at);
#else
    return vec4(1.0);
#endif
}

// A step at an edge, as wide as soft.
float over(float edge, float soft, float value) { return clamp((value - edge) / soft + 0.5, 0.0, 1.0); }

uniform vec3 ambientLight;
uniform vec3 rimLight;
uniform vec3 sunWay;
uniform vec3 sunLight;
uniform vec2 sunShadow;     // strength, and 1 for soft edges
uniform vec4 lampPlaces[4]; // w is the range
uniform vec4 lampCones[4];  // a spot's direction and offset, scaled so that its factor is dot(cone, vec4(way, 1))
uniform vec3 lampLights[4];

vec3 light(vec3 at, vec3 surface)
{
    vec3 sum = ambientLight + sunLight * max(dot(surface, -sunWay), 0.0);
#ifdef LAMPS
    for (int i = 0; i < 4; i++)
    {
        vec3 way = at - lampPlaces[i].xyz;
        float away = length(way), left = max(1.0 - away / lampPlaces[i].w, 0.0);
        way /= max(away, 0.0001);
        sum += lampLights[i] * left * left * max(-dot(surface, way), 0.0) * clamp(dot(lampCones[i], vec4(way, 1.0)), 0.0, 1.0);
    }
#endif
    return sum;
}

uniform vec4 fog;           // mode, density, start and end distance
uniform vec3 fogColor;

vec4 foggy(vec4 color, vec3 at)
{
#ifdef FOG
    float away = length(at - eye), thick = fog.y * away;
    float seen = fog.x == 1.0 ? (fog.w - away) / max(fog.w - fog.z, 0.0001) : exp(fog.x == 2.0 ? -thick : -thick * thick);
    color.rgb = mix(fogColor * color.a, color.rgb, clamp(seen, 0.0, 1.0));
#endif
    return color;
}

// Drops pixels by a pattern over the position (100 units are about one blotch) and leaves a glowing edge. 1 is whole, 0 is gone.
vec4 dissolve(vec4 color, vec3 at, float amount, vec3 glow)
{
    vec3 wave = sin(at * 0.05 + 1.7 * sin(at.yzx * 0.083));
    float left = amount * 1.1 - (0.501 + (wave.x + wave.y + wave.z) / 6.0);
    if (left < 0.0) discard;
    vec3 edge = mix(vec3(1.0, 0.957, 0.863), glow, over(0.03, 0.02, left));
    return vec4(mix(edge * color.a, color.rgb, over(0.07, 0.01, left)), color.a);
}

vec4 paint();

void main()
{
    result = paint();
#ifdef MASK
    if (result.a < 0.5) discard;
#endif
}

#endif
