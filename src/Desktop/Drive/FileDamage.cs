/*
 * Spoils a file on purpose: reads it whole, changes the bytes in memory as the chosen damage says
 * and writes them back, or deletes it.
 */
namespace Kelvarin.Desktop.Drive;

/// <summary>What a crash, a failing disk or a careless hand can do to a file.</summary>
public enum FileDamage { Missing, Empty, Half, Zeros, Page }

static class FileDamages
{
    public static void Damage(this FileDamage damage, string file)
    {
        byte[] content = File.ReadAllBytes(file);
        switch (damage)
        {
            case FileDamage.Missing:
                File.Delete(file);
                return;
            case FileDamage.Empty or FileDamage.Half:
                Array.Resize(ref content, damage == FileDamage.Half ? content.Length / 2 : 0);
                break;
            case FileDamage.Zeros:
                Array.Clear(content);
                break;
            case FileDamage.Page:
                // Zeros at most a quarter, from the middle on: 4096 bytes from 20000 in a file of
                // 40000, 2000 from 4000 in one of 8000.
                content.AsSpan(content.Length / 2, Math.Min(4096, content.Length / 4)).Clear();
                break;
        }
        File.WriteAllBytes(file, content);
    }
}
