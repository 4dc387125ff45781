namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Shows or hides one of the two notices of the main window that somebody took revenge.</summary>
    /// <param name="index">1 or 2.</param>
    public void SetMainpanelTip(int index, bool shown) => Unbuilt.Here();
}
