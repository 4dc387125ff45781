using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>Makes better things out of several plain ones.</summary>
public sealed class ComposePanel : PanelLogic
{
    /// <summary>Shows a thing first.</summary>
    public void ShowFirst(PackDataViewBaseItem item) => Unbuilt.Here();
}
