using System.Numerics;
using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>One compiled variant of a shader, with the locations of its uniforms.</summary>
sealed unsafe class Shader
{
    /// <summary>Texture units from here on belong to the properties of materials.</summary>
    const int FirstPropertyUnit = Textures.Count;

    readonly GL _gl;
    readonly List<Property> _properties = [];
    readonly int _view, _eye, _toEye, _viewer, _zoom, _world, _bones, _meshColor, _pictureArea;
    readonly int _ambient, _rim, _sunWay, _sun, _sunShadow, _lampPlaces, _lampCones, _lampLights, _fog, _fogColor;
    Material? _material;
    int _version = -1;

    readonly record struct Property(string Name, int Location, UniformType Type, Vector4 Default, int Unit);

    public Shader(GL gl, uint id, ShaderSource source)
    {
        (_gl, Id, Source) = (gl, id, source);
        gl.UseProgram(id);
        for (int i = 0; i < Textures.Count; i++)
            if (Find($"picture{i}") is >= 0 and var location) gl.Uniform1(location, i);
        (_view, _eye, _toEye, _viewer, _zoom) = (Find("view"), Find("eye"), Find("toEye"), Find("viewer"), Find("zoom"));
        (_world, _bones, _meshColor, _pictureArea) = (Find("world"), Find("bones"), Find("meshColor"), Find("pictureArea"));
        (_ambient, _rim, _fog, _fogColor) = (Find("ambientLight"), Find("rimLight"), Find("fog"), Find("fogColor"));
        (_sunWay, _sun, _sunShadow) = (Find("sunWay"), Find("sunLight"), Find("sunShadow"));
        (_lampPlaces, _lampCones, _lampLights) = (Find("lampPlaces"), Find("lampCones"), Find("lampLights"));

        int unit = FirstPropertyUnit;
        float* value = stackalloc float[16];
        gl.GetProgram(id, ProgramPropertyARB.ActiveUniforms, out int count);
        for (uint i = 0; i < count; i++)
        {
            string name = gl.GetActiveUniform(id, i, out _, out UniformType type);
            if (!name.StartsWith('_')) continue;
            int place = Find(name);
            if (type == UniformType.Sampler2D)
            {
                gl.Uniform1(place, unit);
                _properties.Add(new(name, place, type, default, unit++));
                continue;
            }
            new Span<float>(value, 16).Clear();
            gl.GetUniform(id, place, value);
            _properties.Add(new(name, place, type, new(value[0], value[1], value[2], value[3]), 0));
        }
    }

    public uint Id { get; }
    public ShaderSource Source { get; }

    /// <summary>The view whose uniforms it has, counted over all frames.</summary>
    public long View { get; set; } = -1;

    /// <summary>OpenGL ignores the uniforms that a variant lacks.</summary>
    public void SetView(Matrix4x4 projection, in Viewpoint eye, Lighting lighting)
    {
        _gl.UniformMatrix4(_view, 1, false, (float*)&projection);
        _gl.Uniform3(_eye, eye.Position);
        _gl.Uniform4(_viewer, eye.IsOrthographic ? new Vector4(-eye.Forward, 0) : new Vector4(eye.Position, 1));
        _gl.Uniform1(_zoom, eye.Zoom);
        Vector3* axes = stackalloc[] { eye.Right, eye.Up, -eye.Forward };
        _gl.UniformMatrix3(_toEye, 1, true, (float*)axes);

        _gl.Uniform3(_ambient, lighting.Ambient);
        _gl.Uniform3(_rim, lighting.Rim);
        _gl.Uniform3(_sunWay, lighting.SunWay);
        _gl.Uniform2(_sunShadow, lighting.ShadowStrength, lighting.HasSoftShadows ? 1f : 0f);
        if (lighting.Fog is not { } fog) return;
        _gl.Uniform4(_fog, (float)fog.FogMode, fog.FogDensity, fog.FogStartDistance, fog.FogEndDistance);
        _gl.Uniform3(_fogColor, fog.FogColor.R, fog.FogColor.G, fog.FogColor.B);
    }

    /// <summary>Lights whose culling mask has none of these layers are sent as black.</summary>
    public void SetLights(Lighting lighting, int layers)
    {
        if (_sun >= 0) _gl.Uniform3(_sun, (lighting.SunMask & layers) != 0 ? lighting.Sun : default);
        if (_lampLights < 0) return;
        Vector4* places = stackalloc Vector4[Lighting.MaxLamps];
        Vector4* cones = stackalloc Vector4[Lighting.MaxLamps];
        Vector3* colors = stackalloc Vector3[Lighting.MaxLamps];
        for (int i = 0; i < Lighting.MaxLamps; i++)
        {
            var lamp = i < lighting.Lamps.Count ? lighting.Lamps[i] : new Lamp(Vector4.One, default, default, 0);
            (places[i], cones[i], colors[i]) = (lamp.Place, lamp.Cone, (lamp.Mask & layers) != 0 ? lamp.Color : default);
        }
        _gl.Uniform4(_lampPlaces, Lighting.MaxLamps, (float*)places);
        _gl.Uniform4(_lampCones, Lighting.MaxLamps, (float*)cones);
        _gl.Uniform3(_lampLights, Lighting.MaxLamps, (float*)colors);
    }

    public void SetMesh(in Matrix4x4 world, ReadOnlySpan<Matrix4x4> bones, uint color, Vector4 pictureArea)
    {
        if (bones.IsEmpty) SendAffine(_world, new(in world));
        else SendAffine(_bones, bones);
        var parts = Kelvarin.Data.Color.FromRgba(color);
        _gl.Uniform4(_meshColor, parts.R, parts.G, parts.B, parts.A);
        _gl.Uniform4(_pictureArea, pictureArea);
    }

    /// <summary>Properties that the material leaves out get the shader's defaults.</summary>
    public void SetMaterial(Material? material, TextureStore textures, RenderTexture? target)
    {
        if (_properties.Count == 0) return;
        bool isNew = material != _material || material?.Version != _version;
        (_material, _version) = (material, material?.Version ?? 0);
        foreach (var property in _properties)
        {
            if (property.Unit > 0)
            {
                // Other shaders use the same units, and the texture may have changed.
                uint id = textures.Id(material?.GetTexture(property.Name), target);
                _gl.ActiveTexture(TextureUnit.Texture0 + property.Unit);
                _gl.BindTexture(TextureTarget.Texture2D, id);
                _gl.ActiveTexture(TextureUnit.Texture0);
            }
            else if (isNew)
            {
                var value = property.Default;
                if (material is not null && material.Numbers.TryGetValue(property.Name, out var own)) value = own;
                Send(property, value);
            }
        }
    }

    void Send(in Property property, Vector4 value)
    {
        switch (property.Type)
        {
            case UniformType.Float: _gl.Uniform1(property.Location, value.X); break;
            case UniformType.FloatVec2: _gl.Uniform2(property.Location, value.X, value.Y); break;
            case UniformType.FloatVec3: _gl.Uniform3(property.Location, value.X, value.Y, value.Z); break;
            case UniformType.FloatVec4: _gl.Uniform4(property.Location, value.X, value.Y, value.Z, value.W); break;
            case UniformType.Int or UniformType.Bool: _gl.Uniform1(property.Location, (int)value.X); break;
        }
    }

    /// <summary>Three vectors for each matrix: its fourth column is always the same.</summary>
    void SendAffine(int location, ReadOnlySpan<Matrix4x4> matrices)
    {
        Vector4* columns = stackalloc Vector4[matrices.Length * 3];
        for (int i = 0; i < matrices.Length; i++)
        {
            var turned = Matrix4x4.Transpose(matrices[i]);
            (columns[i * 3], columns[i * 3 + 1], columns[i * 3 + 2]) = (turned.X, turned.Y, turned.Z);
        }
        _gl.UniformMatrix3x4(location, (uint)matrices.Length, false, (float*)columns);
    }

    int Find(string name) => _gl.GetUniformLocation(Id, name);
}
