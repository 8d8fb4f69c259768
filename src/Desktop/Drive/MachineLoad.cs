using System.Globalization;

namespace Kelvarin.Desktop.Drive;

/// <summary>Lets time limits follow the load of the machine, so that a build next door doesn't fail a visit.</summary>
static class MachineLoad
{
    const string LoadFile = "/proc/loadavg";
    const double MaxSlowdown = 6;

    /// <summary>Runnable threads for each processor, at least 1; always 1 on systems that don't report their load.</summary>
    public static double Slowdown
    {
        get
        {
            if (!File.Exists(LoadFile)) return 1;
            double load = double.Parse(File.ReadAllText(LoadFile).Split(' ')[0], CultureInfo.InvariantCulture);
            return Math.Clamp(load / Environment.ProcessorCount, 1, MaxSlowdown);
        }
    }
}
