using Orrin.Client.App.Inspector;
using Orrin.Client.Features.Character.Stages;

namespace Orrin.Client.Reddot;

/// <summary>Shows the tree of red dots in the inspector, for a role with money and things to do.</summary>
public sealed class RedDotStage : PanelStage
{
    private const int RedDotPage = 5;

    protected override void Open()
    {
        SampleBag.Enter();
        RedPointTiperManager.Initialize();
        new Node("red dots").AddComponent<DotUpdater>();
        UIManager.CreatePanel<InspectorPanel>(true, RedDotPage);
    }

    private sealed class DotUpdater : Component
    {
        protected override void OnFrame() => RedPointTiperManager.MineUpdate();

        protected override void OnDestroyed() => RedPointTiperManager.Release();
    }
}
