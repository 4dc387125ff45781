using Orrin.Client.Features.Character;

namespace Orrin.Client.Combat;

/// <summary>The tip of a bian stone.</summary>
public sealed partial class BianstoneTipPanel : PanelLogic
{
    [OpenWith]
    public void ShowStone(PackDataViewBaseItem item) => Unbuilt.Here();

    /// <summary>Puts the tip to the left, beside another window that stays usable.</summary>
    public void SetLeftHideBG() => Unbuilt.Here();
}
