using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>Services and the phones of several players, in one process and on one thread.</summary>
sealed class PhoneNetwork : IDisposable
{
    readonly TestServer _server = new();
    readonly List<HeadlessClient> _phones = [];

    public PhoneNetwork() => _server.Command("presence offline");

    public HeadlessClient Phone(string account)
    {
        var phone = new HeadlessClient();
        _phones.Add(phone);
        _server.Register(account, "geheim");
        HeadlessClient.LogIn(account, (LoginSuccess)_server.SignIn(account, "geheim"), account);
        return phone;
    }

    public string Command(string line) => _server.Command(line);

    public void Until(Func<bool> reached)
    {
        for (long end = Environment.TickCount64 + 20_000; !reached(); Thread.Sleep(1))
        {
            Assert.True(Environment.TickCount64 < end, "it never came to that");
            foreach (var phone in _phones) phone.Frame();
        }
    }

    public void Dispose()
    {
        foreach (var phone in _phones) phone.Dispose();
        _server.Dispose();
    }
}
