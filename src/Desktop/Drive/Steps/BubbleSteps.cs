using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.NpcChat;
using NetMsg.Journal;
using ContentType = Kelvarin.Game.NpcChat.ContentType;

namespace Kelvarin.Desktop.Drive;

/// <summary>Single bubbles of every kind, on blank pages over the open chat app.</summary>
sealed class BubbleSteps
{
    const float TitleBottom = 236;

    readonly List<Func<ListView, bool, HeadDialogItem>> _lines = [];
    ListView? _list;
    DialogScrollRect? _call;
    int _arriving = -1;

    static ChatManager Window => ChatManager.Current;

    [Step("bubble character KIND TEXT...", "adds a character's new line to a blank page in the open chat app: Text, Url, Voice or Picture")]
    public void AddCharacterLine(ContentType kind, string text) => Add((list, isNew) =>
    {
        var bubble = Take<NpcChatHeadDialogItem>(list, "NpcDialogLeft");
        bubble.Refresh(new NpcChatRecord { SayId = 1, ContentType = kind, Content = text, IsNew = isNew });
        return bubble;
    });

    [Step("bubble diary TEXT...", "adds a line of the diary's chat room to that page")]
    public void AddDiaryLine(string text) => Add((list, isNew) =>
    {
        var bubble = Take<DiaryDialogItem>(list, "DiaryDialogRight");
        bubble.Refresh(new NoticeChatP { PlayerId = Player.Current.PlayerId, Info = text }, isNew);
        return bubble;
    });

    [Step("bubble call TEXT...", "adds the player's line in a call to a second blank page")]
    public void AddCallLine(string text)
    {
        if (_call is null)
        {
            var page = NewPage();
            var content = new SceneObject("content", page).Add<RectTransform>();
            (content.AnchorMin, content.AnchorMax, content.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
            content.Width = CanvasHelper.ScreenWidth;
            page.Add<ScrollView>().Content = content;
            _call = page.Add<DialogScrollRect>();
            _call.Spacing = 24;
        }
        var bubble = "RightTextDialogItem".LoadGameObject(Window).Copy(_call.Object).Get<TextDialogItem>()!;
        bubble.Initialize();
        bubble.Display(text);
        _call.AddNewItem(bubble);
    }

    void Add(Func<ListView, bool, HeadDialogItem> line)
    {
        _list ??= NewList();
        _arriving = _lines.Count;
        _lines.Add(line);
        _list.SetItemCount(_lines.Count, true);
        _arriving = -1;
    }

    ListView NewList()
    {
        var list = NewPage().Add<ListView>();
        foreach (string name in (string[])["NpcDialogLeft", "DiaryDialogRight"])
            list.Templates.Add(new() { Template = name.LoadGameObject(Window), Padding = 20 });
        list.Begin(0, (_, index) => _lines[index](list, index == _arriving).LoopListitem);
        return list;
    }

    static SceneObject NewPage()
    {
        var page = new SceneObject("bubbles", Window.ScreenParent);
        page.Add<RectTransform>().Fill(top: TitleBottom);
        page.Add<Image>().Color = new(0.07f, 0.09f, 0.18f, 1);
        page.Add<RectMask>();
        return page;
    }

    static T Take<T>(ListView list, string template) where T : HeadDialogItem
    {
        var item = list.NewItem(template.Prefab())!;
        var bubble = item.Get<T>()!;
        if (item.IsInitialized) return bubble;
        (item.IsInitialized, item.Recycled) = (true, bubble.Recycle);
        bubble.Initialize();
        return bubble;
    }
}
