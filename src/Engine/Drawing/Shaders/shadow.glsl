// A projector's shader: darkens a surface where the alpha of _ShadowTex covers it. The projector sets the four _Project vectors.
#pragma cull
#pragma vertex
uniform sampler2D _ShadowTex;
uniform vec4 _Color = vec4(0.07, 0.05, 0.2, 0.5);
uniform float _Blur = 0.004;    // as a share of the texture
uniform vec4 _ProjectX = vec4(0.0);
uniform vec4 _ProjectY = vec4(0.0);
uniform vec4 _ProjectZ = vec4(0.0);
uniform vec4 _ProjectW = vec4(0.0, 0.0, 0.0, 1.0);

VARYING vec4 projected;

#ifdef VERTEX

void vertex()
{
    projected = vec4(place, 1.0) * mat4(_ProjectX, _ProjectY, _ProjectZ, _ProjectW);
}

#else

vec4 paint()
{
    vec3 clip = projected.xyz / projected.w;
    vec2 at = clip.xy * vec2(0.5, -0.5) + 0.5, step = vec2(1.0, 0.4) * _Blur * sunShadow.y, turned = vec2(-step.y, step.x);
    float cover = texture(_ShadowTex, at + step).a + texture(_ShadowTex, at - step).a
        + texture(_ShadowTex, at + turned).a + texture(_ShadowTex, at - turned).a;
    bool isInside = projected.w > 0.0 && clip.z >= -1.0 && max(abs(clip.x), abs(clip.y)) < 1.0;
#ifndef MESH
    cover *= picture(uv).a * tint.a;
#endif
    return isInside ? premultiply(_Color) * cover * 0.25 * sunShadow.x : vec4(0.0);
}

#endif
