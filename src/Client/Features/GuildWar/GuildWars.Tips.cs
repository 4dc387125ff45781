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

    /// <summary>Whom the guild fights today, and when.</summary>
    public void ShowGuildWarTip()
    {
        var kind = (WarKind)warTypeToday;
        string attackTime = GetPlunderStartTime(cityIdAttackPlunder),
            defenceTime = GetPlunderStartTime(cityIdAttackedPlunder), own = Text.Escape(Role.GuildName);
        string text = kind is WarKind.ChiefCities or WarKind.OtherCities ? TellWar(cityIdOccupy, isCityOccupyAttack, guildNameVs)
            : kind != WarKind.Plunder ? ""
            : (hasAttackHappen, hasAttackedHappen) switch
            {
                (true, true) => Fill("GuildPlunderWarTip1", own, Text.Escape(guildNamePlunderAttack), attackTime,
                    Text.Escape(guildNamePlunderAttacked), own, defenceTime),
                (true, false) => TellWar(cityIdAttackPlunder, attacks: true, guildNamePlunderAttack),
                (false, true) => TellWar(cityIdAttackedPlunder, attacks: false, guildNamePlunderAttacked),
                _ => "",
            };

        // It can have more than one of a kind on the same evening.
        int[] told = kind == WarKind.Plunder ? [cityIdAttackPlunder, cityIdAttackedPlunder] : [cityIdOccupy];
        if (text.Length > 0)
            text = string.Join('\n', OwnWars.Where(war => !told.Contains(war.cityId))
                .Select(war => war.guildPlunder == Role.GuildName
                    ? TellWar(war.cityId, attacks: true, war.guildPlundered)
                    : TellWar(war.cityId, attacks: false, war.guildPlunder))
                .Prepend(text));
        string line = kind == WarKind.Plunder ? hasAttackHappen ? Fill("PlunderTipGuildDetail", attackTime)
            : hasAttackedHappen ? Fill("PlunderTipGuildDetail", defenceTime)
            : ""
            : kind == WarKind.None ? "" : Fill("OccupyTipGuildDetail", GetOccupyStartTime(cityIdOccupy));
        if (text.Length == 0 || !Role.IsJionGuild())
        {
            Forget();
            return;
        }
        SystemPrompt.ShowMsgBox(TextManager.GetString("PlunderAuctionTipTitle"), text, PromptType.Style.OK, _ =>
        {
            ChatModule.SendToChannelBySystem(ChatType.Guild, line);
            Forget();
        }, funCancel: _ => Forget(), sureText: "GuildOKTipsSure");
    }

    private string TellWar(int city, bool attacks, string other)
    {
        (string us, string them) = (Text.Escape(Role.GuildName), Text.Escape(other));
        return (WarKind)warTypeToday != WarKind.Plunder
            ? Fill(attacks ? "GuildOccupyMainWarHelp" : "GuildOccupysubWarHelp",
                them, TextManager.GetString($"CityTypeName_{RowOf(city)?.IsChief}"), NameOf(city), GetOccupyStartTime(city))
            : attacks ? Fill("GuildPlunderWarTip2", us, them, GetPlunderStartTime(city))
            : Fill("GuildPlunderWarTip3", them, us, GetPlunderStartTime(city));
    }

    private static string Fill(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetString(key) ?? "", values);

    private void Forget() => hasAttackHappen = hasAttackedHappen = false;
}
