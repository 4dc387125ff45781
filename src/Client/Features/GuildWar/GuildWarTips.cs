using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The main window's buttons for the auctions and wars of the player's guild.</summary>
public sealed class GuildWarTips : MainBlock
{
    /// <summary>The player was asked whether to attack the flags of other guilds.</summary>
    public bool flagAttackTip;

    /// <summary>The player has clicked the button and waits for the list, which also comes without a click.</summary>
    private bool _awaitsPetitions;

    private static GuildWars? Wars => Role?.Get<GuildWars>();

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("GuildAuctionTip/TeamTipBtn"), OnAuction);
        BindButton(Need<Button>("GuildWarTip/TeamTipBtn"), OnWar);
        BindButton(Need<Button>("GuildAuctionRequestTip/TeamTipBtn"), OnAuctionRequest);
    }

    /// <summary>Leaving the guild hides the buttons.</summary>
    protected internal override void OnReady(CRoleObject role) => Observe(role, ObjPropDefine.PropGuildName, () =>
    {
        if (role.IsJionGuild())
            return;
        GuildWars.ClearOutbid();
        ShowAuctionTip(false);
        ShowGuildWarTip(false);
        ShowAuctionRequestTip(false);
    });

    /// <summary>Only members of a guild have this button.</summary>
    public void ShowAuctionTip(bool show) => Need("GuildAuctionTip").Active = show && Role?.IsJionGuild() == true;

    /// <summary>The end of an auction also hides the requests for a bid.</summary>
    public void ShowAuctionState(bool isBidding)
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

    /// <summary>Shows the button if members have asked for a bid, or the list itself if the player has clicked the button.</summary>
    public void ShowPetitions(GuildWars wars)
    {
        bool wasClicked = _awaitsPetitions, isAny = wars.isHaveAuctionRequired();
        _awaitsPetitions = false;
        ShowAuctionRequestTip(isAny && !wasClicked);
        if (!isAny && wasClicked)
            ShowTipText("GuildWarRequestTipTimeOut");
        else if (isAny && wasClicked)
            AuctionRequestPanel.Show(wars.auctionTypeToday, wars.m_listPlayerAuctionRequestData);
    }

    private void OnAuction()
    {
        if (Wars is not { } wars)
            return;
        if (GuildWars.isAuctionBeyond)
        {
            SystemPrompt.ShowMsgBox(GuildWars.txtAuctionBeyondTitle, GuildWars.txtAuctionBeyond, sureText: "GuildOKTipsSure");
            GuildWars.ClearOutbid();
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
            ShowTipText("GuildAuctionTipTimeOut");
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
            _awaitsPetitions = true;
            wars.AuctionRequestList();
            return;
        }
        ShowAuctionRequestTip(false);
        ShowTipText("GuildWarRequestTipTimeOut");
    }

    private static bool IsAuctionOn(GuildWars wars) => wars.IsInPlunderAuctionTime() || wars.IsInCityAuctionTime();
}
