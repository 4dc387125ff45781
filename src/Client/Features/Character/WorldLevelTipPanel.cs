/*
 * Calls ShowDetail when the role's WorldLevel raises Changed; without a role, opening the panel
 * adds no listener.
 */
using Orrin.Client.Features.Growth;

namespace Orrin.Client.Features.Character;

/// <summary>What the world's level gives.</summary>
public sealed partial class WorldLevelTipPanel : PanelLogic
{
    public void ShowDetail() => Unbuilt.Here();

    protected override void OnOpen(params object?[] showParams) => ObjectManager.mRole?.Get<WorldLevel>().Changed.Add(this, _ => ShowDetail());
}
