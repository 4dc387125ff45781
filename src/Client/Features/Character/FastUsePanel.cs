namespace Orrin.Client.Features.Character;

/// <summary>Offers what in the bag could be used at once.</summary>
public sealed partial class FastUsePanel : PanelLogic
{
    /// <summary>The offers have changed.</summary>
    public void RefreshPackInfoDic() => Unbuilt.Here();
}
