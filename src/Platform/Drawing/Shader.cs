using System.Numerics;
using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>One translated form of a shader, with the places of everything that can be set.</summary>
sealed unsafe class Shader
{
    /// <summary>Texture units from here on belong to the properties of materials.</summary>
    const int FirstPropertyUnit = Textures.Count;

    readonly GL _gl;
    readonly List<Property> _properties = [];
    readonly int _view, _world, _meshColor, _pictureArea, _ambient, _sunWay, _sun, _lampPlaces, _lamps, _fog, _fogColor, _eye;
    Material? _material;
    int _version = -1;

    readonly record struct Property(string Name, int Place, UniformType Type, Vector4 Default, int Unit);

    public Shader(GL gl, uint id, bool usesDepth, bool addsLight)
    {
        (_gl, Id, UsesDepth, AddsLight) = (gl, id, usesDepth, addsLight);
        gl.UseProgram(id);
        for (int i = 0; i < Textures.Count; i++)
            if (Place($"picture{i}") is >= 0 and var place) gl.Uniform1(place, i);
        (_view, _world, _meshColor, _pictureArea) = (Place("view"), Place("world"), Place("meshColor"), Place("pictureArea"));
        (_ambient, _sunWay, _sun) = (Place("ambientLight"), Place("sunWay"), Place("sunLight"));
        (_lampPlaces, _lamps) = (Place("lampPlaces"), Place("lampLights"));

        (_fog, _fogColor, _eye) = (Place("fog"), Place("fogColor"), Place("eye"));

        int unit = FirstPropertyUnit;
        float* value = stackalloc float[16];
        gl.GetProgram(id, ProgramPropertyARB.ActiveUniforms, out int count);
        for (uint i = 0; i < count; i++)
        {
            string name = gl.GetActiveUniform(id, i, out _, out UniformType type);
            if (!name.StartsWith('_')) continue;
            int place = Place(name);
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
    public bool UsesDepth { get; }
    public bool AddsLight { get; }

    /// <summary>Which view was sent last, counted over all frames.</summary>
    public long View { get; set; } = -1;

    public void SetView(in Matrix4x4 projection, Lighting? lighting)
    {
        Send(_view, projection);
        if (_fog >= 0) SetFog(lighting);
        if (_ambient < 0) return;
        var (ambient, sun, way) = (lighting?.Ambient ?? Vector3.One, lighting?.Sun ?? default, lighting?.SunWay ?? -Vector3.UnitY);
        _gl.Uniform3(_ambient, ambient.X, ambient.Y, ambient.Z);
        _gl.Uniform3(_sun, sun.X, sun.Y, sun.Z);
        _gl.Uniform3(_sunWay, way.X, way.Y, way.Z);
        if (lighting is null) return;
        fixed (Vector4* places = lighting.LampPlaces) _gl.Uniform4(_lampPlaces, Lighting.MostLamps, (float*)places);
        fixed (Vector3* lamps = lighting.Lamps) _gl.Uniform3(_lamps, Lighting.MostLamps, (float*)lamps);
    }

    void SetFog(Lighting? lighting)
    {
        if (lighting?.Fog is not { } fog)
        {
            _gl.Uniform4(_fog, 0, 0, 0, 0f);
            return;
        }
        _gl.Uniform4(_fog, (float)fog.FogMode, fog.FogDensity, fog.FogStartDistance, fog.FogEndDistance);
        _gl.Uniform3(_fogColor, fog.FogColor.R, fog.FogColor.G, fog.FogColor.B);
        _gl.Uniform3(_eye, lighting.Eye.X, lighting.Eye.Y, lighting.Eye.Z);
    }

    public void SetMesh(in Matrix4x4 world, uint color, Vector4 pictureArea)
    {
        Send(_world, world);
        var parts = Kelvarin.Data.Color.FromRgba(color);
        _gl.Uniform4(_meshColor, parts.R, parts.G, parts.B, parts.A);
        _gl.Uniform4(_pictureArea, pictureArea.X, pictureArea.Y, pictureArea.Z, pictureArea.W);
    }

    /// <summary>Properties that the material leaves out have the values that the shader gives them.</summary>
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
                uint id = textures.Id(material?.Textures.GetValueOrDefault(property.Name), target);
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
            case UniformType.Float: _gl.Uniform1(property.Place, value.X); break;
            case UniformType.FloatVec2: _gl.Uniform2(property.Place, value.X, value.Y); break;
            case UniformType.FloatVec3: _gl.Uniform3(property.Place, value.X, value.Y, value.Z); break;
            case UniformType.FloatVec4: _gl.Uniform4(property.Place, value.X, value.Y, value.Z, value.W); break;
            case UniformType.Int or UniformType.Bool: _gl.Uniform1(property.Place, (int)value.X); break;
        }
    }

    void Send(int place, in Matrix4x4 matrix)
    {
        fixed (Matrix4x4* first = &matrix) _gl.UniformMatrix4(place, 1, false, (float*)first);
    }

    int Place(string name) => _gl.GetUniformLocation(Id, name);
}
