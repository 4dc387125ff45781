namespace Orrin.Client.Features.Character;

/// <summary>Shows what the player has just gained.</summary>
public sealed partial class ItemPickPanel : PanelLogic
{
    public void AddItem(PackDataViewBaseItem item) => Unbuilt.Here();
}
