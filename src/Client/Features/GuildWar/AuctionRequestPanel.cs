/*
 * Shows who has asked for a bid, along with at most three cities that the kind of auction concerns
 * and their auction hours. Show creates the panel and hands it the kind and the requests;
 * ShowRequests then fills the fixed city cells and a row for each request. It relies on OnInit
 * having prepared the row copies. Confirming closes the panel and opens the guild's war map, so no
 * answer is sent from here.
 */
using Orrin.Client.Features.Guild;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.GuildWar;

/// <summary>A member's request that the guild bids for a city.</summary>
public sealed record CPlayerAuctionRequestData(string namePlayer, int job, int sex, int Position, int Strength, int Contribute);

/// <summary>Lists the members who have asked the guild's officers for a bid today, and cities with the hours of their auctions.</summary>
public sealed class AuctionRequestPanel : PanelLogic
{
    /// <summary>
    /// The layout has this many cells, named cityAuction1 to cityAuction3.
    /// </summary>
    private const int MaxCities = 3;

    private NodeCopies? _rows;

    public static void Show(int auctionType, IReadOnlyList<CPlayerAuctionRequestData> requests) =>
        UIManager.CreatePanel<AuctionRequestPanel>(window => window.ShowRequests(auctionType, requests));

    [OpenWith]
    public void ShowRequests(int auctionType, IReadOnlyList<CPlayerAuctionRequestData> requests)
    {
        int nation = ObjectManager.mRole?.Nation ?? 0;
        bool isRaid = auctionType == (int)WarKind.Plunder;
        // An unknown kind yields no cities, so that the cells are all hidden. The filter compares
        // two truth values: in a raid, a city of the player's nation gives true != true and is
        // dropped, while a foreign one gives false != true and stays. Outside a raid it is the
        // other way round.
        PlunderRegionBound[] cities = (WarKind)auctionType is not (WarKind.ChiefCities or WarKind.OtherCities or WarKind.Plunder) ? [] :
            [.. (TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.GetAll() ?? [])
                .Where(city => city.Nation == nation != isRaid).Take(MaxCities)];
        for (int i = 0; i < MaxCities; i++)
        {
            Node cell = Node.FindChild($"cityAuction{i + 1}")!;
            cell.Active = i < cities.Length;
            if (i >= cities.Length)
                continue;
            cell.Find("cityImage")!.GetComponent<UISprite>()!.spriteName = cities[i].spriteNormal;
            cell.Find("nationImage")!.GetComponent<UISprite>()!.spriteName = UtilTools.GetNationSpriteName(cities[i].Nation);
            cell.Find("cityName")!.GetComponent<Text>()!.Content = TextManager.GetString(cities[i].Name) ?? "";
            cell.Find("auctionTime")!.GetComponent<Text>()!.Content = isRaid
                ? GetPlunderAuctionTimeString()
                : GetOccupyAuctionTimeString(cities[i]);
        }

        _rows!.Show(requests, static (row, request) =>
        {
            row.Find("headPic")!.GetComponent<UISprite>()!.spriteName = UtilTools.GetSpriteName(request.job, request.sex);
            // Player names can contain markup, which would otherwise be read as formatting.
            row.Find("txtName")!.GetComponent<Text>()!.Content = Text.Escape(request.namePlayer);
            row.Find("txtPosition")!.GetComponent<Text>()!.Content = TextManager.GetUIString(
                $"GuildInfoPanel_Memeber_Position{request.Position}");
            row.Find("txtStrength")!.GetComponent<Text>()!.Content = $"{request.Strength}";
            row.Find("txtContribute")!.GetComponent<Text>()!.Content = $"{request.Contribute}";
        });
    }

    protected override void OnInit()
    {
        _rows = new(Need("Item"));
        BindButton("BtnClose", HideSelf);
        BindButton("btnNo", HideSelf);
        BindButton("btnYes", () =>
        {
            HideSelf();
            GuildPanel.Show(GuildPanel.SubUIType.WarMap);
        });
    }

    /// <summary>
    /// The start depends on whether the city is a chief city; the end is the same for both.
    /// </summary>
    private static string GetOccupyAuctionTimeString(PlunderRegionBound city) =>
        FormatHours(GuildWars.GetOccupyAuctionStartTime(city.IsChief == 1), GuildWars.HourOf(GuildWars.Calendar.Cities.auctionEndTime_3));

    private static string GetPlunderAuctionTimeString() =>
        FormatHours(GuildWars.Calendar.Plunder.AuctionStartTime, GuildWars.Calendar.Plunder.AuctionEndTime);

    private static string FormatHours(string start, string end) =>
        UtilTools.FormatWith(TextManager.GetUIString("AuctionTipTime"), start, end);
}

/// <summary>
/// Opens the panel with sample requests. The sample role comes first because ShowRequests reads the
/// nation from the current role, and the tags in the second name show whether names are escaped.
/// </summary>
public sealed class AuctionRequestPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        AuctionRequestPanel.Show(0, [new("Sera Wren", 1, 2, 2, 4200, 310), new("<b>Odo</b> Marsh", 3, 1, 4, 3100, 120)]);
    }
}
