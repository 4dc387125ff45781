/*
 * Declares the panel for challenging an enemy; opening it calls Unbuilt.Here.
 */
namespace Orrin.Client.Features.Wanted;

/// <summary>Challenges an enemy.</summary>
public sealed class EnemyChallengePanel : PanelLogic
{
    protected override void OnOpen(params object?[] showParams) => Unbuilt.Here();
}
