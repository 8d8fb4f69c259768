using System.Text;
using Kelvarin.Data;
using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>Each is defined in the shader under its name in capitals.</summary>
[Flags]
enum ShaderSwitches
{
    None = 0,
    Mesh = 1,
    Skinned = 2,
    Outline = 4,
    Mask = 8,
    Fog = 16,
    Lamps = 32,
    Painted = 64,
    Faceted = 128,
}

/// <summary>What differs between the programs of one shader.</summary>
/// <param name="Slots">The number of textures that vertices choose from.</param>
/// <param name="Features">See <see cref="Material.Features"/>.</param>
readonly record struct ShaderVariant(int Slots, ShaderSwitches Switches, int Features);

/// <summary>
/// Compiles each variant of a shader when it is first needed. A shader that is missing or doesn't compile is logged once, and the
/// default one replaces it.
/// </summary>
sealed class ShaderLibrary(GL gl)
{
    readonly Dictionary<(string, ShaderVariant), Shader> _compiled = [];
    readonly HashSet<string> _reported = [];

    public Shader Get(string name, ShaderVariant variant)
    {
        if (_compiled.TryGetValue((name, variant), out var shader)) return shader;
        string problem = "there is no shader of that name";
        if (ShaderSource.Find(name) is { } source) shader = Compile(source, variant, out problem);
        if (shader is null)
        {
            if (name == ShaderSource.DefaultName) throw new WindowException($"The graphics driver refuses the game's shaders: {problem}");
            if (_reported.Add(name)) Log.Error($"Shader \"{name}\" is replaced by the default one: {problem}");
            shader = Get(ShaderSource.DefaultName, variant with { Features = 0 });
        }
        return _compiled[(name, variant)] = shader;
    }

    static string Header(ShaderSource source, ShaderVariant variant)
    {
        var header = new StringBuilder("#version 330 core\n");
        header.Append($"#define SLOTS {variant.Slots}\n#define MAX_BONES {MeshSkin.MaxBones}\n");
        header.Append($"#define SCREEN_SIZE vec2({Screen.Width}, {Screen.Height})\n");
        if (source.Has(ShaderTraits.Vertex)) header.Append("#define OWN_VERTEX\n");
        for (int bit = 1; bit <= (int)variant.Switches; bit *= 2)
            if (((int)variant.Switches & bit) != 0) header.Append($"#define {((ShaderSwitches)bit).ToString().ToUpperInvariant()}\n");
        for (int i = 0; i < source.Features.Count; i++)
            if ((variant.Features >> i & 1) != 0) header.Append($"#define USES{source.Features[i]}\n");
        return header.ToString();
    }

    Shader? Compile(ShaderSource source, ShaderVariant variant, out string problem)
    {
        string header = Header(source, variant);
        // Errors then carry the line numbers of the shader's own file.
        string own = $"\n#line 1\n{source.Text}";
        string vertexText = $"{header}#define VERTEX\n{ShaderSource.Common}{(source.Has(ShaderTraits.Vertex) ? own : "")}";
        uint program = gl.CreateProgram();
        problem = AttachStage(program, ShaderType.VertexShader, vertexText)
            + AttachStage(program, ShaderType.FragmentShader, header + ShaderSource.Common + own);
        gl.LinkProgram(program);
        if (gl.GetProgram(program, ProgramPropertyARB.LinkStatus) != 0) return new Shader(gl, program, source);
        problem = (problem + gl.GetProgramInfoLog(program)).Trim();
        gl.DeleteProgram(program);
        return null;
    }

    /// <summary>Returns the compiler's errors, if any.</summary>
    string AttachStage(uint program, ShaderType type, string text)
    {
        uint stage = gl.CreateShader(type);
        gl.ShaderSource(stage, text);
        gl.CompileShader(stage);
        string errors = gl.GetShader(stage, ShaderParameterName.CompileStatus) == 0 ? gl.GetShaderInfoLog(stage) : "";
        gl.AttachShader(program, stage);
        gl.DeleteShader(stage);
        return errors;
    }
}
