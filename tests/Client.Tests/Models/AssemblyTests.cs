/*
 * Checks how a character is put together from body, clothes, weapon, mark and mount, and how it is
 * taken apart, reused, faded and animated. The tests create characters with Player and pairs of
 * property and value, let time run with Pass or single steps of World.Step, and then look at
 * Standing for the parts in the world and at Drawn for the renderers. Loading takes several
 * frames, so nothing may be asserted before time has passed. Bodies and mounts are handed on to
 * later owners, which is why many tests ask what the former one leaves behind.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Client.Units.Mounts;
using Orrin.Client.Units.Stages;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Tests.Models;

public sealed class AssemblyTests : BodyFixture
{
    private const string Horse = "MountSkin001";

    [Fact]
    public void PlayerIsDressedMountedAndMarked()
    {
        var player = Player(("Cloth", "coat_2_m"), ("Weapon", "spear_2"), ("ActivatedRide", Horse), ("MarkerSkinID", "mark_fox"));
        Pass();
        // Clothes and weapon don't get renderers of their own: the one that is drawn must be the
        // combiner's. Its material's name tells which coat was used.
        var combiner = player.mFBX!.GetComponent<CharacterCombineCustom>()!;
        Assert.Same(combiner.CombineSmr, Assert.Single(Drawn(player.mFBX)));
        Assert.Contains("coat_2_m", combiner.bodyMat!.Name, StringComparison.OrdinalIgnoreCase);
        Assert.Equal(["FBX", "MARKER", "MOUNT"], Standing());
        Assert.Equal((RideState.Rided, IdleType.RideIdle), (player.rideT, player.idleT));
        // The rider's body sits exactly on the mount's RidePoint.
        Assert.Equal(player.mMount!.FindRecursively("RidePoint")!.Position, player.mFBX.Position);
    }

    /// <summary>Those of a crowd are made in one piece, out of weapons and bodies that are measured from different places.</summary>
    [Fact]
    public void WhoeverHasTheSimpleBodyHoldsHisWeapon()
    {
        Node? body = null;
        // The body arrives through the callback, so it is null until time has passed.
        ResourceManagerEx.LoadRes(ResourceDefine.ObjectPath + "11_low", loaded => body = CacheObjects.Instantiate(loaded[0]),
            LoadedWeight.High, TYPERES.ETE_PREFAB);
        Pass();
        var skin = body!.GetComponentBelow<SkinnedMeshRenderer>()!;
        // If the bone were missing, this would be -1, no corner would match, and the check for an
        // empty list would fail before the index is used below.
        int hand = Array.FindIndex(skin.Bones, static bone => bone!.Name == "Grip R");
        var spear = skin.Mesh!.Positions.Where((_, corner) => skin.Mesh.BoneWeights![corner].Bone0 == hand).ToArray();
        Assert.NotEmpty(spear);
        // The bind pose turns a corner from the mesh's space into that of the hand. A weapon
        // merged with the wrong origin would lie far from 0 there.
        Assert.All(spear, corner => Assert.InRange(Vector3.Transform(corner, skin.Mesh.BindPoses![hand]).Y, -0.3f, 0.3f));
    }

    /// <summary>
    /// A body must be drawn whatever is missing. An unknown mount or mark is left out altogether,
    /// so FBX stands alone.
    /// </summary>
    [Theory]
    [InlineData("Resource", "nobody")]
    [InlineData("TaskResource", "nothing")]
    [InlineData("Cloth", "rags")]
    [InlineData("Cloth", "equip_unknown")]
    [InlineData("Weapon", "stick")]
    [InlineData("ActivatedRide", "Unicorn")]
    [InlineData("MarkerSkinID", "mark_none")]
    public void WhatIsMissingLeavesNobodyInvisible(string property, string value)
    {
        var player = Player((property, value));
        Pass();
        Assert.NotEmpty(Drawn(player.mFBX));
        Assert.Equal(["FBX"], Standing());
    }

    /// <summary>
    /// The mount comes after the clothes, so a failure there must not break off the rest.
    /// </summary>
    [Fact]
    public void MissingClothesDontKeepTheMountAway()
    {
        var player = Player(("Cloth", "rags"), ("ActivatedRide", Horse));
        Pass();
        Assert.True(player.isOnMount);
    }

    [Fact]
    public void WithoutAnyModelAPawnStandsThere()
    {
        // Done before the player is created, so that no model loaded earlier can be used for him.
        BundleManager.Init();
        ResourceManager.Clear();
        var player = Player();
        Pass();
        var pawn = player.mFBX;
        Assert.NotEmpty(Drawn(pawn));
        player.OnDestroyFBX();
        Pass();
        // The variable still refers to the node; a destroyed node compares equal to null.
        // Assert.Null would look at the reference and fail.
        Assert.True(pawn == null);
    }

    /// <summary>Body, clothes, mark and mount come one after the other; it may go at any of these moments.</summary>
    [Fact]
    public void WhoGoesWhileHisModelComesLeavesNothingBehind()
    {
        // Removes the player after 0 to 13 steps of 0.02 seconds, that is up to 0.26 seconds into
        // loading. The Pass that follows gives late parts time to arrive, and they must not stay.
        for (int frames = 0; frames < 14; frames++)
        {
            var player = Player(("Cloth", "coat_2_m"), ("ActivatedRide", Horse), ("MarkerSkinID", "mark_fox"));
            for (int i = 0; i < frames; i++)
                World.Step(0.02);
            player.OnDestroyFBX();
            Pass();
            Assert.Empty(Standing());
        }
    }

    [Fact]
    public void OnlyTheLastOrderCounts()
    {
        var player = Player();
        Pass();
        // Three orders without a step between them, so their loads overlap. The second takes mount
        // and mark away and the third wants them back: a late result of an earlier order must
        // neither win nor add a second mount.
        foreach (var (cloth, mount, mark) in new[] { ("robe_1_m", Horse, "mark_fox"), ("coat_1_m", "", ""),
            ("jacket_2_m", Horse, "mark_fox") })
        {
            SampleFolk.Set(player, "Cloth", cloth);
            SampleFolk.Set(player, "ActivatedRide", mount);
            SampleFolk.Set(player, "MarkerSkinID", mark);
            ModelLoader.LoadFashion(player.mVisualTrans, player, player.mDataObject, null);
            ModelLoader.AssembleMarker(player.mVisualTrans, player, player.mDataObject);
            player.LoadMount(immediately: true);
        }

        Pass();
        Assert.Equal(["FBX", "MARKER", "MOUNT"], Standing());
        Assert.Contains("jacket_2_m", player.mFBX!.GetComponent<CharacterCombineCustom>()!.bodyMat!.Name,
            StringComparison.OrdinalIgnoreCase);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void NextOwnerOfAPooledBodyFindsItStanding(bool rode)
    {
        var first = rode ? Player(("ActivatedRide", Horse)) : Player();
        var other = Player();
        Pass();
        // The first owner gives his body back either as a rider or as a dead man, both with a pose
        // that must not pass to the next.
        if (!rode)
            first.DoAction(ActionName.AC_DIE, 1);
        Pass(3);
        var body = first.mFBX;
        first.OnDestroyFBX();

        var next = Player();
        Pass();
        // Proves that the body is reused; with a new one the checks below would say nothing. The
        // foot is compared with that of a man who has neither ridden nor died.
        Assert.Same(body, next.mFBX);
        Assert.Equal(Foot(other).Y, Foot(next).Y, 0.03f);
        Assert.Equal("Idle", next.mAnimator!.GetState().Name);

        static Vector3 Foot(CGameObject one) => one.mFBX!.FindRecursively("Bip001 L Foot")!.Position;
    }

    [Fact]
    public void FormerRiderDoesntTakeHisHorseFromItsNextOne()
    {
        var first = Player(("ActivatedRide", Horse));
        Pass();
        var horse = first.mMount;
        first.DownMountProcess(immediately: false);
        Pass(2);
        Assert.Equal(["FBX"], Standing());

        var next = Player(("ActivatedRide", Horse));
        Pass();
        // The horse is the same one, yet its former rider may still remember it. When he is
        // destroyed next, his own body goes and the horse must stay.
        Assert.Same(horse, next.mMount);
        first.OnDestroyFBX();
        Assert.Equal(["FBX", "MOUNT"], Standing());
    }

    [Fact]
    public void RiderLeapsOnAndIsThrownOffInWater()
    {
        var player = Player();
        Pass();
        SampleFolk.Set(player, "ActivatedRide", Horse);
        player.LoadMount(immediately: false);
        // Still leaping: the ride is prepared but not begun. After 1.6 seconds more he is mounted,
        // and mReadyRide has to be cleared.
        Pass(0.2);
        Assert.True(player.mReadyRide);
        Pass(1.6);
        Assert.Equal((RideState.Rided, false), (player.rideT, player.mReadyRide));
        // One step under water is enough to end the ride. The body must also return to the origin
        // of its parent, or it would stay at the height of the saddle.
        player.mDynamicUnit!.underwater = true;
        Pass(0.02);
        Assert.Equal((RideState.Normal, Vector3.Zero), (player.rideT, player.mFBX!.LocalPosition));
        Assert.Equal(["FBX"], Standing());
    }

    [Fact]
    public void TheDeadFallOffTheirMounts()
    {
        var player = Player(("ActivatedRide", Horse));
        Pass();
        Assert.True(player.isOnMount);
        SampleFolk.Set(player, "Dead", 1);
        // The handler is called directly, so the test doesn't depend on how a changed property is
        // announced.
        player.OnPropValueChanged(player.mDataObject!, "Dead", default!);
        Pass();
        Assert.Equal((true, false, RideState.Normal), (player.Dead, player.isOnMount, player.rideT));
    }

    [Fact]
    public void CartCarriesItsRiderOnHisSeat()
    {
        var cart = SampleFolk.AddNpc("Cart", "ox", CNpcObject.NpcType.ConvoyNpc, "ConvoyNpc", new(3, 0, 0));
        var rider = Player(("SeatOrder", 3));
        Pass();
        // The name ends with the rider's SeatOrder, 3, which is how he finds this seat among
        // others. It has to exist before he mounts.
        var seat = new Node("RidePoint3", cart.mFBX) { LocalPosition = Vector3.UnitY };
        rider.mMountBehaviour = cart.mFBX!.AddComponent<HorseVanBehavior>();
        rider.OnMount(immediately: false);
        Pass(0.8);
        // The seat moves with the cart, and one step later the rider must be on it again, within
        // 0.001.
        cart.mVisualTrans!.Position = new(5, 0, 5);
        Pass(0.02);
        Assert.Equal(RideState.Rided, rider.rideT);
        Assert.Equal(0, Vector3.Distance(seat.Position, rider.mFBX!.Position), 0.001f);

        rider.DownMountProcess(immediately: true);
        Pass(0.04);
        Assert.Equal((RideState.Normal, Vector3.Zero), (rider.rideT, rider.mFBX.LocalPosition));
    }

    [Fact]
    public void MergedBodyDissolvesWithAllItsTexturesAndGetsItsOwnLookBack()
    {
        var body = Player();
        Pass();
        var skin = Assert.Single(Drawn(body.mFBX));
        var own = skin.Material!;
        int ended = 0;
        body.mFBX!.AddComponent<SetAlpha>().StartAlphaTween(SetAlpha.FadeType.FadeOut, [skin], needOverlay: false, () => ended++);
        Pass(0.6);
        // After 0.6 seconds the dissolve is about halfway. It runs on another material, which must
        // have taken over the textures of the merged body.
        Assert.InRange(skin.Material!.GetFloat("_Amount"), 0.3f, 0.55f);
        Assert.Same(own.GetTexture("_MainTex1"), skin.Material.GetTexture("_MainTex1"));
        Pass(1);
        // The callback came once and the body is hidden. It has its own material back, the same
        // instance and not a likeness, so it can be shown again.
        Assert.Equal((1, false), (ended, body.mFBX.Active));
        Assert.Same(own, skin.Material);
    }

    /// <summary>A rider may strike while his horse still appears.</summary>
    [Fact]
    public void WhoVanishesWhileHeAppearsIsWholeAgainLater()
    {
        var body = Player();
        Pass();
        var skin = Assert.Single(Drawn(body.mFBX));
        var own = skin.Material!;
        var fade = body.mFBX!.AddComponent<SetAlpha>();
        fade.AddOverlayEffect(needOverlay: true);
        fade.StartAlphaTween(SetAlpha.FadeType.FadeIn, [skin], needOverlay: true, null);
        Pass(0.5);
        // Starts while the fade-in still has its material on the body. If this fade took that one
        // for the body's own, it would put the wrong material back at the end.
        fade.StartAlphaTween(SetAlpha.FadeType.FadeOut, [skin], needOverlay: false, null);
        Pass(2);
        Assert.Same(own, skin.Material);
    }

    /// <summary>
    /// The first row runs 150 steps of 0.16, which is 24 units in 3 seconds; the second jumps 400
    /// units in one step. Both must end with the mark near its bearer.
    /// </summary>
    [Theory]
    [InlineData(0.16f, 150)] // trails behind a runner
    [InlineData(400, 1)] // is there at once after a jump across the land
    public void MarkFollowsItsBearer(float stride, int steps)
    {
        var player = Player(("MarkerSkinID", "mark_fox"));
        Pass();
        var (root, mark) = (player.mVisualTrans!, player.moMark!);
        for (int i = 0; i < steps; i++)
        {
            root.Position += root.Forward * stride;
            World.Step(0.02);
        }

        Pass(0.04);
        Assert.InRange(Vector3.Distance(mark.Position, root.Position), 1, 4);

        // Up through a leap, and down again.
        float ground = root.Position.Y;
        // The leap follows half a sine wave: up by 7 near step 37 and back to the ground at step
        // 75, while each step goes 0.2 forward. The mark may lag, so the limits are wider here
        // than at rest.
        for (int i = 0; i <= 75; i++)
        {
            root.Position = (root.Position + (root.Forward * 0.2f)) with { Y = ground + (7 * MathF.Sin(i / 75f * MathF.PI)) };
            World.Step(0.02);
            Assert.InRange(Vector3.Distance(mark.Position, root.Position), 0.5f, 6);
            Assert.InRange(mark.Position.Y - player.mFBX!.FindRecursively("MarkNode")!.Position.Y, -0.7f, 1.7f);
        }
        Pass(8);
        // At rest the mark hovers 0.5 above MarkNode and 1.7 to the side. Setting Y to 0 leaves
        // the level distance.
        var offset = mark.Position - player.mFBX!.FindRecursively("MarkNode")!.Position;
        Assert.Equal(0.5f, offset.Y, 0.05f);
        Assert.Equal(1.7f, (offset with { Y = 0 }).Length(), 0.05f);
    }

    [Fact]
    public void MissingClipChangesNothing()
    {
        var player = Player();
        Pass();
        var animator = player.mAnimator!;
        // Keeps the layers and parameters but no clip other than IdleT0, so the sitting clip has
        // to come from somewhere else.
        animator.Controller = new AnimatorController
        {
            Layers = animator.Controller!.Layers,
            Parameters = animator.Controller.Parameters,
            Clips = animator.Controller.Clips.FindAll(clip => clip.Name == "IdleT0"),
        };
        float standing = Height();

        // For this job no sitting clip is found, so the request must leave him standing and not in
        // a broken pose.
        player.job = 9;
        player.AnimatorStateChange((int)IdleType.SitLeader, -1);
        Pass();
        Assert.Equal(standing, Height(), 0.03f);

        // The folder of its career has it.
        player.job = 1;
        // The same request again: the failure before must not block it. A head lowered by more
        // than 0.3 shows that the clip plays.
        player.AnimatorStateChange((int)IdleType.SitLeader, -1);
        Pass();
        Assert.True(Height() < standing - 0.3f);

        float Height() => player.mFBX!.FindRecursively("Bip001 Head")!.Position.Y;
    }
}
