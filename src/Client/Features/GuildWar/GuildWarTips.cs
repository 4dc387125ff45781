using Orrin.Client.MainView;

namespace Orrin.Client.Features.GuildWar;

/// <summary>What the player hears of the auctions and the war of his guild.</summary>
public sealed class GuildWarTips : MainBlock
{
    protected internal override void OnInit() => InitGuildWarHelp();

    public void ShowAuctionTip(bool show) => Unbuilt.Here();

    public void ShowGuildWarTip(bool show) => Unbuilt.Here();

    /// <summary>The player was asked whether to attack the flags of other guilds.</summary>
    public bool flagAttackTip;

    /// <summary>What the player hears of the auctions and the war of his guild.</summary>
    private void InitGuildWarHelp()
    {
        BindButton(Need<Button>("GuildAuctionTip/TeamTipBtn"), () =>
        {
            if (Role is not { } role)
                return;
            if (role.Get<GuildWars>().isAuctionBeyond)
            {
                SystemPrompt.ShowMsgBox(role.Get<GuildWars>().txtAuctionBeyondTitle, role.Get<GuildWars>().txtAuctionBeyond, sureText: "GuildOKTipsSure");
                role.Get<GuildWars>().isAuctionBeyond = Need("GuildAuctionTip").Active = false;
            }
            else if (role.Get<GuildWars>().IsInPlunderAuctionTime() || role.Get<GuildWars>().IsInCityAuctionTime())
            {
                GuildWars.RequireWarStateToday(role.server_fresh_time);
                role.Get<GuildWars>().IsRequestAuctionState = true;
            }
            else
            {
                ShowAuctionTip(false);
                Tell("GuildAuctionTipTimeOut");
            }
        });
        BindButton(Need<Button>("GuildWarTip/TeamTipBtn"), () =>
        {
            if (Role is not { } role)
                return;
            GuildWars.RequireWarStateToday(role.server_fresh_time);
            role.Get<GuildWars>().IsRequestWarState = true;
        });
        BindButton(Need<Button>("GuildAuctionRequestTip/TeamTipBtn"), () =>
        {
            if (Role is { } role && (role.Get<GuildWars>().IsInPlunderAuctionTime() || role.Get<GuildWars>().IsInCityAuctionTime()))
            {
                role.Get<GuildWars>().AuctionRequestList();
                return;
            }

            Need("GuildAuctionRequestTip").Active = false;
            Tell("GuildWarRequestTipTimeOut");
        });
    }
}
