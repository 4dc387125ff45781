using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>
/// A page of the guild's window. Some are for its officers alone. Whoever carries a treasure to a building is asked before he opens any
/// other page than those that lead there.
/// </summary>
public abstract class GuildPage : Page
{
    protected virtual bool IsForOfficers => false;

    protected virtual bool LeadsToBuildings => false;

    protected static GuildLife Guild => ObjectManager.mRole!.Get<GuildLife>();

    protected internal override bool MayOpen(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        if (IsForOfficers && !guild.IsOfficer)
        {
            GuildLife.Tell("GuildPositionLow");
            return false;
        }
        if (!guild.BTreatureBuild || LeadsToBuildings)
            return true;
        Ask(TextManager.GetString("GuildTreatureBuildTip3"), () =>
        {
            guild.BTreatureBuild = false;
            GuildPanel.Show((GuildPanel.SubUIType)Number);
        });
        return false;
    }

    protected static void Ask(string? question, Action then, Action? otherwise = null, string title = "UI_Tips") => SystemPrompt.ShowMsgBox(
        TextManager.GetUIString(title), question, PromptType.Style.CANCEL_OK, _ => then(), funCancel: _ => otherwise?.Invoke(),
        owner: UIManager.GetPanelScript<GuildPanel>());

    /// <summary>What closes a page that lies over the others.</summary>
    protected void BindClosing()
    {
        BindButton("CloseBG", Hide, ButtonAniType.none);
        BindButton("btnClose", Hide);
    }
}
