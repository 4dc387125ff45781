using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;

namespace Orrin.Client.Features.GuildWar;

// The buttons for today's auction and today's war, and what they show.
public sealed partial class GuildWars
{
    private bool IsOfficer => Role.miGuildPosition is 0 or 1;

    /// <summary>Shows the button while today's auction is running. If it is already visible, the details replace it.</summary>
    public void ShowAuctionTipButton()
    {
        if (PlayerMainPanel.Get<GuildWarTips>() is not { } tips)
            return;
        bool isOn = auctionTypeToday != (int)WarKind.None && auctionstate == 1;
        if (isOn && tips.GetAuctionTipVisible())
            ShowAuctionTip();
        else if (!isOn && tips.GetAuctionTipVisible())
            Tip("GuildAuctionTipTimeOut");
        else if (isOn)
        {
            tips.ShowAuctionTip(true);
            return;
        }
        tips.ShowAuctionTip(false);
    }

    /// <summary>
    /// Shows the button while one of today's wars is undecided and no auction is running. If it is already visible, the details replace it.
    /// </summary>
    public void ShowWarTip()
    {
        if (PlayerMainPanel.Get<GuildWarTips>() is not { } tips)
            return;
        bool isOn = warTypeToday != (int)WarKind.None && warstate == 0, wasVisible = tips.GetGuildWarTipVisible();
        if (!isOn && wasVisible)
            Tip("GuildWarTipTimeOut");
        tips.ShowGuildWarTip(isOn && !wasVisible);
        if (isOn && wasVisible)
            ShowGuildWarTip();
    }

    /// <summary>
    /// Lists the cities for which guilds of the player's nation can bid. Officers can open the war map, other members ask the officers to
    /// bid.
    /// </summary>
    public void ShowAuctionTip()
    {
        var kind = (WarKind)auctionTypeToday;
        if (kind == WarKind.None || !Role.IsJionGuild())
            return;
        string cities = "";
        foreach (var city in TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.GetAll() ?? [])
        {
            if (kind == WarKind.Plunder
                ? city.Nation == Role.Nation || cityGuildInfoList.Exists(owner => owner.cityId == city.ID && owner.guildOwn.Length == 0)
                : city.Nation != Role.Nation || city.IsChief == 1 != (kind == WarKind.ChiefCities))
                continue;
            string entry = Fill("AuctionTipCityContent", TextManager.GetString($"CityTypeName_{city.IsChief}"), NameOf(city.ID));
            cities = cities.Length == 0 ? entry : Fill("AuctionTipCity", cities, entry);
        }
        string text = Fill(kind == WarKind.Plunder ? "GuildTipsJoinAuctionPlunder" : "GuildTipsJoinAuctionOccupy", cities);
        SystemPrompt.ShowMsgBox(TextManager.GetString("GuildAuctionHelpTitle"), text, PromptType.Style.CANCEL_OK, _ =>
        {
            if (IsOfficer)
            {
                EnterBattleAuction();
                return;
            }
            OnLogicQueryAuctionPetition();
            ChatModule.CurChatChannel = ChatType.Guild;
            ChatModule.SendMessage(text, specialSend: true);
        }, sureText: IsOfficer ? "GuildTipsSure" : "GuildTipsCommonSure");
    }

    /// <summary>Shows the opponents and times of the guild's remaining wars of today.</summary>
    public void ShowGuildWarTip()
    {
        CCityPlunderHistoryData[] wars = [.. OwnWars.OrderByDescending(IsAttacker)];
        if (wars.Length == 0)
            return;
        string text = wars is [{ warType: 1 }, { warType: 1 }]
            ? Fill("GuildPlunderWarTip1", [.. wars.SelectMany(DescribeRaid)])
            : string.Join('\n', wars.Select(Describe));
        string line = Fill(wars[0].warType == 1 ? "PlunderTipGuildDetail" : "OccupyTipGuildDetail", StartOf(wars[0]));
        SystemPrompt.ShowMsgBox(TextManager.GetString("PlunderAuctionTipTitle"), text, PromptType.Style.OK,
            _ => ChatModule.SendToChannelBySystem(ChatType.Guild, line), sureText: "GuildOKTipsSure");
    }

    private bool IsAttacker(CCityPlunderHistoryData war) => war.guildPlunder == Role.GuildName;

    private static string StartOf(CCityPlunderHistoryData war) =>
        war.warType == 1 ? GetPlunderStartTime(war.cityId) : GetOccupyStartTime(war.cityId);

    private static object?[] DescribeRaid(CCityPlunderHistoryData war) =>
        [Text.Escape(war.guildPlunder), Text.Escape(war.guildPlundered), StartOf(war)];

    private string Describe(CCityPlunderHistoryData war) => war.warType == 1
        ? Fill(IsAttacker(war) ? "GuildPlunderWarTip2" : "GuildPlunderWarTip3", DescribeRaid(war))
        : Fill(IsAttacker(war) ? "GuildOccupyMainWarHelp" : "GuildOccupysubWarHelp",
            Text.Escape(IsAttacker(war) ? war.guildPlundered : war.guildPlunder),
            TextManager.GetString($"CityTypeName_{RowOf(war.cityId)?.IsChief}"), NameOf(war.cityId), StartOf(war));

    private static string Fill(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetString(key) ?? "", values);
}
