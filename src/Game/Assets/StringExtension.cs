using System.Buffers.Text;
using System.Text;
using Protocol.HTTP;

namespace Kelvarin.Game;

/// <summary>Builds asset keys by kind, and computes digests.</summary>
public static partial class StringExtension
{
    public static string Sprite(this string name) => Helper.getAssetName("spr", name);
    public static string Texture2D(this string name) => Helper.getAssetName("tex2", name);
    public static string LightMapTexture(this string name) => Helper.getAssetName("lmt", name);
    public static string Audio(this string name) => Helper.getAssetName("aud", name);
    public static string Text(this string name) => Helper.getAssetName("txt", name);
    public static string Binary(this string name) => Helper.getAssetName("bin", name);
    public static string Material(this string name) => Helper.getAssetName("mat", name);
    public static string Animator(this string name) => Helper.getAssetName("aor", name);
    public static string Prefab(this string name) => Helper.getAssetName("pfb", name);
    public static string Mesh(this string name) => Helper.getAssetName("msh", name);
    public static string Scene(this string name) => Helper.getAssetName("skn", name);
    public static string Font(this string name) => Helper.getAssetName("fnt", name);
    public static string Config(this string name) => Helper.getAssetName("cfg", name);
    public static string Video(this string name) => Helper.getAssetName("vid", name);
    public static string Plugin(this string name) => Helper.getAssetName("pgn", name);

    /// <summary>Returns the key of one file of a 2D character model; its case is preserved.</summary>
    public static string ToCharacterModelName(this string file, string model) => $"chr.{model}.{file}";

    /// <summary>URL-safe Base64 without padding.</summary>
    public static string UrlSafeBase64Encode(this byte[] bytes) => Base64Url.EncodeToString(bytes);

    public static byte[] UrlSafeBase64Decode(this string text) =>
        text.Length % 4 == 1 ? throw new FormatException("Illegal base64url string!") : Base64Url.DecodeFromChars(text);

    public static string ToUrlSafeBase64(this string text) => Encoding.UTF8.GetBytes(text).UrlSafeBase64Encode();
    public static string FromUrlSafeBase64(this string text) => Encoding.UTF8.GetString(text.UrlSafeBase64Decode());

    /// <inheritdoc cref="URL.Digest"/>
    public static string ToSha1(this string text) => URL.Digest(text);
    /// <inheritdoc cref="PaymentForm.Digest"/>
    public static string ToMd5(this string text) => PaymentForm.Digest(text);
}
