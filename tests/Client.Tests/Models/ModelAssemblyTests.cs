/*
 * Checks how a player's body, clothes, weapon, mount and mark are put together, replaced, pooled
 * and removed. A test sets properties on a sample player, lets the world advance so that loads and
 * animations can progress, and then looks at node names, renderers, materials or positions. Where
 * a property changes after the model has loaded, the test calls the loader or handler itself.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Client.Units;
using Orrin.Client.Units.Mounts;
using Orrin.Client.Units.Stages;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Tests.Models;

public sealed class ModelAssemblyTests : ModelFixture
{
    private const string Horse = "MountSkin001";

    [Fact]
    public void APlayerHasClothesAMountAndAMark()
    {
        var player = AddPlayer(("Cloth", "coat_2_m"), ("Weapon", "spear_2"), ("ActivatedRide", Horse), ("MarkerSkinID", "mark_fox"));
        Advance();
        var combiner = player.mFBX!.GetComponent<CharacterCombineCustom>()!;
        // Holds only if body and clothes were merged into one renderer, which has to be the
        // combiner's own.
        Assert.Same(combiner.CombineSmr, Assert.Single(VisibleParts(player.mFBX)));
        Assert.Contains("coat_2_m", combiner.bodyMat!.Name, StringComparison.OrdinalIgnoreCase);
        Assert.Equal(["FBX", "MARKER", "MOUNT"], VisibleModels());
        Assert.Equal((RideState.Rided, IdleType.RideIdle), (player.rideT, player.idleT));
        Assert.Equal(player.mMount!.FindRecursively("RidePoint")!.Position, player.mFBX.Position);
    }

    /// <summary>Simple models are single meshes, merged from bodies and weapons.</summary>
    [Fact]
    public void SimpleModelsHoldTheirWeapons()
    {
        Node? model = null;
        // The callback may run only while the world advances, so the model isn't read before that.
        ResourceManagerEx.LoadRes(ResourceDefine.ObjectPath + "11_low", loaded => model = CacheObjects.Instantiate(loaded[0]),
            LoadedWeight.High, TYPERES.ETE_PREFAB);
        Advance();
        var skin = model!.GetComponentBelow<SkinnedMeshRenderer>()!;
        int hand = Array.FindIndex(skin.Bones, static bone => bone!.Name == "Grip R");
        // Takes the vertices whose first bone is the hand. The bind pose then turns each from mesh
        // space into the hand's space, where its Y may be 0.3 from the grip at most. A weapon
        // merged in at the wrong place would fall outside.
        var spear = skin.Mesh!.Positions.Where((_, vertex) => skin.Mesh.BoneWeights![vertex].Bone0 == hand).ToArray();
        Assert.NotEmpty(spear);
        Assert.All(spear, vertex => Assert.InRange(Vector3.Transform(vertex, skin.Mesh.BindPoses![hand]).Y, -0.3f, 0.3f));
    }

    /// <summary>
    /// Each case names one resource that can't be found. The body has to appear all the same, and
    /// as the only active model.
    /// </summary>
    [Theory]
    [InlineData("Resource", "nobody")]
    [InlineData("TaskResource", "nothing")]
    [InlineData("Cloth", "rags")]
    [InlineData("Cloth", "equip_unknown")]
    [InlineData("Weapon", "stick")]
    [InlineData("ActivatedRide", "Unicorn")]
    [InlineData("MarkerSkinID", "mark_none")]
    public void MissingResourcesDoNotHideTheModel(string property, string value)
    {
        var player = AddPlayer((property, value));
        Advance();
        Assert.NotEmpty(VisibleParts(player.mFBX));
        Assert.Equal(["FBX"], VisibleModels());
    }

    [Fact]
    public void TheMountIsShownWithMissingClothes()
    {
        var player = AddPlayer(("Cloth", "rags"), ("ActivatedRide", Horse));
        Advance();
        Assert.True(player.isOnMount);
    }

    [Fact]
    public void APlaceholderReplacesMissingModels()
    {
        // Both calls must precede AddPlayer, since the test needs the request for the model to
        // fail.
        BundleManager.Init();
        ResourceManager.Clear();
        var player = AddPlayer();
        Advance();
        var placeholder = player.mFBX;
        Assert.NotEmpty(VisibleParts(placeholder));
        player.OnDestroyFBX();
        Advance();
        // The variable still holds the object; the comparison is true because a destroyed node
        // counts as equal to null.
        Assert.True(placeholder == null);
    }

    /// <summary>The player may leave before the model, its clothes, the mark or the mount has loaded.</summary>
    [Fact]
    public void LeavingWhileTheModelLoadsLeavesNothingBehind()
    {
        // Leaves after 0 to 13 steps, that is up to 0.26 seconds, so that the departure falls into
        // different stages of loading. Advance then lets late loads finish, and none of them may
        // bring a model back.
        for (int frames = 0; frames < 14; frames++)
        {
            var player = AddPlayer(("Cloth", "coat_2_m"), ("ActivatedRide", Horse), ("MarkerSkinID", "mark_fox"));
            for (int i = 0; i < frames; i++)
                World.Step(0.02);
            player.OnDestroyFBX();
            Advance();
            Assert.Empty(VisibleModels());
        }
    }

    [Fact]
    public void OnlyTheLastAppearanceIsShown()
    {
        var player = AddPlayer();
        Advance();
        // No step is taken between the three looks, so nothing has time to settle. Whichever load
        // ends last, the jacket, mount and mark of the third look must win, each present once.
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

        Advance();
        Assert.Equal(["FBX", "MARKER", "MOUNT"], VisibleModels());
        Assert.Contains("jacket_2_m", player.mFBX!.GetComponent<CharacterCombineCustom>()!.bodyMat!.Name,
            StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// Both cases give back a model in a changed state, after riding or after the death action. The
    /// second player stays idle as a measure for the height of the foot, which would differ if a
    /// pose or an offset survived in the pool.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void APooledModelIsResetForItsNextOwner(bool wasRiding)
    {
        var first = wasRiding ? AddPlayer(("ActivatedRide", Horse)) : AddPlayer();
        var other = AddPlayer();
        Advance();
        if (!wasRiding)
            first.DoAction(ActionName.AC_DIE, 1);
        Advance(3);
        var model = first.mFBX;
        first.OnDestroyFBX();

        var next = AddPlayer();
        Advance();
        // Proves that the same node was handed out again; without this, the checks below could
        // pass on a fresh model.
        Assert.Same(model, next.mFBX);
        Assert.Equal(Foot(other).Y, Foot(next).Y, 0.03f);
        Assert.Equal("Idle", next.mAnimator!.GetState().Name);

        static Vector3 Foot(CGameObject player) => player.mFBX!.FindRecursively("Bip001 L Foot")!.Position;
    }

    [Fact]
    public void AFormerRiderDoesNotRemoveTheMountOfTheNextOne()
    {
        var first = AddPlayer(("ActivatedRide", Horse));
        Advance();
        var horse = first.mMount;
        first.DownMountProcess(immediately: false);
        Advance(2);
        Assert.Equal(["FBX"], VisibleModels());

        var next = AddPlayer(("ActivatedRide", Horse));
        Advance();
        Assert.Same(horse, next.mMount);
        // The former rider leaves while the horse belongs to someone else. If it still held on to
        // the horse, the mount would vanish here.
        first.OnDestroyFBX();
        Assert.Equal(["FBX", "MOUNT"], VisibleModels());
    }

    [Fact]
    public void RidersMountWithALeapAndDismountInWater()
    {
        var player = AddPlayer();
        Advance();
        SampleFolk.Set(player, "ActivatedRide", Horse);
        player.LoadMount(immediately: false);
        // After 0.2 seconds the leap is still under way; after 1.8 in total the rider sits and the
        // flag is cleared.
        Advance(0.2);
        Assert.True(player.mReadyRide);
        Advance(1.6);
        Assert.Equal((RideState.Rided, false), (player.rideT, player.mReadyRide));
        // One step under water is enough to dismount, and the zero local position shows that no
        // offset from the saddle remains.
        player.mDynamicUnit!.underwater = true;
        Advance(0.02);
        Assert.Equal((RideState.Normal, Vector3.Zero), (player.rideT, player.mFBX!.LocalPosition));
        Assert.Equal(["FBX"], VisibleModels());
    }

    [Fact]
    public void RingsAndDropsShowInWaterOnlyAndOutliveTheModel()
    {
        var role = SampleRole.Enter();
        var player = AddPlayer();
        Advance();
        // Gives the role the unit of the visible player, and the player's frame events the role's
        // ident, so that the two act as one for the effect.
        role.mDynamicUnit = player.mDynamicUnit;
        player.frameEvt!.SetIdent(role.mstrIdent);
        Advance(0.3);
        var effect = EffectControl.GetEffectObj("EPublic_Water01")!;
        var parts = new List<ParticleSystem>();
        effect.GetComponentsBelow(parts);
        Assert.All(parts, static part => Assert.Equal(0, part.ParticleCount));
        player.mFBX!.Active = false;
        player.mFBX.Active = true;
        Advance(0.1);
        Assert.All(parts, static part => Assert.Equal(0, part.ParticleCount));
        player.mDynamicUnit!.underwater = true;
        Advance(0.1);
        Assert.All(parts, static part => Assert.NotEqual(0, part.ParticleCount));

        player.mFBX.DestroyNow();
        Assert.True(effect != null);
    }

    [Fact]
    public void DeadPlayersDismount()
    {
        var player = AddPlayer(("ActivatedRide", Horse));
        Advance();
        Assert.True(player.isOnMount);
        SampleFolk.Set(player, "Dead", 1);
        player.OnPropValueChanged(player.mDataObject!, "Dead", default!);
        Advance();
        Assert.Equal((true, false, RideState.Normal), (player.Dead, player.isOnMount, player.rideT));
    }

    [Fact]
    public void ACartMovesItsRiderWithTheSeat()
    {
        var cart = SampleFolk.AddNpc("Cart", "ox", CNpcObject.NpcType.ConvoyNpc, "ConvoyNpc", new(3, 0, 0));
        var rider = AddPlayer(("SeatOrder", 3));
        Advance();
        // The number in the name matches the rider's SeatOrder of 3. The seat is a child of the
        // cart's model, so it can be made only once that has loaded, and it is in place before
        // OnMount.
        var seat = new Node("RidePoint3", cart.mFBX) { LocalPosition = Vector3.UnitY };
        rider.mMountBehaviour = cart.mFBX!.AddComponent<HorseVanBehavior>();
        rider.OnMount(immediately: false);
        Advance(0.8);
        // Moves the cart once the rider is seated, then allows a single step: a rider who lagged
        // behind would miss the tolerance of 0.001.
        cart.mVisualTrans!.Position = new(5, 0, 5);
        Advance(0.02);
        Assert.Equal(RideState.Rided, rider.rideT);
        Assert.Equal(0, Vector3.Distance(seat.Position, rider.mFBX!.Position), 0.001f);

        rider.DownMountProcess(immediately: true);
        Advance(0.04);
        Assert.Equal((RideState.Normal, Vector3.Zero), (rider.rideT, rider.mFBX.LocalPosition));
    }

    [Fact]
    public void ACombinedModelFadesWithItsTexturesAndGetsItsMaterialBack()
    {
        var player = AddPlayer();
        Advance();
        var skin = Assert.Single(VisibleParts(player.mFBX));
        var original = skin.Material!;
        // Counts the calls instead of setting a flag, so a callback that runs twice fails the
        // test.
        int ended = 0;
        player.mFBX!.AddComponent<SetAlpha>().StartAlphaTween(SetAlpha.FadeType.FadeOut, [skin], needOverlay: false, () => ended++);
        Advance(0.6);
        Assert.InRange(skin.Material!.GetFloat("_Amount"), 0.3f, 0.55f);
        Assert.Same(original.GetTexture("_MainTex1"), skin.Material.GetTexture("_MainTex1"));
        Advance(1);
        Assert.Equal((1, false), (ended, player.mFBX.Active));
        Assert.Same(original, skin.Material);
    }

    /// <summary>A mount may disappear while it is still fading in.</summary>
    [Fact]
    public void FadingOutDuringAFadeInRestoresTheMaterial()
    {
        var player = AddPlayer();
        Advance();
        var skin = Assert.Single(VisibleParts(player.mFBX));
        var original = skin.Material!;
        var fade = player.mFBX!.AddComponent<SetAlpha>();
        // The material was read before the overlay was added. The fade-out interrupts the fade-in
        // after half a second and must end with that first material, not with one put there by the
        // overlay or by either fade.
        fade.AddOverlayEffect(needOverlay: true);
        fade.StartAlphaTween(SetAlpha.FadeType.FadeIn, [skin], needOverlay: true, null);
        Advance(0.5);
        fade.StartAlphaTween(SetAlpha.FadeType.FadeOut, [skin], needOverlay: false, null);
        Advance(2);
        Assert.Same(original, skin.Material);
    }

    /// <summary>
    /// A stride of 0.16 metres per 0.02 seconds is 8 metres per second, kept up for 3 seconds or 24
    /// metres. The other case is one jump of 400 metres, after which three steps must bring the
    /// mark within 4 metres.
    /// </summary>
    [Theory]
    [InlineData(0.16f, 150)] // trails behind a runner
    [InlineData(400, 1)] // follows immediately over a long distance
    public void TheMarkFollowsItsOwner(float stride, int steps)
    {
        var player = AddPlayer(("MarkerSkinID", "mark_fox"));
        Advance();
        var (root, mark) = (player.mVisualTrans!, player.moMark!);
        for (int i = 0; i < steps; i++)
        {
            root.Position += root.Forward * stride;
            World.Step(0.02);
        }

        Advance(0.04);
        Assert.InRange(Vector3.Distance(mark.Position, root.Position), 1, 4);

        // The player leaps and lands.
        float ground = root.Position.Y;
        // The arc starts on the ground at i = 0, peaks near 7 metres at about i = 37 and is back
        // on the ground at 75, while each step adds 0.2 metres forward. Checking inside the loop
        // catches a mark that strays only in mid-air.
        for (int i = 0; i <= 75; i++)
        {
            root.Position = (root.Position + (root.Forward * 0.2f)) with { Y = ground + (7 * MathF.Sin(i / 75f * MathF.PI)) };
            World.Step(0.02);
            Assert.InRange(Vector3.Distance(mark.Position, root.Position), 0.5f, 6);
            Assert.InRange(mark.Position.Y - player.mFBX!.FindRecursively("MarkNode")!.Position.Y, -0.7f, 1.7f);
        }
        Advance(8);
        // At rest the mark hovers 0.5 above MarkNode and 1.7 away from it horizontally; clearing Y
        // takes the height out of the second length.
        var offset = mark.Position - player.mFBX!.FindRecursively("MarkNode")!.Position;
        Assert.Equal(0.5f, offset.Y, 0.05f);
        Assert.Equal(1.7f, (offset with { Y = 0 }).Length(), 0.05f);
    }

    [Fact]
    public void AMissingClipDoesNotChangeThePose()
    {
        var player = AddPlayer();
        Advance();
        var animator = player.mAnimator!;
        // Keeps the layers and parameters but only the clips named IdleT0, so the sitting clip
        // isn't at hand and has to be found by career.
        animator.Controller = new AnimatorController
        {
            Layers = animator.Controller!.Layers,
            Parameters = animator.Controller.Parameters,
            Clips = animator.Controller.Clips.FindAll(clip => clip.Name == "IdleT0"),
        };
        float standingHeight = Height();

        player.job = 9;
        player.AnimatorStateChange((int)IdleType.SitLeader, -1);
        Advance();
        Assert.Equal(standingHeight, Height(), 0.03f);

        // The clip is in the folder of this career.
        player.job = 1;
        player.AnimatorStateChange((int)IdleType.SitLeader, -1);
        Advance();
        Assert.True(Height() < standingHeight - 0.3f);

        float Height() => player.mFBX!.FindRecursively("Bip001 Head")!.Position.Y;
    }
}
