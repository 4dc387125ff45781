namespace Orrin.Client.Features.Character.Stages;

/// <summary>The character window on one of its pages.</summary>
public sealed class CharacterMainPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.PropertyTab));
    }
}

public sealed class BagPageStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.BagTab));
    }
}

public sealed class AttributeListStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.InfoTab));
    }
}
