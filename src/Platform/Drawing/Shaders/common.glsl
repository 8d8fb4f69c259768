// Stands before every shader. A shader is one file beside this one, named as materials name it. It defines paint(), which gives
// the colour of a pixel with alpha already multiplied in, and declares the properties that materials may set as uniforms whose
// names begin with "_"; what they are initialised with holds for materials that leave them out.
//
// #pragma depth     hides what lies behind it, for solid things in a camera's view
// #pragma add       adds its light to what is there instead of covering it
//
// The same file draws quads (SLOTS textures, chosen by a number in the vertex) and meshes (MESH). MASK is set while a mask is drawn.

#ifdef VERTEX

layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexUv;
layout(location = 2) in vec4 vertexColor;
#ifdef MESH
layout(location = 3) in vec3 vertexNormal;
uniform mat4 world;
uniform vec4 meshColor;
uniform vec4 pictureArea; // offset and scale
#else
layout(location = 3) in uint vertexSlot;
#endif
uniform mat4 view;

out vec3 place;
out vec3 normal;
out vec2 uv;
out vec4 tint;
flat out uint slot;

void main()
{
#ifdef MESH
    vec4 at = world * vec4(vertexPosition, 1.0);
    normal = mat3(world) * vertexNormal;
    uv = vertexUv * pictureArea.zw + pictureArea.xy;
    vec4 color = vertexColor * meshColor;
    slot = 0u;
#else
    vec4 at = vec4(vertexPosition, 1.0);
    normal = vec3(0.0, 0.0, -1.0);
    uv = vertexUv;
    vec4 color = vertexColor;
    slot = vertexSlot;
#endif
    place = at.xyz;
    tint = vec4(color.rgb * color.a, color.a);
    gl_Position = view * at;
}

#else

in vec3 place;     // in the world, or on the screen
in vec3 normal;
in vec2 uv;        // from the picture's upper left corner
in vec4 tint;      // alpha multiplied in
flat in uint slot;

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
    return slot == 4u ? vec4(1.0) : texture(picture0, at);
}

uniform vec3 ambientLight;
uniform vec3 sunWay;
uniform vec3 sunLight;
uniform vec4 lampPlaces[4]; // with the reach
uniform vec3 lampLights[4];

vec3 light(vec3 at, vec3 surface)
{
    vec3 sum = ambientLight + sunLight * max(dot(surface, -sunWay), 0.0);
    for (int i = 0; i < 4; i++)
    {
        vec3 way = lampPlaces[i].xyz - at;
        float away = length(way), left = max(1.0 - away / lampPlaces[i].w, 0.0);
        sum += lampLights[i] * left * left * max(dot(surface, way / max(away, 0.0001)), 0.0);
    }
    return sum;
}

uniform vec4 fog;      // mode (0: clear air), density, where it begins and where all is hidden
uniform vec3 fogColor;
uniform vec3 eye;

vec4 foggy(vec4 color, vec3 at)
{
    if (fog.x == 0.0) return color;
    float away = length(at - eye), thick = fog.y * away;
    float seen = fog.x == 1.0 ? (fog.w - away) / max(fog.w - fog.z, 0.0001) : exp(fog.x == 2.0 ? -thick : -thick * thick);
    return vec4(mix(fogColor * color.a, color.rgb, clamp(seen, 0.0, 1.0)), color.a);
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
