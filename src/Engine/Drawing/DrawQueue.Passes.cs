using Kelvarin.Data;

namespace Kelvarin.Engine;

// Off-screen targets and full-screen passes.
partial class DrawQueue
{
    /// <summary>A temporary target that nobody has asked for in so many frames is freed.</summary>
    const int TemporaryLifetime = 30;

    static readonly Rect Unit = new(0, 0, 1, 1);

    readonly List<(RenderTexture Texture, int UsedIn)> _temporaries = [];
    int _frame;

    /// <summary>A pooled target that belongs to the caller for this frame. It holds old pixels until it is cleared or covered.</summary>
    public RenderTexture Temporary(int width, int height, int depth = 0, int samples = 1)
    {
        (width, height) = (Math.Max(width, 1), Math.Max(height, 1));
        for (int i = 0; i < _temporaries.Count; i++)
        {
            var (texture, usedIn) = _temporaries[i];
            bool fits = (texture.Width, texture.Height, texture.Depth, texture.Samples) == (width, height, depth, samples);
            if (!fits || usedIn == _frame) continue;
            _temporaries[i] = (texture, _frame);
            texture.Filter = TextureFilter.Smooth;
            return texture;
        }
        var made = new RenderTexture("temporary", width, height, depth) { Samples = samples };
        _temporaries.Add((made, _frame));
        return made;
    }

    /// <summary>
    /// A full-screen pass that replaces the target's pixels; the shader reads the source as its picture. Materials are read when the
    /// queue is played, so passes with different values need different material objects.
    /// </summary>
    public void Blit(Texture source, RenderTexture target, Material? material = null) =>
        Blit(source, View.OfScreen with { Target = target, Replaces = true }, material);

    /// <summary>A full-screen pass over a view's viewport. The view's projection is ignored.</summary>
    public void Blit(Texture source, in View destination, Material? material = null)
    {
        Begin(destination with { Projection = View.OfArea(Unit).Projection });
        Quad(source, Unit, Unit, uint.MaxValue, material);
    }

    void AgeTemporaries()
    {
        _frame++;
        for (int i = _temporaries.Count - 1; i >= 0; i--)
        {
            if (_frame - _temporaries[i].UsedIn <= TemporaryLifetime) continue;
            _temporaries[i].Texture.Dispose();
            _temporaries.RemoveAt(i);
        }
    }
}
