namespace Orrin.Client.Features.Character;

/// <summary>Shows another player's role.</summary>
public sealed class ThirdRolePanel : PanelLogic
{
    public static void Show(string roleName) => Unbuilt.Here();
}
