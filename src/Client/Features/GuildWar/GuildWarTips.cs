using Orrin.Client.MainView;

namespace Orrin.Client.Features.GuildWar;

/// <summary>What the player hears of the auctions and the war of his guild.</summary>
public sealed class GuildWarTips : MainBlock
{
    protected internal override void OnInit() => InitGuildWarHelp();

    /// <summary>Who has no guild never sees it.</summary>
    public void ShowAuctionTip(bool show)
    {
        if (!show || Role?.IsJionGuild() == true)
            Need("GuildAuctionTip").Active = show;
    }

    public void ShowGuildWarTip(bool show) => Need("GuildWarTip").Active = show;

    public void ShowAuctionRequestTip(bool show) => Need("GuildAuctionRequestTip").Active = show;

    public bool GetAuctionTipVisible() => Need("GuildAuctionTip").Active;

    public bool GetGuildWarTipVisible() => Need("GuildWarTip").Active;

    public bool GetAuctionRequestTipVisible() => Need("GuildAuctionRequestTip").Active;

    /// <summary>The player was asked whether to attack the flags of other guilds.</summary>
    public bool flagAttackTip;

    private void InitGuildWarHelp()
    {
        BindButton(Need<Button>("GuildAuctionTip/TeamTipBtn"), OnAuction);
        BindButton(Need<Button>("GuildWarTip/TeamTipBtn"), OnWar);
        BindButton(Need<Button>("GuildAuctionRequestTip/TeamTipBtn"), OnAuctionRequest);
    }

    private void OnAuction()
    {
        if (Role is not { } role)
            return;
        var wars = role.Get<GuildWars>();
        if (wars.isAuctionBeyond)
        {
            SystemPrompt.ShowMsgBox(wars.txtAuctionBeyondTitle, wars.txtAuctionBeyond, sureText: "GuildOKTipsSure");
            wars.isAuctionBeyond = Need("GuildAuctionTip").Active = false;
        }
        else if (IsAuctionOn(wars))
        {
            GuildWars.RequireWarStateToday(role.server_fresh_time);
            wars.IsRequestAuctionState = true;
        }
        else
        {
            ShowAuctionTip(false);
            Tell("GuildAuctionTipTimeOut");
        }
    }

    private void OnWar()
    {
        if (Role is not { } role)
            return;
        GuildWars.RequireWarStateToday(role.server_fresh_time);
        role.Get<GuildWars>().IsRequestWarState = true;
    }

    private void OnAuctionRequest()
    {
        if (Role?.Get<GuildWars>() is { } wars && IsAuctionOn(wars))
        {
            wars.AuctionRequestList();
            return;
        }

        Need("GuildAuctionRequestTip").Active = false;
        Tell("GuildWarRequestTipTimeOut");
    }

    private static bool IsAuctionOn(GuildWars wars) => wars.IsInPlunderAuctionTime() || wars.IsInCityAuctionTime();
}
