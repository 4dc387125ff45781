using System.Linq;
using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Client.Units.Stages;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;
using static Orrin.Client.Units.ModelUIFactory;

namespace Orrin.Client.Tests.Models;

public sealed class PreviewTests : ModelFixture
{
    private const string Stage = "RenderTextureModel";

    private readonly List<UIModelInfo> _told = [];

    [Fact]
    public void BodiesChangeOnOneStageAndLeaveNothingBehind()
    {
        var picture = Picture();
        int roots = Tops().Count;
        CreateUIModel(Stage, picture, picture.Node, Look("11"), callback: _told.Add);
        Advance();
        var info = Assert.Single(_told);
        var stage = info.oRoot;
        CreateUIModel(Stage, picture, picture.Node, Look("21"), lastInfo: info, callback: _told.Add);
        CreateUIModel(Stage, picture, picture.Node, Look("31", mark: "mark_fox"), lastInfo: info, callback: _told.Add);
        // A change of scene in between doesn't keep it undressed.
        for (int i = 0; i < 30; i++)
        {
            World.Step(0.02);
            Instance.Get<CharacterCombineControl>()!.Clear();
        }

        Assert.Equal(2, _told.Count);
        Assert.Same(stage, info.oRoot);
        Assert.Same(info.rtexture, picture.Texture);
        Assert.Same(info.oModel, picture.Node.GetComponent<SpinWithMouse>()!.Target);
        Assert.Equal(2, VisibleModels().Length);
        Assert.Equal(stage!.Position.Y, info.markObj!.Position.Y, 2f);

        DestroryAllModel(info);
        Advance();
        Assert.Empty(VisibleModels());
        Assert.Equal(roots, Tops().Count);
    }

    [Fact]
    public void WindowThatClosesEarlyHearsNothingAndLeavesNoStage()
    {
        for (int frames = 0; _told.Count == 0; frames++)
        {
            var picture = Picture();
            CreateUIModel(Stage, picture, null, Look("11", mark: "mark_fox"), callback: _told.Add);
            for (int i = 0; i < frames; i++)
                World.Step(0.02);
            picture.Node.Destroy();
            int heard = _told.Count;
            _told.ForEach(DestroryAllModel);
            Advance();
            Assert.Equal(heard, _told.Count);
            Assert.Empty(VisibleModels());
            Assert.DoesNotContain(Tops(), root => root.Position.Y < -100);
        }
    }

    [Fact]
    public void SeveralStandAtTheirPointsEvenWhenOneIsMissing()
    {
        CreateUIModels(Stage, Picture(), [Look("11"), Look("nobody"), Look("22")], callback: _told.Add);
        Advance();
        var info = (UIModelsInfo)Assert.Single(_told);
        Assert.Equal(["FBX_1", "FBX_2", "FBX_3"], VisibleModels());
        Assert.Equal(info.oRoot!.Find("flagPoint_2")!.Position, info.oModels[1]!.Position);
    }

    /// <summary>Members of a team come one by one, each perhaps before the bodies of those before are there.</summary>
    [Fact]
    public void SeveralThatAreAskedForAnewLeaveOneStage()
    {
        foreach (int frames in (int[])[0, 1, 2, 5, 12, 30])
        {
            int roots = Tops().Count;
            var picture = Picture();
            _told.Clear();
            for (int count = 1; count <= 3; count++)
            {
                CreateUIModels(Stage, picture, [.. Enumerable.Repeat(Look("11"), count)], callback: _told.Add,
                    lastInfo: (UIModelsInfo?)_told.LastOrDefault());
                for (int i = 0; i < frames; i++)
                    World.Step(0.02);
            }
            Advance();
            Assert.Equal(["FBX_1", "FBX_2", "FBX_3"], VisibleModels());
            Assert.Same(_told[^1].rtexture, picture.Texture);
            DestroryAllModel(_told[^1]);
            picture.Node.Destroy();
            Advance();
            Assert.Empty(VisibleModels());
            Assert.Equal(roots, Tops().Count);
        }
    }

    [Fact]
    public void TriedMountComesAndGoes()
    {
        var request = new AssembleRoleForCustom { path = ResourceDefine.ObjectPath, strModel = "11", mountId = "MountSkin001" };
        ModelLoader.LoadModelForCustom(request, bCacheObject: false);
        Advance();
        Assert.True(request.fbxObj!.Position.Y > 0.3f);
        request.mountObject = null;
        Advance();
        Assert.Equal(0, request.fbxObj.Position.Y);
        Assert.Single(VisibleModels());
    }

    [Fact]
    public void DraggingTurnsTheBodyInItsWindow()
    {
        UIManager.CreatePanel<ModelTrialPanel>();
        Advance();
        var picture = NodeOf(nameof(ModelTrialPanel))!.FindChild("One/Picture")!;
        Drag(picture.Area!.ToScreen(picture.Area.Rect.Centre), 100);
        Assert.Equal(-70, YawOf(picture.GetComponent<SpinWithMouse>()!.Target!), 0.5f);
    }

    [Fact]
    public void RoleTriesClothesOnAndGetsItsOwnBack()
    {
        var role = SampleRole.Enter();
        role.mVisualTrans = new Node("role");
        SampleFolk.Set(role, "Type", 2);
        ModelLoader.LoadModel(role.mVisualTrans, role, role.mDataObject);
        Advance();
        var combiner = role.mFBX!.GetComponent<CharacterCombineCustom>()!;
        var own = combiner.bodyMat!.Name;

        AssembleDefaultFashionsForEdit(true);
        AssembleFashionForEdit("Fashion001", RehandlePart.Body);
        ModelLoader.LoadFashion(role.mVisualTrans, role, role.mDataObject, null);
        Advance();
        Assert.NotEqual(own, combiner.bodyMat!.Name);
        Assert.Single(VisibleParts(role.mFBX), static drawn => drawn is SkinnedMeshRenderer);

        AssembleDefaultFashionsForEdit(false);
        Advance();
        Assert.Equal(own, combiner.bodyMat!.Name);
    }

    [Theory]
    [InlineData(300, 400, 540, 720)]
    [InlineData(400, 200, 800, 400)]
    [InlineData(4000, 1, 1280, 1)]
    [InlineData(0, 0, 1280, 720)]
    public void PictureIsTwiceAsFineUpToTheScreen(float width, float height, int across, int upright) =>
        Assert.Equal((across, upright), GetPictureSize(width, height, 1280, 720));

    private static RoleModel Look(string model, string mark = "") =>
        new() { modelId = model, path = ResourceDefine.ObjectPath, gender = 1, markId = mark };

    private static RawImage Picture() => new Node("picture").AddComponent<RawImage>();

    private static float YawOf(Node body) => float.RadiansToDegrees(MathF.Atan2(body.Forward.X, body.Forward.Z));

    private void Drag(Vector2 from, float across)
    {
        var to = from + new Vector2(across, 0);
        foreach (var (kind, place) in new[] { (InputKind.MouseMove, from), (InputKind.ButtonDown, from),
            (InputKind.MouseMove, to), (InputKind.ButtonUp, to) })
        {
            World.Input.Add(new(kind) { Position = place });
            World.Step(0.02);
        }
    }

    private List<Node> Tops() => [.. World.TopNodes];
}
