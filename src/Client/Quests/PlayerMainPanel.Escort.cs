namespace Orrin.Client.MainView;

// Carts and prisoners that the role leads.
public partial class PlayerMainPanel
{
    /// <summary>Shows the buttons of an escort cart in place of the skills.</summary>
    public void SetBtnStateForEscort(bool real) => Unbuilt.Here();

    /// <summary>Shows what can be done on an escort cart.</summary>
    public void SetEscortSkillState(bool isShown, bool isLeader) => Unbuilt.Here();

    private void InitEscoetBtns() => Unbuilt.Here();

    private void InitKidnapBtn() => Unbuilt.Here();
}
