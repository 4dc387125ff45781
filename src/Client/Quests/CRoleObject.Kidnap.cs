using Orrin.Client.MainView;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>With a hostage on its shoulder, the role neither fights nor rides.</summary>
    protected override void OnPropKidnapResChange(string propName)
    {
        bool was = bKidnap;
        base.OnPropKidnapResChange(propName);
        if (bKidnap != was)
            UIManager.GetPanelScript<PlayerMainPanel>()?.SetBtnStateForKidnap(bKidnap);
    }
}
