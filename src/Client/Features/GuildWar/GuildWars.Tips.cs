using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;

namespace Orrin.Client.Features.GuildWar;

// What the buttons at the lower edge tell of today's auction and of today's war.
public sealed partial class GuildWars
{
    private bool IsOfficer => Role.miGuildPosition is 0 or 1;

    /// <summary>Shows the button while today's auction runs; asked again, what it is about.</summary>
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

    /// <summary>Shows the button while the player's guild has a war today; asked again, against whom.</summary>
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

    /// <summary>Which cities are auctioned: in a free one there is nobody to plunder. Officers go there, others can ask them to.</summary>
    public void ShowAuctionTip()
    {
        var kind = (WarKind)auctionTypeToday;
        if (kind == WarKind.None || !Role.IsJionGuild())
            return;
        string cities = "";
        foreach (var city in TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.GetAll() ?? [])
        {
            if (kind == WarKind.Plunder
                ? city.Nation == Role.Nation || cityGuildInfoList.Exists(one => one.cityId == city.ID && one.guildOwn.Length == 0)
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

    /// <summary>Whom the guild still fights today, and when.</summary>
    public void ShowGuildWarTip()
    {
        CCityPlunderHistoryData[] wars = [.. OwnWars.OrderByDescending(Attacks)];
        if (wars.Length == 0)
            return;
        string text = wars is [{ warType: 1 }, { warType: 1 }]
            ? Fill("GuildPlunderWarTip1", [.. wars.SelectMany(DescribeRaid)])
            : string.Join('\n', wars.Select(Describe));
        string line = Fill(wars[0].warType == 1 ? "PlunderTipGuildDetail" : "OccupyTipGuildDetail", StartOf(wars[0]));
        SystemPrompt.ShowMsgBox(TextManager.GetString("PlunderAuctionTipTitle"), text, PromptType.Style.OK,
            _ => ChatModule.SendToChannelBySystem(ChatType.Guild, line), sureText: "GuildOKTipsSure");
    }

    private bool Attacks(CCityPlunderHistoryData war) => war.guildPlunder == Role.GuildName;

    private static string StartOf(CCityPlunderHistoryData war) =>
        war.warType == 1 ? GetPlunderStartTime(war.cityId) : GetOccupyStartTime(war.cityId);

    private static object?[] DescribeRaid(CCityPlunderHistoryData war) =>
        [Text.Escape(war.guildPlunder), Text.Escape(war.guildPlundered), StartOf(war)];

    private string Describe(CCityPlunderHistoryData war) => war.warType == 1
        ? Fill(Attacks(war) ? "GuildPlunderWarTip2" : "GuildPlunderWarTip3", DescribeRaid(war))
        : Fill(Attacks(war) ? "GuildOccupyMainWarHelp" : "GuildOccupysubWarHelp",
            Text.Escape(Attacks(war) ? war.guildPlundered : war.guildPlunder),
            TextManager.GetString($"CityTypeName_{RowOf(war.cityId)?.IsChief}"), NameOf(war.cityId), StartOf(war));

    private static string Fill(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetString(key) ?? "", values);
}
