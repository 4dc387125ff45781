namespace Orrin.Client.MainView;

// What battles put in the place of quests and buttons.
public partial class PlayerMainPanel
{
    private void ShowBattlePart(bool shown) => Unbuilt.Here();

    private void CloseBattleParts() => Unbuilt.Here();

    private void CloseAsuraBattle() => Unbuilt.Here();
}
