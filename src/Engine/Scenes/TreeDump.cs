using System.Text;

namespace Kelvarin.Engine;

/// <summary>Prints an object tree for debugging: one line per object with its name, screen rectangle and components.</summary>
public static class TreeDump
{
    public static string Of(SceneObject root)
    {
        var text = new StringBuilder();
        Write(root, "");
        return text.ToString();

        void Write(SceneObject at, string indent)
        {
            string place = at.Rect is { } rect
                ? $"  {rect.Position.X + rect.Rect.X:0},{rect.Position.Y + rect.Rect.Y:0}  {rect.Width:0} x {rect.Height:0}"
                : "";
            string components = string.Join(" ", at.Components.Skip(1).Select(component => component.GetType().Name));
            text.AppendLine($"{indent}{at.Name}{(at.IsActive ? "" : " (off)")}{place}  {components}".TrimEnd());
            foreach (var child in at.Children) Write(child, indent + "  ");
        }
    }
}
