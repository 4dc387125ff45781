/*
 * After SampleRole.Enter, opens the card of a sample player with five actions whose delegates are
 * empty, so that a click on one only closes the card.
 */
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Social;

/// <summary>The card of another player.</summary>
public sealed class SystemBtnListStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        string[] actions = ["Look", "Whisper", "Add as friend", "Block", "Duel"];
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(
            [.. actions.Select(static action => new SystemBtnItem(action, static () => { }))], new("Sun Yue", 44, "Willow Hall", 2, 2)));
    }
}
