using Orrin.Client.Quests.Links;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Guild;

/// <summary>The window of the player's guild. Its content is in separate pages, some of which open on top of the others.</summary>
public sealed class GuildPanel : FramePanel
{
    /// <summary>A player without a guild gets the list of guilds instead.</summary>
    public static readonly LinkTarget Links = new(nameof(GuildPanel), static link =>
    {
        if (ObjectManager.mRole?.IsJionGuild() == true)
            Open<GuildPanel>(link.Numbers);
        else
            UIManager.CreatePanel<GuildListPanel>();
    });

    public enum SubUIType
    {
        Main = 0,
        Log = 1,
        Member = 2,
        Apply = 3,
        SKill = 4,
        Shop = 5,
        ShopSelect = 6,
        Donate = 7,
        Salary = 8,
        ApplySet = 9,
        Treature = 10,
        WarMap = 11,
        Help = 12,
        BuildInfo = 13,
        Bonu = 14,
        ActivityAndWelfare = 15,
        BonuList = 16,

        /// <summary>The other half of the page about activities and welfare.</summary>
        Welfare = 17,
    }

    public static void Show(SubUIType page = SubUIType.Main) => Open<GuildPanel>((int)page);

    /// <summary>Opens the list of applicants on top of the list of members.</summary>
    public static void ShowApplicants() => UIManager.CreatePanel<GuildPanel>(static window =>
    {
        window.Pages!.Open((int)SubUIType.Member);
        window.Pages.Open((int)SubUIType.Apply);
    });

    /// <summary>Opens a page of the open window, and passes it to the action.</summary>
    internal static void OpenPage<T>(Action<T>? action = null) where T : Page =>
        UIManager.GetPanelScript<GuildPanel>()?.Pages?.Open(action);

    protected override void OnRole(CRoleObject role)
    {
        // A player without a guild doesn't return to this window when the one above it closes.
        if (UIManager.IsReopening && !role.IsJionGuild())
        {
            HideSelf();
            return;
        }
        GuildLife.OnLogicQueryGuildInfo();

        // When the player loses the guild, the window closes. When the player joins one, the window gets more pages.
        role.Changes(ObjPropDefine.PropGuildName).Add(this, _ =>
        {
            if (IsShow() && ObjectManager.mRole?.IsJionGuild() == false)
                HideSelf();
            else
                Pages!.Refresh();
        });
    }

    protected override void OnFrame()
    {
        var dots = RedPointTiperManager.GetRedPointTipper(Kind.GuildRedPointTipper);
        Pages!.SetDot((int)SubUIType.Member, dots?.GetChild<GuildApplyRedPointTipper>(2)?.ShowRed == true);
        Pages!.SetDot((int)SubUIType.Welfare, dots?.GetChild<GuildNDRedPointTipper>(0)?.ShowRed == true
            || dots?.GetChild<GuildWelfareRedPointTipper>(1)?.ShowRed == true);
    }

    protected override void OnHide()
    {
        if (ObjectManager.mRole is { } role)
            role.Get<GuildLife>().BTreatureBuild = false;
    }
}
