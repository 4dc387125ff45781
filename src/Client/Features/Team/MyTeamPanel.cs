using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>The player's own team.</summary>
public sealed partial class MyTeamPanel : PanelLogic
{
    public void ShowTeamInfo(ValueList args) => Unbuilt.Here();
}
