using Kelvarin.Data;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

sealed partial class Speech : IDialogueNode
{
    [Stored] public string Text = "";
    [Stored] public int NextId;
}

/// <summary>Stored with the same members, but no node.</summary>
sealed partial class Advert
{
    [Stored] public string Text = "";
    [Stored] public int NextId;
}

public sealed class TextAssetTests : AssetWorld
{
    [Fact]
    public void Banned_words_become_stars_the_longest_first()
    {
        Assert.Throws<KeyNotFoundException>(() => WordFilter.Filter("any"));
        Store("bin.banword", "ab  abcd\r\n坏话\u00a0bcx");
        foreach (var (text, shown) in ((string, string)[])
        [
            ("abc", "**c"), ("abcde", "****e"), ("xab", "x**"), ("abcx", "**cx"), ("说坏话了", "说**了"), ("AB", "AB"), ("", ""),
        ])
            Assert.Equal(shown, text.SensitiveFilter());
        string clean = new('好', 3);
        Assert.Same(clean, WordFilter.Filter(clean));
        WordFilter.AddWord("");
        WordFilter.AddWord("好");
        Assert.Equal("***", WordFilter.Filter(clean));
        WordFilter.LoadFromStream(new MemoryStream([.. "新词 another"u8]));
        Assert.Equal("** *******", WordFilter.Filter("新词 another"));
        Assert.Equal(
            (1, -1, -1), (WordFilter.FindMaxMatch("abx", 0), WordFilter.FindMaxMatch("abx", 1), WordFilter.FindMaxMatch("abx", 3)));
    }

    [Fact]
    public void Dialogue_graphs_hold_nodes_only()
    {
        Store("bin.talk", new DialogueTree(3, new() { [3] = new Speech { Text = "你好", NextId = 4 } }));
        var tree = DialogueTree.Load("Talk", null);
        Assert.Equal(("你好", null), (((Speech)tree.Item(tree.InitialId)!).Text, tree.Item(4)));
        Assert.NotSame(tree, DialogueTree.Load("talk", null));

        byte[] strange = AssetManager.LoadResource("bin.talk").Content;
        "Advert"u8.CopyTo(strange.AsSpan(strange.AsSpan().IndexOf("Speech"u8)));
        Assert.Contains("Advert", Assert.Throws<StoredException>(() => DatabaseHelper.Deserialize<DialogueTree>(strange)).Message);
    }
}
