using System.Reflection;
using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>
/// Shaders by the names of their files in the folder beside this one. Each is translated when it is first needed, once for each
/// <see cref="Form"/> in use. One that is missing or wrong is named in the log, and the default one takes its place.
/// </summary>
sealed class ShaderLibrary(GL gl)
{
    public const string Default = "default";

    /// <summary>What differs inside one shader: the number of textures to choose from (0 for meshes) and whether a mask is drawn.</summary>
    public readonly record struct Form(int Textures, bool IsMask);

    static readonly Dictionary<string, string> _sources = [];
    readonly Dictionary<(string, Form), Shader> _translated = [];

    /// <summary>Adds a shader that has no file of its own.</summary>
    public static void Add(string name, string source) => _sources[name] = source;

    public Shader Get(string name, Form form)
    {
        if (_translated.TryGetValue((name, form), out var shader)) return shader;
        string problem = "there is no shader of that name";
        if (Source(name) is { } source) shader = Translate(source, form, out problem);
        if (shader is null)
        {
            if (name == Default) throw new WindowException($"The graphics driver refuses the game's shaders: {problem}");
            Log.Error($"Shader \"{name}\" is replaced by the default one: {problem}");
            shader = Get(Default, form);
        }
        return _translated[(name, form)] = shader;
    }

    static string? Source(string name)
    {
        if (_sources.TryGetValue(name, out string? known)) return known;
        using var stream = Assembly.GetExecutingAssembly().GetManifestResourceStream($"{name}.glsl");
        if (stream is null) return null;
        using var reader = new StreamReader(stream);
        return _sources[name] = reader.ReadToEnd();
    }

    Shader? Translate(string source, Form form, out string problem)
    {
        string head = "#version 330 core\n" +
            (form.Textures == 0 ? "#define MESH\n" : "") +
            $"#define SLOTS {Math.Max(form.Textures, 1)}\n" +
            (form.IsMask ? "#define MASK\n" : "");
        string common = Source("common")!;
        uint program = gl.CreateProgram();
        uint corners = Part(ShaderType.VertexShader, $"{head}#define VERTEX\n{common}", out string first);
        // Errors are then told with the line numbers of the shader's own file.
        uint pixels = Part(ShaderType.FragmentShader, $"{head}{common}\n#line 1\n{source}", out string second);
        gl.AttachShader(program, corners);
        gl.AttachShader(program, pixels);
        gl.LinkProgram(program);
        gl.DeleteShader(corners);
        gl.DeleteShader(pixels);
        gl.GetProgram(program, ProgramPropertyARB.LinkStatus, out int isGood);
        problem = $"{first}{second}{(isGood == 0 ? gl.GetProgramInfoLog(program) : "")}".Trim();
        if (isGood != 0) return new Shader(gl, program, source.Contains("#pragma depth"), source.Contains("#pragma add"));
        gl.DeleteProgram(program);
        return null;
    }

    uint Part(ShaderType type, string source, out string problem)
    {
        uint part = gl.CreateShader(type);
        gl.ShaderSource(part, source);
        gl.CompileShader(part);
        gl.GetShader(part, ShaderParameterName.CompileStatus, out int isGood);
        problem = isGood == 0 ? gl.GetShaderInfoLog(part) : "";
        return part;
    }
}
