/*
 * Drops a ball on the head of a model and checks what the actor on the model hears of it. The head
 * has the collider and an ABEventNoticer, which passes contacts on to the actor; RelayActor writes
 * them down as words. DropBall runs the frames in which the contact happens, and destroying the
 * ball ends it.
 */
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class ContactRelayTests : CoreWorld
{
    internal sealed class RelayActor : AnimatorBehaviour
    {
        public List<string> Heard { get; } = [];

        protected override void OnTriggerEnter(Collider other) => Heard.Add("trigger");
        protected override void OnCollisionEnter(Contact contact) => Heard.Add("enter");
        protected override void OnCollisionExit(Contact contact) => Heard.Add("exit");

        protected override void OnCollisionStay(Contact contact)
        {
            // Repeated stays are kept as one word, so the result doesn't depend on the number of
            // frames. Reading the last entry also demands an enter before, since an empty list
            // would throw.
            if (Heard[^1] != "stay") Heard.Add("stay");
        }
    }

    [Theory]
    [InlineData(true, false, "trigger"), InlineData(true, true, "trigger")]
    [InlineData(false, false, "enter stay exit"), InlineData(false, true, "enter stay exit")]
    public void An_actor_hears_a_contact_of_its_part_once_whether_or_not_it_has_a_body(bool isTrigger, bool hasBody, string heard)
    {
        var model = new SceneObject("model");
        // Kinematic, so that neither gravity nor the ball moves the model.
        if (hasBody) model.Add(new Body3D { IsKinematic = true });
        var head = new SceneObject("head", model);
        head.Add(new BoxCollider { IsTrigger = isTrigger });
        head.Add<ABEventNoticer>();
        var actor = model.Add<RelayActor>();

        var ball = DropBall();
        // The exit in the expected words comes from this, as the ball would otherwise stay on the
        // head.
        ball.Destroy();
        Assert.Equal(heard, string.Join(' ', actor.Heard));
        Assert.Empty(Log);
    }

    [Fact]
    public void A_part_that_found_no_actor_at_its_first_contact_stays_silent()
    {
        var model = new SceneObject("model");
        new SceneObject("head", model).Add<BoxCollider>().Object.Add<ABEventNoticer>();
        DropBall().Destroy();
        // The noticer looked for an actor at the first contact, found none and doesn't look again,
        // so an actor added now hears nothing of the second ball.
        var actor = model.Add<RelayActor>();
        DropBall();
        Assert.Empty(actor.Heard);
        Assert.Empty(Log);
    }

    SceneObject DropBall()
    {
        var ball = new SceneObject("ball").Add<SphereCollider>().Object.Add<Body3D>();
        // Starts a little above the head, so that twenty frames, a third of a second, are enough
        // to reach it.
        ball.Position = new Vector3(0, 1.05f, 0);
        for (int i = 0; i < 20; i++) Frame();
        return ball.Object;
    }
}
