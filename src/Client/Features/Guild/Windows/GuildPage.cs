using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>
/// A page of the guild's window. Some are only for officers. While the player chooses a building for a treasure, a page that doesn't lead
/// to the buildings asks before it opens, since it cancels that choice.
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
            GuildLife.ShowNotice("GuildPositionLow");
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

    protected static void Ask(string? question, Action onConfirm, Action? onCancel = null, string title = "UI_Tips") =>
        SystemPrompt.ShowMsgBox(
            TextManager.GetUIString(title), question, PromptType.Style.CANCEL_OK, _ => onConfirm(), funCancel: _ => onCancel?.Invoke(),
            owner: UIManager.GetPanelScript<GuildPanel>());

    /// <summary>Binds the buttons that close a page on top of the others.</summary>
    protected void BindClosing()
    {
        BindButton("CloseBG", Hide, ButtonAniType.none);
        BindButton("btnClose", Hide);
    }
}
