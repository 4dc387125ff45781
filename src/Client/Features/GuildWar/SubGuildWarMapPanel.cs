/*
 * Shows a node for each city and fills it from the answers to requests. OnInit builds the nodes;
 * OnRole subscribes to GuildWars and both battles and calls RequestLists, which repeats while the
 * panel is open. A changed list or battle state leads through GeneratePlunderNationPart to
 * RequestCities, and Refresh draws each city's record as it arrives. IsOccupyAuctionWeekTimes
 * decides at each step between occupation and plunder. The details of a clicked city take a
 * separate way, from OnShowCityInfo to OnLogicShowCityInfo, tied together by _shownCity.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The cities of both nations with their owners, auctions and wars, and what the player can do there.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.WarMap, "GuildTabWar", Order = 9, TabName = "TabWarMap")]
public sealed partial class SubGuildWarMapPanel : GuildPage
{
    private const string RequestTimer = "GuildWarMapSummaries";

    /// <summary>
    /// The cities by ID, filled in OnInit. RequestCities asks just for these, and Refresh skips a
    /// city that isn't among them.
    /// </summary>
    private readonly Dictionary<int, Node> _id2CityUiDics = [];
    private int _shownCity;

    private static GuildWars Wars => ObjectManager.mRole!.Get<GuildWars>();

    protected override void OnInit()
    {
        foreach (var row in TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.GetAll() ?? [])
        {
            Node item = Need("City").Copy(Need(row.Nation == 1 ? "Rivers" : "Court"));
            (item.Name, item.Active) = ($"City{row.ID}", true);
            item.Find("Map")!.GetComponent<UISprite>()!.spriteName = row.spriteNormal;
            TextIn(item, "Name").Content = GuildWars.NameOf(row.ID);
            BindButton(item.GetComponent<Button>(), () => OnShowCityInfo(row), ButtonAniType.none);
            _id2CityUiDics[row.ID] = item;
        }
        BindButton("RuleBtn", () =>
        {
            Need("HelpPanel").Active = true;
            // Read on the click, so the text has the hours that the calendar holds then. The last
            // two values are the raid starts for nations 1 and 2.
            WarHours hours = GuildWars.Calendar.HoursOf(WarKind.OtherCities);
            BindTextFormat(Need<Text>("HelpText"), "GuildPlunderHelp_Text", $"{hours.Opens:HH:mm}", $"{hours.Closes:HH:mm}",
                $"{hours.Begins:HH:mm}", $"{hours.Ends:HH:mm}",
                GuildWars.Calendar.PlunderOf(1).Start, GuildWars.Calendar.PlunderOf(2).Start);
        });
        BindButton("HelpPanel", () => Need("HelpPanel").Active = false, ButtonAniType.none);
        BindButton("HelpBack", () => Need("HelpPanel").Active = false);
        BindButton("CityTip", () => Need("CityTip").Active = false, ButtonAniType.none);
        BindButton("TipClose", () => Need("CityTip").Active = false);
        // _shownCity is read on the click, so one binding serves whichever city is shown.
        BindButton("WarsBtn", () => GuildWars.OnLogicOccupyWarHistory(_shownCity));
        BindButton("RaidsBtn", () => GuildWars.OnLogicPlunderWarHistory(_shownCity));
    }

    protected override void OnRole(CRoleObject role)
    {
        Need("HelpPanel").Active = Need("CityTip").Active = false;
        var wars = role.Get<GuildWars>();
        wars.AuctionsChanged.Add(this, _ => GeneratePlunderNationPart());
        wars.CitiesChanged.Add(this, _ => GeneratePlunderNationPart());
        // This event brings the record of one city, which Refresh draws directly. Going through
        // GeneratePlunderNationPart instead would request the summaries of all cities again
        // whenever one arrives.
        wars.AuctionChanged.Add(this, Refresh);
        wars.CityDescribed.Add(this, city => OnLogicShowCityInfo(city));
        role.Get<Battles.AreaBattle>().StateChanged.Add(this, _ => GeneratePlunderNationPart());
        role.Get<Battles.PlunderBattle>().StateChanged.Add(this, _ => GeneratePlunderNationPart());
        RequestLists();
    }

    /// <summary>
    /// Drops a delayed request that is still waiting. The minute countdown isn't stopped here; its
    /// chain ends at its own check of IsOpened.
    /// </summary>
    protected override void OnHide() => TimerManager.Destroy(RequestTimer);

    /// <summary>Repeated every minute, since the possible actions depend on the time.</summary>
    private void RequestLists()
    {
        GuildWars.OnLogicQueryWarStartDate();
        GuildWars.RequireCityList();
        Wars.RequireUpdateWarList();
        if (Wars.IsOccupyAuctionWeekTimes())
            GuildWars.RequireOccupyList();
        else
            GuildWars.RefreshPlunderMap();
        // The countdown ends as the minute turns: at 12:34:50 it runs for 10 seconds, at 12:34:00
        // for 60. Its text ignores the seconds left and shows the clock.
        CountDown.Start(Need<Text>("Hour"), 60 - UtilTools.GetLocalDataTime().Second, static _ => $"{UtilTools.GetLocalDataTime():HH:mm}",
            () =>
            {
                if (IsOpened)
                    RequestLists();
            });
    }

    private static Text TextIn(Node node, string name) => node.FindChild(name)!.GetComponent<Text>()!;

    /// <summary>
    /// Several lists arrive at once, and each may change the cities. The delay requests the cities only once for all of them.
    /// </summary>
    private void GeneratePlunderNationPart() => TimerManager.AddDelayTimer(RequestTimer, 0.1, _ => RequestCities());

    private void RequestCities()
    {
        if (!IsOpened)
            return;
        // Asked once, so that the heading and the requests of one round agree even if the phase
        // changes meanwhile.
        bool isOccupation = Wars.IsOccupyAuctionWeekTimes();
        BindText("Heading", isOccupation ? "GuildWar_Occupy" : "GuildWar_Plunder");
        foreach (int city in _id2CityUiDics.Keys)
        {
            if (isOccupation)
                GuildWars.RequireOccupyCitySummary(city);
            else
                GuildWars.RequireAuctionSummary(city);
        }
    }

    private void Refresh(CityAuctionInfo city)
    {
        if (!IsOpened || GuildWars.RowOf(city.cityId) is not { } row || !_id2CityUiDics.TryGetValue(city.cityId, out var item))
            return;
        // A record must fit the current phase. A plunder record that arrives after the change to
        // occupation is dropped, or it would overwrite the city with texts of the old phase.
        if (city is CCityOccupyInfoData occupied && Wars.IsOccupyAuctionWeekTimes())
            RefreshOccupyInfo(occupied, row, item);
        else if (city is CCityPlunderData plundered && !Wars.IsOccupyAuctionWeekTimes())
            RefreshPlunderInfo(plundered, row, item);
    }

    private void RefreshOccupyInfo(CCityOccupyInfoData city, PlunderRegionBound row, Node item)
    {
        ShowOwner(city, row, item);
        TextIn(item, "Title").Content = AwardManager.GetMiBaoPlunderAllInfo(city.idItem,
            out int type, out int count, out int max, out int rate)
            ? Fill("CityAuctionPanel_AreaAuctionTitle", $"{city.guildRich:N0}", TreasureOf(type), count, max, rate)
            : Fill("CityAuctionPanel_AreaNoAuctionTitle", city.guildStrength);
    }

    private void RefreshPlunderInfo(CCityPlunderData city, PlunderRegionBound row, Node item)
    {
        ShowOwner(city, row, item);
        int week = GuildWars.Calendar.Plunder.AuctionCountWeek;
        TextIn(item, "Title").Content = AwardManager.GetMiBaoPlunderInfo(city.idItem, out int type, out int count)
            ? Fill("CityAuctionPanel_PlunderAuctionTitle", $"{city.numMoneyCanPlunder:N0}", TreasureOf(type),
                count, city.numRestCanPlunder, week)
            : Fill("CityAuctionPanel_PlunderNoAuctionTitle", $"{city.numMoneyCanPlunder:N0}", city.numRestCanPlunder, week);
    }

    private void ShowOwner(CityAuctionInfo city, PlunderRegionBound row, Node item)
    {
        bool isHeld = city.guildOwn.Length > 0;
        TextIn(item, "Level").Content = isHeld ? Fill("PlunderCityTypeLevel", city.cityLevel) : "";
        TextIn(item, "Owner").Content = isHeld
            ? Fill($"PlunderCityType_{row.IsChief}", Text.Escape(city.guildOwn))
            : TextManager.GetUIString($"PlunderNoCityType_{row.IsChief}");
        // Only these two record types may get here; a third one would fail in the cast.
        var status = city is CCityOccupyInfoData occupied
            ? CityInfoInOccupyMap(row, occupied)
            : CityInfoInPlunderMap(row, (CCityPlunderData)city);
        // IsOurs alone isn't enough: before the auction opens, the status is State_0 with IsOurs
        // false, even for a city that the player's guild owns.
        item.Find("Own")!.Active = status.IsOurs || IsMine(city.guildOwn);
        TextIn(item, "State").Content = status.State;
        TextIn(item, "ActionText").Content = status.Button;
        item.FindChild("Open")!.Active = status.IsOpen;
        BindButton(item.FindChild("Action")!.GetComponent<Button>(), status.Act ?? (() => OnShowCityInfo(row)));
    }

    internal static string TreasureOf(int type) => TextManager.GetUIString($"GuildTeasureName{type}") ?? "";

    private static string Fill(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetUIString(key), values);

    private void OnShowCityInfo(PlunderRegionBound row)
    {
        // Set before the request, since OnLogicShowCityInfo compares the answer with it. The name
        // and the office are filled in at once, while the owner and the treasure wait for that
        // answer.
        _shownCity = row.ID;
        Need("CityTip").Active = true;
        Need<Text>("TipName").Content = GuildWars.NameOf(row.ID);
        Need<Text>("TipOffice").Content = TextManager.GetUIString(GuildWars.PricesOf(row.ID)?.officeName) ?? "";
        GuildWars.RequireCityInfo(row.ID);
    }

    private void OnLogicShowCityInfo(CCityGuildInfoData city)
    {
        // After quick clicks on cities 3 and 5, a late answer for 3 is dropped, so its owner
        // doesn't appear under the name of 5.
        if (city.cityId != _shownCity)
            return;
        // If this is false, the out values are not used: the tip shows the text for none, a count
        // of 0 and an output of 0.
        bool hasTreasure = AwardManager.GetMiBaoPlunderAllInfo(city.idItem, out int type, out int count, out int max, out int rate);
        Need<Text>("TipOwner").Content = city.guildOwn.Length > 0
            ? Text.Escape(city.guildOwn)
            : TextManager.GetUIString("CityAuctionPanel_None");
        Need<Text>("TipTreasure").Content = hasTreasure ? TreasureOf(type) : TextManager.GetUIString("CityAuctionPanel_None");
        Need<Text>("TipCount").Content = hasTreasure ? UtilTools.FormatWith("{0}/{1}", count, max) : "0";
        Need<Text>("TipOutput").Content = $"{(hasTreasure ? rate : 0)}";
    }
}
