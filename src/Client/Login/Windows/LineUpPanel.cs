using Orrin.Client.Ui;

namespace Orrin.Client.Login;

/// <summary>Shows the player's place in the queue before a full server.</summary>
public sealed partial class LineUpPanel : PanelLogic
{
    public void RefreshQuene(int queneCount) => Unbuilt.Here();
}
