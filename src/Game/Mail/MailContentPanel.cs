using NetMsg.Mail;

namespace Kelvarin.Game;

/// <summary>A mail's text, over the list. The back key is blocked until the player closes it with its button.</summary>
public partial class MailContentPanel : Widget, IKeyLayer
{
    [Stored] Label _titleText, _content;
    [Stored] ScrollView _scrollRect;
    [Stored] Button _confirmBtn;

    protected override void OnCreate() => _confirmBtn.Clicked.Add(Hide);

    public void Display(MailInfo mail)
    {
        _titleText.Text = mail.Title;
        _content.Text = mail.Content;
        Show();
        _scrollRect.VerticalNormalizedPosition = 1;
    }
}
