using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class ExtensionTests : CoreWorld
{
    [Fact]
    public void Any_text_can_stand_in_an_address_and_come_back()
    {
        foreach (string text in (string[])["", "a", "ab", "abc", "??>>", "龙与信"])
        {
            string safe = text.ToUrlSafeBase64();
            Assert.DoesNotMatch("[^A-Za-z0-9_-]", safe);
            Assert.Equal(text, safe.FromUrlSafeBase64());
        }
        Assert.Equal("Illegal base64url string!", Assert.Throws<FormatException>(() => "abcde".UrlSafeBase64Decode()).Message);
        Assert.Throws<FormatException>(() => "a b!".UrlSafeBase64Decode());
        Assert.Equal(("d41d8cd98f00b204e9800998ecf8427e", "2jmj7l5rSw0yVb_vlWAYkK_YBwk"), ("".ToMd5(), "".ToSha1()));
    }

    [Fact]
    public void Vectors_and_rectangles_are_written_as_floats()
    {
        var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        writer.Write(new Vector2(1, 2));
        writer.Write(new Vector3(3, 4, 5));
        writer.Write(new Vector4(6, 7, 8, 9));
        writer.Write(new Rect(10, 11, 12, 13));
        var reader = new BinaryReader(new MemoryStream(bytes.ToArray()));
        for (int i = 1; i <= 13; i++) Assert.Equal(i, reader.ReadSingle());
    }

    [Fact]
    public void Objects_and_layers_are_found_by_name()
    {
        SceneObject room = new("room"), shelf = new("shelf"), egg = new("egg");
        shelf.SetParent(room);
        egg.SetParent(shelf);
        Assert.Equal(("room.shelf.egg", "room"), (egg.DottedPath(), room.DottedPath()));
        int mask = Layers.Mask("Player", "Wall");
        Assert.Equal((true, false, true), (mask.Contains("Wall"), mask.Contains("Ball"), mask.Contains("no layer")));
        Assert.Equal((true, false), (mask.Contains(Layers.Named("Player")), mask.Contains(0)));
        Assert.Equal((true, false), (0.1f.AlmostEquals(0.3f, 0.25f), 0.1f.AlmostEquals(0.4f, 0.25f)));
    }
}
