/*
 * Emojis for chat; IdChecks wants their ids to run from 1.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class Emoji
{
    [Stored] public int Id;
    [Stored, Sprite] public string Picture = "";
}

[AtLeast(1)]
public sealed partial class ChatEmojiCfgs : ScriptIdCfg<Emoji>;
