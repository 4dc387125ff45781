using Orrin.Client.MainView;
using Orrin.Client.Movement.Leaps;

namespace Orrin.Client.Quests;

/// <summary>What a new player is taught.</summary>
public sealed class TeachingBlock : MainBlock
{
    /// <summary>Guides the player through a stage of a leap.</summary>
    public void ShowQGGuide(QinggongStage stage) => Unbuilt.Here();

    public void ShowShanbiBtn() => Unbuilt.Here();

    public void ShowYingJiSkill(CGameObject obj) => Unbuilt.Here();

    public void InitBattleGuide() => Unbuilt.Here();
}
