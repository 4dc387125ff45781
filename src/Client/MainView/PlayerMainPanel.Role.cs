using Orrin.Client.Objects;

namespace Orrin.Client.MainView;

/// <summary>What the role's doings change in the window.</summary>
public partial class PlayerMainPanel
{
    /// <summary>Shows or hides all skill buttons.</summary>
    public void SetSkillBtnState(bool state) => Unbuilt.Here();

    public void ShowRideBtnState(bool riding) => Unbuilt.Here();

    /// <summary>Shows the buttons of an escort cart in place of the skills.</summary>
    public void SetBtnStateForEscort(bool real) => Unbuilt.Here();

    /// <summary>Offers those whom the player may have clicked; places may be empty.</summary>
    public void ShowSelectUI(CGameObject?[] objs) => Unbuilt.Here();

    public void HideSelectUI() => Unbuilt.Here();
}
