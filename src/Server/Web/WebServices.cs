using System.Text.Encodings.Web;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>Routes the game's HTTP requests.</summary>
sealed class WebServices(GameWorld world, AccountService accounts, UpdateService updates, CourierService courier)
{
    public const string CourierPath = "/courier", GatewayPath = "/pay";

    /// <summary>The maximum size of a payment request.</summary>
    const int MaxPaymentLength = 4096;

    static readonly JsonSerializerOptions Json = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public async Task Handle(HttpContext context)
    {
        // Split the raw path before decoding it: an account name may contain a slash.
        string target = context.Features.Get<IHttpRequestFeature>()!.RawTarget.Split('?')[0];
        string[] path = [.. target.Split('/').Skip(1).Select(Uri.UnescapeDataString)];
        object? answer;
        try
        {
            answer = await Answer(context.Request, path);
        }
        catch (BadHttpRequestException e)
        {
            context.Response.StatusCode = e.StatusCode;
            answer = new { };
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            // Never log the URL: it contains a password equivalent.
            Log.Exception(e, "A web request");
            context.Response.StatusCode = 500;
            answer = new { };
        }
        if (answer is byte[] file)
        {
            context.Response.ContentType = "application/octet-stream";
            context.Response.ContentLength = file.Length;
            await context.Response.Body.WriteAsync(file);
            return;
        }
        if (answer is null) context.Response.StatusCode = 404;
        await context.Response.WriteAsJsonAsync(answer ?? new { }, Json);
    }

    static async Task<IFormCollection> ReadForm(HttpRequest request)
    {
        try
        {
            return await request.ReadFormAsync();
        }
        catch (Exception e) when (e is InvalidDataException or IOException or InvalidOperationException or NotSupportedException)
        {
            throw new BadHttpRequestException("The form is malformed", e);
        }
    }

    async Task<object?> Answer(HttpRequest request, string[] path)
    {
        switch (path)
        {
            case ["tolvane", "create", var account, var digest, _, _]: return await accounts.Register(account, digest);
            case ["tolvane", "login", var account, var time, var sign, _]: return await accounts.SignIn(account, time, sign);
            case ["update", "dynamic", "get_version"]:
                return world.Module<GateModule>().Notice is { Length: > 0 } notice
                    ? new { State = "SC", Content = notice }
                    : updates.Version;
            case ["update", "static", "get_update", _, var installed] when long.TryParse(installed, out long version):
                return updates.Since(version);
            case ["update", "static", "log", var id] when int.TryParse(id, out int number): return updates.Bulletin(number);
            case ["update", "static", "file", _, var name]: return updates.File(name);
            case ["weather", "brief"] when request.Method == HttpMethods.Post && request.HasFormContentType:
                var form = await ReadForm(request);
                return WeatherService.At(form["lat"], form["lon"], world.Clock.GetLocalNow());
            case ["courier"]: return await courier.Track(request.Headers.Authorization, request.Query["no"]);
            case ["pay"] when request.Method == HttpMethods.Post: return await Pay(request);
            case ["pay", var id, _] when long.TryParse(id, out long playerId):
                string address = world.Address + string.Join('/', path.Prepend(""));
                return world.Module<PaymentModule>().IsConfirmationUrl(playerId, address) ? world.Settings.ForGame(world.Address) : null;
            default: return null;
        }
    }

    /// <summary>The form is read as it came: its fields aren't escaped, and the signature covers them as they stand.</summary>
    async Task<PaymentReply> Pay(HttpRequest request)
    {
        if (request.ContentLength is not (> 0 and <= MaxPaymentLength)) return new();
        using var reader = new StreamReader(request.Body);
        string form = await reader.ReadToEndAsync();
        return new() { IsPaid = await world.Run(() => world.Module<PaymentModule>().Pay(form)) };
    }
}
