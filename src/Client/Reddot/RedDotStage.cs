using Orrin.Client.App.Inspector;
using Orrin.Client.Features.Character.Stages;

namespace Orrin.Client.Reddot;

/// <summary>The tree of red dots, as developers see it, for a role with a full purse and things to do.</summary>
public sealed class RedDotStage : PanelStage
{
    private const int Page = 5;

    protected override void Open()
    {
        SampleBag.Enter();
        RedPointTiperManager.Initialize();
        new Node("red dots").AddComponent<Looking>();
        UIManager.CreatePanel<InspectorPanel>(true, Page);
    }

    private sealed class Looking : Component
    {
        protected override void OnFrame() => RedPointTiperManager.MineUpdate();

        protected override void OnDestroyed() => RedPointTiperManager.Release();
    }
}
