using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

/// <summary>An escort that a team rides together.</summary>
public sealed partial class GroupEscortPanel : PanelLogic
{
    public void ShowTeamInfo(ValueList args) => Unbuilt.Here();
}
