namespace Kelvarin.Desktop.Drive;

/// <summary>
/// Declares a step of scripts on a public method of a class whose constructor takes the <see cref="Driver"/>. The method returns nothing
/// (done at once), a <see cref="Condition"/> (waited for), or an iterator that yields null for each frame and iterators to run first.
/// </summary>
/// <param name="syntax">
/// Lower-case words stand as they are; upper-case words are the method's parameters in order, two for a <c>Vector2</c>. The last may be
/// optional (<c>[SECONDS]</c>) or take the rest of the line (<c>TEXT...</c>).
/// </param>
/// <param name="help">One line for the list that <c>./drive</c> prints.</param>
[AttributeUsage(AttributeTargets.Method)]
sealed class StepAttribute(string syntax, string help) : Attribute
{
    public string Syntax => syntax;
    public string Help => help;
}

/// <summary>Checked once a frame. Returns null when it is met, and otherwise the reason why it is not.</summary>
delegate string? Condition();

/// <summary>Fails the script. The message is printed below the step's line.</summary>
sealed class StepException(string message) : Exception(message);
