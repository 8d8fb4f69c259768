using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

partial class Card : Component
{
    [Stored] public Color Color { get; set; } = Color.White;
    [Stored] public int Number;
    [Stored] public Sprite? Face;
    public readonly List<string> Diary = [];

    [ClipCall] protected void OnPlayEnd() => Diary.Add("end");
    [ClipCall] public void Say(string text) => Diary.Add(text);
    [ClipCall] void Count(int number) => Diary.Add($"{number}");
    [ClipCall] void Fail() => throw new InvalidOperationException("a fault in a screen");
    [ClipCall] void Hide() => Object.IsActive = false;
    [ClipCall] void Next() => Get<Animator>()!.Play("other");
    public void Secret() => Diary.Add("secret");
}

class GoldenCard : Card;

public sealed class AnimatorTests : TestWorld
{
    readonly SceneObject _object, _icon;
    readonly Card _card;

    public AnimatorTests() : base(frame: 0.1)
    {
        _object = new SceneObject("card");
        _icon = new SceneObject("icon", _object);
        _card = _object.Add<GoldenCard>();
    }

    Animator Add(AnimatorController controller)
    {
        var animator = new Animator { Controller = controller };
        _object.Add(animator);
        Frames(1, 0);
        return animator;
    }

    static AnimatorState State(string name, float length, ClipEvent[] events, params AnimatorTransition[] transitions) =>
        new() { Name = name, Clip = new() { Name = name, Length = length, Events = events }, Transitions = transitions };

    static AnimatorTransition To(string state, string? on = null, float exit = AnimatorTransition.AtOnce, float duration = 0) =>
        new() { To = state, Conditions = on is null ? [] : [new(on)], ExitTime = exit, Duration = duration };

    [Fact]
    public void A_clip_moves_members_of_every_kind_and_rebinding_puts_them_back()
    {
        ClipTrack Track(string path, string component, string member, params ClipKey[] keys) =>
            new() { Path = path, Component = component, Member = member, Keys = keys };
        var sprite = new Sprite("face", new Texture("face", 1, 1), new Rect(0, 0, 1, 1));
        var animator = Add(new()
        {
            Sprites = [sprite],
            States =
            [
                new()
                {
                    Name = "move",
                    Clip = new()
                    {
                        Length = 1,
                        Tracks =
                        [
                            Track("icon", "Transform", "Position", new(0, default(Vector4)), new(1, new Vector4(10, 20, 0, 0))),
                            Track("icon", "Transform", "Rotation.Z", new(0, 0), new(1, 720)),
                            Track("icon", "", "Active", new(0, 1), new(0.75f, 0)),
                            Track("", "Card", "Color.A", new(0, 1), new(1, 0, Ease.InQuad)),
                            Track("", "Card", "Number", new(0, 0), new(1, 100)),
                            Track("", "Card", "Face", new ClipKey(0.25f, 0)),
                            Track("", "Card", "Missing", new ClipKey(0, 0)),
                            Track("nobody", "Card", "Number", new ClipKey(0, 0)),
                        ],
                    },
                },
            ],
        });
        Frames(1, 0.25);
        Frames(1, 0.25);
        Assert.Equal(new Vector3(5, 10, 0), _icon.Transform.LocalPosition);
        Assert.Equal(0, MathF.IEEERemainder(_icon.Transform.LocalAngles.Z, 360), 0.01);
        Assert.Equal((0.75f, 50, sprite, true), (_card.Color.A, _card.Number, _card.Face, _icon.IsActive));
        Frames(4, 0.25);
        Assert.Equal((100, false), (_card.Number, _icon.IsActive));

        _card.Number = 3;
        Frames(3);
        Assert.Equal(3, _card.Number);
        animator.Rebind();
        Assert.Equal((0, true, Vector3.Zero), (_card.Number, _icon.IsActive, _icon.Transform.LocalPosition));
        _icon.Destroy();
        Frames(3);
    }

    [Theory]
    [InlineData(0.01)]
    [InlineData(0.07)]
    [InlineData(0.33)]
    public void Clips_call_in_order_and_once_however_long_a_frame_is(double frame)
    {
        var looping = State("loop", 0.2f, [new(0.1f, "Count", Number: 7)]);
        looping.Clip!.Loops = true;
        Add(new()
        {
            States =
            [
                State("first", 0.25f, [new(0, "Say", "begin"), new(0.1f, "Fail"), new(0.1f, "Secret"), new(9, "OnPlayEnd")],
                    To("second", exit: 1)),
                State("second", 0.2f, [new(0.05f, "Say", "second"), new(0.19f, "Say", "too late")], To("loop", exit: 0.5f)),
                looping,
            ],
        });
        Frames((int)Math.Ceiling(0.92 / frame), frame);
        Assert.Equal(["begin", "end", "second", "7", "7", "7"], _card.Diary.Take(6));
        Assert.InRange(_card.Diary.Count, 6, 7);
    }

    [Fact]
    public void Parameters_lead_from_state_to_state_and_return_to_their_defaults_when_hidden()
    {
        var animator = Add(new()
        {
            Parameters = [new("hit", ParameterType.Trigger), new("fly", ParameterType.Bool), new("result", ParameterType.Int, 5)],
            States =
            [
                State("idle", 0, [], To("flying", "fly")),
                State("flying", 1, [], new AnimatorTransition { To = "idle", Conditions = [new("fly", 0)] }),
                State("hurt", 0.2f, [new(0, "Say", "ouch")], To("idle", exit: 1)),
                State("won", 0, []),
            ],
            FromAny = [To("hurt", "hit"), new() { To = "won", Conditions = [new("result", 1, Comparison.Less)] }],
        });
        animator.SetBool("fly", true);
        Frames(1);
        Assert.Equal(("flying", 1), (animator.State, animator.StateLength));
        animator.SetTrigger("hit");
        Frames(1);
        animator.SetTrigger("hit");
        Frames(1);
        Assert.Equal("hurt", animator.State);
        Frames(2);
        Assert.Equal("flying", animator.State);
        Assert.Equal(["ouch", "ouch"], _card.Diary);

        _object.IsActive = false;
        Assert.False(animator.GetBool("fly"));
        animator.SetInt("result", 0);
        _object.IsActive = true;
        Frames(1);
        Assert.Equal("won", animator.State);
        animator.Rebind();
        Assert.Equal(("idle", 5), (animator.State, animator.GetInt("result")));
        animator.SetBool("unknown", true);
        animator.Play("unknown");
        animator.Controller = null;
        animator.SetTrigger("hit");
        Frames(1);
    }

    [Fact]
    public void One_pose_passes_into_the_next()
    {
        static AnimatorState Pose(string name, float angle, params AnimatorTransition[] to) => new()
        {
            Name = name,
            Transitions = to,
            Clip = new()
            {
                Length = 1,
                Tracks = [new() { Component = "Transform", Member = "Rotation", Keys = [new(0, new Vector4(0, 0, angle, 0))] }],
            },
        };
        Add(new() { States = [Pose("a", 350, To("b", exit: 0.5f, duration: 0.4f)), Pose("b", 10)] });
        Frames(5);
        Frames(1);
        Frames(1);
        Assert.InRange(MathF.IEEERemainder(_object.Transform.LocalAngles.Z, 360), -6, 6);
        Frames(3);
        Assert.Equal(10, _object.Transform.LocalAngles.Z, 0.01);
    }

    [Fact]
    public void A_call_may_hide_the_object_or_play_something_else()
    {
        var animator = Add(new()
        {
            States =
            [
                State("first", 0.2f, [new(0.1f, "Next"), new(0.1f, "Say", "never")]),
                State("other", 0.2f, [new(0.1f, "Say", "other"), new(0.15f, "Hide"), new(0.15f, "Say", "never")]),
            ],
        });
        Frames(1, 0.3);
        Assert.Equal("other", animator.State);
        Frames(3, 0.3);
        Assert.Equal(["other"], _card.Diary);
        Assert.False(_object.IsActive);
    }

    [Fact]
    public void A_stored_controller_plays_as_before_and_copies_share_it()
    {
        var sprite = new Sprite("face", new Texture("face", 1, 1), new Rect(0, 0, 1, 1));
        var made = new AnimatorController
        {
            Parameters = [new("turn", ParameterType.Trigger)],
            Sprites = [sprite],
            FromAny = [To("turned", "turn")],
            States = [State("idle", 1, []), State("turned", 0.1f, [new(0.1f, "Say", "turned")])],
        };
        made.States[1].Clip!.Tracks = [new() { Component = "Card", Member = "Face", Keys = [new(0, 0, Ease.OutQuad)] }];
        byte[] stored = StoredObjects.Write(made, target => new StoredLink(((Sprite)target).Name));
        var read = StoredObjects.Read<AnimatorController>(stored, (link, _) => link.Name == "face" ? sprite : null);

        Add(read);
        var copy = _object.Copy();
        Frames(1);
        copy.Get<Animator>()!.SetTrigger("turn");
        Frames(3);
        Assert.Equal((sprite, "turned"), (copy.Get<Card>()!.Face, copy.Get<Card>()!.Diary.Single()));
        Assert.Null(_card.Face);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(0.7f)]
    [InlineData(1.3f)]
    public void A_looping_clip_goes_all_the_way_round_at_any_speed(float speed)
    {
        var round = State("round", 3, [new(2.9f, "Say", "round")], To("over", "leave", exit: 1));
        (round.Speed, round.Clip!.Loops) = (speed, true);
        var animator = Add(new() { Parameters = [new("leave", ParameterType.Bool)], States = [round, State("over", 0, [])] });
        int frames = (int)(3 / speed * 60);
        Frames(frames * 5 + 20, 1 / 60.0);
        Assert.Equal(5, _card.Diary.Count);
        animator.SetBool("leave", true);
        Frames(frames, 1 / 60.0);
        Assert.Equal((6, "over"), (_card.Diary.Count, animator.State));
    }

    [Fact]
    public void A_way_out_of_any_state_waits_for_its_place_in_a_looping_clip()
    {
        var round = State("round", 1, []);
        round.Clip!.Loops = true;
        var animator = Add(new() { States = [round, State("over", 0, [])], FromAny = [To("over", exit: 0.55f)] });
        Frames(5);
        Assert.Equal("round", animator.State);
        Frames(1);
        Assert.Equal("over", animator.State);
    }

    static AnimatorController Playing(params ClipTrack[] tracks) =>
        new() { States = [new() { Name = "only", Clip = new() { Name = "only", Length = 1, Tracks = tracks } }] };

    static ClipTrack Counting => new() { Component = "Card", Member = "Number", Keys = [new(0, 0), new(1, 100)] };

    [Theory]
    [InlineData(AnimatorUpdateMode.RealTime, 0, 1, 20)]
    [InlineData(AnimatorUpdateMode.GameTime, 0, 1, 0)]
    [InlineData(AnimatorUpdateMode.GameTime, 0.5f, 3, 30)]
    public void Time_scale_and_speed_decide_how_far_a_clip_gets(AnimatorUpdateMode mode, float timeScale, float speed, int reached)
    {
        var animator = Add(Playing(Counting));
        (animator.UpdateMode, animator.Speed, World.Clock.Scale) = (mode, speed, timeScale);
        Frames(2);
        Assert.Equal(reached, _card.Number);
    }

    [Theory]
    [InlineData(false, 10)]
    [InlineData(true, 40)]
    public void An_animator_restarts_after_being_inactive_unless_it_keeps_its_state(bool keeps, int reached)
    {
        Add(Playing(Counting)).KeepStateOnDisable = keeps;
        Frames(3);
        _object.IsActive = false;
        Frames(3);
        _object.IsActive = true;
        Frames(1);
        Assert.Equal(reached, _card.Number);
    }

    [Fact]
    public void Bone_tracks_add_up_mirror_twins_and_delay_the_links_of_a_chain()
    {
        Bone NewBone(bool isMirrored, int link) => (Bone)new SceneObject("bone", _object)
            .Add(new Bone { Group = "wing", IsMirrored = isMirrored, Link = link, RestPosition = new(0, 5, 0) });
        Bone left = NewBone(false, 0), right = NewBone(true, 0), tip = NewBone(false, 1);
        ClipTrack Track(string bone) => new() { Bone = bone, Component = "Bone", Member = "Shift", IsAdditive = true };
        ClipTrack held = Track("wing"), sway = Track("wing"), missing = Track("tail");
        held.Keys = missing.Keys = [new(0, 1)];
        sway.Sway = new(new(10, 0, 0, 0), Period: 0.8f, Lag: 0.2f);
        missing.IsOptional = true;
        Add(Playing(held, sway, missing));
        Frames(2);
        Assert.Equal([new(11, 5, 0), new(-11, 5, 0), new Vector3(1, 5, 0)],
            new[] { left, right, tip }.Select(bone => Vector3.Round(bone.Transform.LocalPosition)));
    }

    [Fact]
    public void A_clip_changes_a_copy_of_a_shared_material()
    {
        var shared = new Material("shared", "default");
        var renderer = _icon.Add<MeshRenderer>();
        renderer.Material = shared;
        Add(Playing(new ClipTrack { Component = ClipTrack.Material, Member = "_Glow.A", Keys = [new(0, 0), new(1, 1)] }));
        Frames(5);
        Assert.Equal(0.5f, renderer.Material.GetColor("_Glow").A, 0.001f);
        Assert.Empty(shared.Numbers);
    }

    [Theory]
    [InlineData(ClipWrap.Once, 0, 1)]
    [InlineData(ClipWrap.Hold, 100, 1)]
    [InlineData(ClipWrap.Loop, 30, 2)]
    [InlineData(ClipWrap.PingPong, 70, 1)]
    public void A_clip_player_wraps_as_told(ClipWrap wrap, int reached, int calls)
    {
        var controller = Playing(Counting);
        controller.States[0].Clip!.Events = [new(0.15f, "OnPlayEnd")];
        _object.Add(new ClipPlayer { Controller = controller, WrapMode = wrap });
        Frames(13);
        Assert.Equal((reached, calls), (_card.Number, _card.Diary.Count));
    }

    [Fact]
    public void A_missing_bone_is_logged_and_neither_it_nor_a_destroyed_one_stops_the_clip()
    {
        ClipTrack Turning(string bone) => new() { Bone = bone, Component = "Bone", Member = "Turn", Keys = [new(0, 0), new(1, 90)] };
        _icon.Add(new Bone { Group = "wing" });
        var logged = new System.Collections.Concurrent.ConcurrentQueue<string>();
        void Note(LogEntry entry) => logged.Enqueue(entry.Message);
        Log.MessageLogged += Note;
        Add(Playing(Turning("wings"), Turning("wing"), Counting));
        Log.MessageLogged -= Note;
        Frames(1);
        _icon.Destroy();
        Frames(1);
        Assert.Single(logged, message => message.Contains("card has no bone \"wings\""));
        Assert.Equal(20, _card.Number);
    }

    [Theory]
    [InlineData(AnimatorCulling.AlwaysAnimate, 30, 40)]
    [InlineData(AnimatorCulling.SkipPose, 0, 40)]
    [InlineData(AnimatorCulling.Pause, 0, 10)]
    public void An_animator_that_no_camera_sees_is_culled_as_told(AnimatorCulling mode, int unseen, int seenAgain)
    {
        _icon.Add<MeshRenderer>().Mesh = MeshShapes.Cube().ToMesh("cube");
        Add(Playing(Counting)).CullingMode = mode;
        Frames(3);
        Assert.Equal(unseen, _card.Number);
        new SceneObject("camera").Add<Camera>().Transform.Position = new(0, 0, -5);
        Frames(1);
        Assert.Equal(seenAgain, _card.Number);
    }
}
