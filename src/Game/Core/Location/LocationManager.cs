using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>Provides the player's geographic position.</summary>
public sealed class LocationManager : Component
{
    readonly List<TaskCompletionSource> _waiters = [];
    bool _opened;

    public DeviceLocation Device { get; set; } = new(new MachineSettings());

    /// <summary>Whether the device's service has been seen running. This hides the component's own flag, which is always true.</summary>
    public new bool IsRunning { get; private set; }

    /// <summary>Waits until the service runs, which is never if the player keeps it switched off.</summary>
    public async Task<LngLat> GetLngLat()
    {
        if (!IsRunning)
        {
            var waiter = new TaskCompletionSource();
            _waiters.Add(waiter);
            await waiter.Task;
        }
        return new LngLat((float)Device.Longitude, (float)Device.Latitude);
    }

    public void CheckAndStart()
    {
        if (_opened || !Device.IsEnabledByUser) return;
        Device.Start();
        _opened = true;
    }

    protected override void OnFrame()
    {
        CheckAndStart();
        if (IsRunning || !Device.IsRunning) return;
        IsRunning = true;
        foreach (var waiter in _waiters) waiter.SetResult();
        _waiters.Clear();
    }

    protected override void OnDestroy() => Device.Stop();
}
