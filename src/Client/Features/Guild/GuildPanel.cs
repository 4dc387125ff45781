using Orrin.Client.Quests.Links;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Guild;

/// <summary>All about the player's guild. What it shows are pages of their own; some lie over the others.</summary>
public sealed class GuildPanel : FramePanel
{
    /// <summary>Who has no guild looks for one first.</summary>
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

    /// <summary>Who wants to join; the members lie below.</summary>
    public static void ShowApplicants() => UIManager.CreatePanel<GuildPanel>(static window =>
    {
        window.Pages!.Open((int)SubUIType.Member);
        window.Pages.Open((int)SubUIType.Apply);
    });

    /// <summary>Opens a page of the window that shows, and calls it.</summary>
    internal static void OpenPage<T>(Action<T>? call = null) where T : Page => UIManager.GetPanelScript<GuildPanel>()?.Pages?.Open(call);

    protected override void OnRole(CRoleObject role)
    {
        // He lost it while another window covered this one.
        if (UIManager.IsReturning && !role.IsJionGuild())
        {
            HideSelf();
            return;
        }
        GuildLife.OnLogicQueryGuildInfo();

        // Whoever has lost his guild has no more to do here. Who has found one gets its other pages.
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
