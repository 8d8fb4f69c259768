// The shape of a sprite mask.
uniform float _Cutoff = 0.5;

vec4 paint()
{
    float alpha = picture(uv).a;
    return vec4(alpha > 0.0 && alpha >= _Cutoff ? 1.0 : 0.0);
}
