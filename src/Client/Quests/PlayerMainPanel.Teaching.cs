using Orrin.Client.Movement.Leaps;

namespace Orrin.Client.MainView;

// What a new player is taught.
public partial class PlayerMainPanel
{
    /// <summary>Guides the player through a stage of a leap.</summary>
    public void ShowQGGuide(QinggongStage stage) => Unbuilt.Here();

    public void ShowShanbiBtn() => Unbuilt.Here();

    public void ShowYingJiSkill(CGameObject obj) => Unbuilt.Here();
}
