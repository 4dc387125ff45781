using Orrin.Client.MainView;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The main window, null until the role is about to be ready.</summary>
    public PlayerMainPanel? mPlayerMainPanel;

    /// <summary>Allows or forbids leaps in this scene, and shows it on their button.</summary>
    public void CanUseQinggong(bool real) => Unbuilt.Here();

    /// <summary>Tells the server that the guide to leaping is over.</summary>
    public void GuideQingGongEnd() => Unbuilt.Here();

    /// <summary>Begins the show that teaches leaping.</summary>
    public void InitQGShow() => Unbuilt.Here();
}
