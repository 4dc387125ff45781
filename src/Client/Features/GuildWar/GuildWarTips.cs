using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>What the player hears of the auctions and the war of his guild.</summary>
public sealed class GuildWarTips : MainBlock
{
    /// <summary>The player was asked whether to attack the flags of other guilds.</summary>
    public bool flagAttackTip;

    /// <summary>He has pressed the button, and waits for the list. The server also tells it unasked.</summary>
    private bool _asksForPetitions;

    private static GuildWars? Wars => Role?.Get<GuildWars>();

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("GuildAuctionTip/TeamTipBtn"), OnAuction);
        BindButton(Need<Button>("GuildWarTip/TeamTipBtn"), OnWar);
        BindButton(Need<Button>("GuildAuctionRequestTip/TeamTipBtn"), OnAuctionRequest);
    }

    /// <summary>Whoever has left his guild hears no more of it.</summary>
    protected internal override void OnReady(CRoleObject role) => Follow(role, ObjPropDefine.PropGuildName, () =>
    {
        if (role.IsJionGuild())
            return;
        GuildWars.ForgetOutbid();
        ShowAuctionTip(false);
        ShowGuildWarTip(false);
        ShowAuctionRequestTip(false);
    });

    /// <summary>Only members of a guild hear of auctions.</summary>
    public void ShowAuctionTip(bool show) => Need("GuildAuctionTip").Active = show && Role?.IsJionGuild() == true;

    /// <summary>Once nobody can bid any more, nobody needs to be told.</summary>
    public void ShowHours(bool isBidding)
    {
        ShowAuctionTip(isBidding);
        if (!isBidding)
            ShowAuctionRequestTip(false);
    }

    public void ShowGuildWarTip(bool show) => Need("GuildWarTip").Active = show;

    public void ShowAuctionRequestTip(bool show) => Need("GuildAuctionRequestTip").Active = show;

    public bool GetAuctionTipVisible() => Need("GuildAuctionTip").Active;

    public bool GetGuildWarTipVisible() => Need("GuildWarTip").Active;

    public bool GetAuctionRequestTipVisible() => Need("GuildAuctionRequestTip").Active;

    /// <summary>The server has told who wants the guild to bid: the button comes first, and once it was pressed, the window.</summary>
    public void ShowPetitions(GuildWars wars)
    {
        bool isAsked = _asksForPetitions, isAny = wars.isHaveAuctionRequired();
        _asksForPetitions = false;
        ShowAuctionRequestTip(isAny && !isAsked);
        if (!isAny && isAsked)
            Tell("GuildWarRequestTipTimeOut");
        else if (isAny && isAsked)
            AuctionRequestPanel.Show(wars.auctionTypeToday, wars.m_listPlayerAuctionRequestData);
    }

    private void OnAuction()
    {
        if (Wars is not { } wars)
            return;
        if (GuildWars.isAuctionBeyond)
        {
            SystemPrompt.ShowMsgBox(GuildWars.txtAuctionBeyondTitle, GuildWars.txtAuctionBeyond, sureText: "GuildOKTipsSure");
            GuildWars.ForgetOutbid();
            ShowAuctionTip(false);
        }
        else if (IsAuctionOn(wars))
        {
            wars.IsRequestAuctionState = true;
            GuildWars.RequireCityList();
            GuildWars.RequireWarStateToday(Role!.server_fresh_time);
        }
        else
        {
            ShowAuctionTip(false);
            Tell("GuildAuctionTipTimeOut");
        }
    }

    private static void OnWar()
    {
        if (Wars is not { } wars)
            return;
        wars.IsRequestWarState = true;
        GuildWars.RequireWarStateToday(Role!.server_fresh_time);
    }

    private void OnAuctionRequest()
    {
        if (Wars is { } wars && IsAuctionOn(wars))
        {
            _asksForPetitions = true;
            wars.AuctionRequestList();
            return;
        }
        ShowAuctionRequestTip(false);
        Tell("GuildWarRequestTipTimeOut");
    }

    private static bool IsAuctionOn(GuildWars wars) => wars.IsInPlunderAuctionTime() || wars.IsInCityAuctionTime();
}
