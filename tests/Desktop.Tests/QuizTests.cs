using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Auxiliary;
using NetMsg;
using NetMsg.Phone;
using NetWorkMsg;

namespace Kelvarin.Desktop.Tests;

public sealed class QuizTests
{
    [Fact]
    public void A_question_that_comes_before_the_quiz_is_there_waits_for_it()
    {
        using var phone = new Phone();
        phone.Command("ring 小灯 阿木");
        phone.Until(() => FrameStack.Top is PhoneCallInPanel);
        var pickUp = ((PhoneCallInPanel)FrameStack.Top!).PickUpButton;
        pickUp.Clicked.Invoke();
        pickUp.Clicked.Invoke();

        // The contacts may still be on their way.
        var call = PhoneManager.Current.CallingWithPlayerPanel;
        phone.Until(() => call.IsVisible);
        var question = new NoticeAskQuestionP(3);
        uint id = ((IIdUnPackable)question).UnPackableId;
        UIRouter.Dispatch(new(id, Router.GetRouteInfo(id)!, question));
        phone.Until(() => call.Object.GetInChildren<LightningRound>(onlyActive: true) is not null);
        string text = Helper.getCfg<QAndACfgs>(call.AssetRoot)[3]!.Question;
        Assert.Contains(call.Object.GetAllInChildren<Label>(onlyActive: true), label => label.Text == text);
    }
}
