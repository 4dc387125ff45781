/*
 * Checks how EffectControl starts, reuses, limits and ends effects, how it finds attachment
 * points, and how a BezierMove reaches its target. The constructor registers the tables and clears
 * EffectLoader. A test then starts effects, calls FinishLoading so that the callbacks hand over
 * the nodes, and lets time pass with Wait. The sum of the playing effects' weights,
 * miEffectWeight, is static, so the tests that start effects also destroy them before they end.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Tests.Presentation;

public sealed class EffectControlTests : PanelFixture
{
    private const string Dust = "EPublic_Dust01";
    private const string LevelUp = "EModel_Levelup";

    public EffectControlTests()
    {
        AuthoredTables.Register();
        EffectLoader.Clear();
    }

    [Fact]
    public void EffectsEndOnTimeAndAreReused()
    {
        Node? first = null, second = null;
        EffectControl.PlayPosEffect(Dust, new(1, 2, 3), call: effect => first = effect, destroyTime: 0.5f);
        FinishLoading();
        Assert.Equal(new Vector3(1, 2, 3), first!.Position);
        Assert.Equal(1, EffectControl.miEffectWeight);
        Assert.True(first.GetChild(0).GetComponent<ParticleSystem>()!.IsPlaying);

        // 0.6 seconds is just past the destroyTime of 0.5, so the node must be out of the tree and
        // its weight given back.
        Wait(0.6);
        Assert.False(first.ActiveInTree);
        Assert.Equal(0, EffectControl.miEffectWeight);

        EffectControl.PlayPosEffect(Dust, Vector3.Zero, call: effect => second = effect);
        // The callback runs within the call, without FinishLoading, because the ended node is
        // taken again instead of a new one being loaded.
        Assert.Same(first, second);
        // This play has no destroyTime. One second is longer than the first play's 0.5, so a timer
        // left over from that play would show up here.
        Wait(1);
        Assert.True(second!.ActiveInTree);
        EffectControl.DestroyEffect(second);
    }

    [Fact]
    public void ARemovedObjectDoesNotEndReusedEffects()
    {
        var owner = new Client.Objects.CNpcObject();
        Node? first = null, second = null;
        // The callback ties the node to the owner. That tie must lose its force when the play ends
        // after 0.5 seconds, as the node then serves someone else.
        EffectControl.PlayPosEffect(Dust, Vector3.Zero,
            call: effect => EffectControl.AddEffectGo(owner, Dust, first = effect), destroyTime: 0.5f);
        FinishLoading();
        Wait(0.6);
        EffectControl.PlayPosEffect(Dust, Vector3.Zero, call: effect => second = effect);
        Assert.Same(first, second);

        // The owner's effect was the first play. The same node now belongs to the second, so
        // removing the owner must leave it alone.
        EffectControl.DestroyObjectEffect(owner);
        Assert.True(second!.ActiveInTree);
        EffectControl.DestroyEffect(second);
    }

    [Fact]
    public void LimitsTheTotalWeightExceptForEffectsThatIgnoreIt()
    {
        var playing = new List<Node>();
        EffectControl.LoadEffectAsset(LevelUp, args => playing.Add((Node)args[0]!), ignore: true);
        FinishLoading();
        // Loading was finished above, so these calls deliver at once and raise the weight, which
        // is what ends the loop. It stops when 4 more would pass the limit: with a limit of 40, as
        // soon as the weight is above 36. The next effect that respects the limit must then be
        // refused.
        while (EffectControl.miEffectWeight + 4 <= SystemSetting.effectWeight)
            EffectControl.LoadEffectAsset(LevelUp, args => playing.Add((Node)args[0]!), ignore: false);
        int allowed = playing.Count;
        EffectControl.LoadEffectAsset(LevelUp, args => playing.Add((Node)args[0]!), ignore: false);
        Assert.Equal(allowed, playing.Count);
        EffectControl.LoadEffectAsset(LevelUp, args => playing.Add((Node)args[0]!), ignore: true);
        Assert.Equal(allowed + 1, playing.Count);

        // Effects whose nodes were destroyed no longer count.
        playing[0].DestroyNow();
        // The first node was destroyed without EffectControl, the others go through it, and both
        // ways must give the weight back.
        playing.Skip(1).ToList().ForEach(EffectControl.DestroyEffect);
        Assert.Equal(0, EffectControl.miEffectWeight);
    }

    [Fact]
    public void EffectsNeedTheAttachmentPointOfTheirRow()
    {
        Node body = new("body"), hand = new("hand", body);
        hand.AddComponent<AttachmentPoint>().slot = AttachmentPoint.Slot.RightHand;
        Node? trail = null;
        bool hasWeaponEffect = false;
        // With Slot.None the effect goes to the point its own row asks for, here the right hand.
        // The next call insists on a weapon slot, which the body lacks, so its callback must not
        // run.
        EffectControl.PlayAttachPointEffect("fly_trail_slayer", body, AttachmentPoint.Slot.None, effect => trail = effect);
        EffectControl.PlayAttachPointEffect("fly_trail_slayer", body, AttachmentPoint.Slot.Weapon, _ => hasWeaponEffect = true);
        FinishLoading();
        Assert.Same(hand, trail!.Parent);
        Assert.False(hasWeaponEffect);
        EffectControl.DestroyEffect(trail);
        // Zero also shows that the effect without a matching point left no weight behind.
        Assert.Equal(0, EffectControl.miEffectWeight);
    }

    [Fact]
    public void OnlyFindsAttachmentPointsOfTheCurrentModel()
    {
        Node owner = new("owner"), first = new("first", owner);
        var hand = first.AddComponent<AttachmentPoint>();
        hand.slot = AttachmentPoint.Slot.RightHand;
        Assert.Same(hand, EffectControl.GetAttactPoint((int)hand.slot, owner));

        // An unused model may be kept in a pool.
        first.SetParent(null);
        Assert.Null(EffectControl.GetAttactPoint((int)hand.slot, owner));
    }

    [Fact]
    public void AFlyingEffectArrivesDespiteLongFrames()
    {
        bool hasArrived = false;
        var flight = new Node("spark").AddComponent<BezierMove>();
        flight.Begin(Vector3.Zero, new(9, 1, 0));
        (flight.end, flight.callBack) = (new Node("target") { Position = new(0, 1, 6) }, () => hasArrived = true);
        // Five frames of 0.3 seconds make 1.5 seconds in coarse steps. The callback must still
        // come when a step could carry the spark past its target.
        for (int frame = 0; frame < 5; frame++)
            World.Step(0.3);
        Assert.True(hasArrived);
    }
}
