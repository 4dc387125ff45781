/*
 * Checks the models that windows show in a picture: how they load, replace each other, wear
 * clothes or a mount, turn, and disappear. Requests to CreateUIModel, CreateUIModels or
 * ModelLoader are finished while the world steps, so the tests call World.Step or Advance before
 * they look. Finished stages arrive through the callback in _created, and an info passed back as
 * lastInfo has its stage used again. The holder of an info ends it with DestroryAllModel, after
 * which visible models and top nodes must be as before.
 */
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

    private readonly List<UIModelInfo> _created = [];

    [Fact]
    public void ModelsAreReplacedOnOneStageAndLeaveNothingBehind()
    {
        var picture = CreatePicture();
        int roots = TopNodes().Count;
        CreateUIModel(Stage, picture, picture.Node, CreateModel("11"), callback: _created.Add);
        Advance();
        var info = Assert.Single(_created);
        var stage = info.oRoot;
        CreateUIModel(Stage, picture, picture.Node, CreateModel("21"), lastInfo: info, callback: _created.Add);
        // Sent before the world steps again, so this request overtakes the one for 21. Only one of
        // the two may call back, which makes 2 infos together with the first.
        CreateUIModel(Stage, picture, picture.Node, CreateModel("31", mark: "mark_fox"), lastInfo: info, callback: _created.Add);
        // A change of scene while the models load must not leave them without clothes.
        for (int i = 0; i < 30; i++)
        {
            World.Step(0.02);
            Instance.Get<CharacterCombineControl>()!.Clear();
        }

        Assert.Equal(2, _created.Count);
        Assert.Same(stage, info.oRoot);
        Assert.Same(info.rtexture, picture.Texture);
        Assert.Same(info.oModel, picture.Node.GetComponent<SpinWithMouse>()!.Target);
        Assert.Equal(2, VisibleModels().Length);
        Assert.Equal(stage!.Position.Y, info.markObj!.Position.Y, 2f);

        DestroryAllModel(info);
        Advance();
        Assert.Empty(VisibleModels());
        Assert.Equal(roots, TopNodes().Count);
    }

    [Fact]
    public void AWindowThatClosesEarlyGetsNoModelAndLeavesNoStage()
    {
        // Each round closes the window one frame later than the round before, starting with no
        // frame at all, until a model arrives in time. That covers the whole loading, however many
        // frames it takes.
        for (int frames = 0; _created.Count == 0; frames++)
        {
            var picture = CreatePicture();
            CreateUIModel(Stage, picture, null, CreateModel("11", mark: "mark_fox"), callback: _created.Add);
            for (int i = 0; i < frames; i++)
                World.Step(0.02);
            picture.Node.Destroy();
            // Infos delivered before the picture was destroyed are cleaned up by their holder.
            // After that the count must not grow through a late callback.
            int count = _created.Count;
            _created.ForEach(DestroryAllModel);
            Advance();
            Assert.Equal(count, _created.Count);
            Assert.Empty(VisibleModels());
            Assert.DoesNotContain(TopNodes(), root => root.Position.Y < -100);
        }
    }

    [Fact]
    public void SeveralModelsStandAtTheirPointsEvenIfOneIsMissing()
    {
        CreateUIModels(Stage, CreatePicture(), [CreateModel("11"), CreateModel("nobody"), CreateModel("22")], callback: _created.Add);
        Advance();
        var info = (UIModelsInfo)Assert.Single(_created);
        // The unknown model still leaves a visible FBX_2, so the third one keeps its own place.
        // Indexes in oModels start at 0 and flag points at 1, hence oModels[1] and flagPoint_2.
        Assert.Equal(["FBX_1", "FBX_2", "FBX_3"], VisibleModels());
        Assert.Equal(info.oRoot!.Find("flagPoint_2")!.Position, info.oModels[1]!.Position);
    }

    /// <summary>Members join a team one by one, maybe before the models of the earlier ones have loaded.</summary>
    [Fact]
    public void RepeatedRequestsForSeveralModelsUseOneStage()
    {
        foreach (int frames in (int[])[0, 1, 2, 5, 12, 30])
        {
            int roots = TopNodes().Count;
            var picture = CreatePicture();
            // Infos of the previous round belong to a destroyed stage and must not be passed as
            // lastInfo. Until a callback comes in this round, lastInfo is null.
            _created.Clear();
            for (int count = 1; count <= 3; count++)
            {
                CreateUIModels(Stage, picture, [.. Enumerable.Repeat(CreateModel("11"), count)], callback: _created.Add,
                    lastInfo: (UIModelsInfo?)_created.LastOrDefault());
                for (int i = 0; i < frames; i++)
                    World.Step(0.02);
            }
            Advance();
            Assert.Equal(["FBX_1", "FBX_2", "FBX_3"], VisibleModels());
            Assert.Same(_created[^1].rtexture, picture.Texture);
            // Destroying the newest info alone has to remove the whole stage. The roots were
            // counted before the picture existed, so the picture has to go as well.
            DestroryAllModel(_created[^1]);
            picture.Node.Destroy();
            Advance();
            Assert.Empty(VisibleModels());
            Assert.Equal(roots, TopNodes().Count);
        }
    }

    [Fact]
    public void AMountCanBePreviewedAndRemoved()
    {
        var request = new AssembleRoleForCustom { path = ResourceDefine.ObjectPath, strModel = "11", mountId = "MountSkin001" };
        ModelLoader.LoadModelForCustom(request, bCacheObject: false);
        Advance();
        Assert.True(request.fbxObj!.Position.Y > 0.3f);
        // Clearing the mount lowers the model from above 0.3 to exactly 0, and only the model
        // itself remains visible.
        request.mountObject = null;
        Advance();
        Assert.Equal(0, request.fbxObj.Position.Y);
        Assert.Single(VisibleModels());
    }

    [Fact]
    public void DraggingRotatesTheModel()
    {
        UIManager.CreatePanel<ModelTrialPanel>();
        Advance();
        var picture = NodeOf(nameof(ModelTrialPanel))!.FindChild("One/Picture")!;
        Drag(picture.Area!.ToScreen(picture.Area.Rect.Centre), 100);
        Assert.Equal(-70, YawOf(picture.GetComponent<SpinWithMouse>()!.Target!), 0.5f);
    }

    [Fact]
    public void AfterAPreviewTheRoleGetsItsOwnClothesBack()
    {
        var role = SampleRole.Enter();
        role.mVisualTrans = new Node("role");
        SampleFolk.Set(role, "Type", 2);
        ModelLoader.LoadModel(role.mVisualTrans, role, role.mDataObject);
        Advance();
        var combiner = role.mFBX!.GetComponent<CharacterCombineCustom>()!;
        // The name of the body material stands for the clothes: it must differ during the preview
        // and be this one again afterwards.
        var original = combiner.bodyMat!.Name;

        AssembleDefaultFashionsForEdit(true);
        AssembleFashionForEdit("Fashion001", RehandlePart.Body);
        ModelLoader.LoadFashion(role.mVisualTrans, role, role.mDataObject, null);
        Advance();
        Assert.NotEqual(original, combiner.bodyMat!.Name);
        Assert.Single(VisibleParts(role.mFBX), static drawn => drawn is SkinnedMeshRenderer);

        AssembleDefaultFashionsForEdit(false);
        Advance();
        Assert.Equal(original, combiner.bodyMat!.Name);
    }

    /// <summary>
    /// Twice 300 x 400 is 600 x 800, which is scaled by 0.9 to the height of 720 and gives 540 x
    /// 720. 4000 x 1 shrinks to 1280 x 0.32, whose height is raised to 1. A picture without a size
    /// gets that of the screen.
    /// </summary>
    [Theory]
    [InlineData(300, 400, 540, 720)]
    [InlineData(400, 200, 800, 400)]
    [InlineData(4000, 1, 1280, 1)]
    [InlineData(0, 0, 1280, 720)]
    public void PicturesHaveTwiceTheResolutionUpToThatOfTheScreen(float width, float height, int expectedWidth, int expectedHeight) =>
        Assert.Equal((expectedWidth, expectedHeight), GetPictureSize(width, height, 1280, 720));

    private static RoleModel CreateModel(string model, string mark = "") =>
        new() { modelId = model, path = ResourceDefine.ObjectPath, gender = 1, markId = mark };

    private static RawImage CreatePicture() => new Node("picture").AddComponent<RawImage>();

    /// <summary>
    /// Gives 0 for a model that faces along +Z and 90 along +X, within -180 to 180.
    /// </summary>
    private static float YawOf(Node model) => float.RadiansToDegrees(MathF.Atan2(model.Forward.X, model.Forward.Z));

    private void Drag(Vector2 from, float distance)
    {
        var to = from + new Vector2(distance, 0);
        foreach (var (kind, position) in new[] { (InputKind.MouseMove, from), (InputKind.ButtonDown, from),
            (InputKind.MouseMove, to), (InputKind.ButtonUp, to) })
        {
            World.Input.Add(new(kind) { Position = position });
            World.Step(0.02);
        }
    }

    private List<Node> TopNodes() => [.. World.TopNodes];
}
