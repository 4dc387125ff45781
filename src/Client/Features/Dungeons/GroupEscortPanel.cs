using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

/// <summary>An escort that a team rides together.</summary>
public sealed partial class GroupEscortPanel : PanelLogic
{
    public void ShowTeamInfo(int id, ValueList args, object? context) => Unbuilt.Here();
}
