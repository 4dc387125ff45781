/*
 * Puts guild ownership on the city buttons of the world page and runs the two boxes that open from
 * them, GuildInfoWin and HelpPanel. On opening, it subscribes to GuildWars and asks for the city
 * list; the answer reaches RefreshCityList, which decorates the buttons that NationPage has made.
 * A click on an owned city goes to RequestCityInfo, which picks the allowed action, opens the info
 * window and requests the details that ShowGuildInfo later fills in. The join button depends on
 * _cityOwner, which that click has set.
 */
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.MainView.Maps;

/// <summary>Shows on the world map which guilds own the cities, and what the player can do there.</summary>
public sealed class GuildCities : MapPart
{
    /// <summary>
    /// Set by RequestCityInfo at each click on an owned city and read when the join button is
    /// pressed, so it names the guild whose city the window shows.
    /// </summary>
    private string _cityOwner = "";

    /// <summary>Shows the owners of the cities on the buttons of their scenes.</summary>
    public void RefreshCityList(IEnumerable<CCityGuildListData> cities)
    {
        // A city reaches its button in two steps: cityId finds the bound row, and the row's
        // worldId finds the region's button. A city that fails at either step is skipped.
        foreach (var city in cities)
            if (TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.Find(city.cityId) is { } row
                && Map.Get<NationPage>().FindButton(row.worldId).OrNull() is { } button)
                Show(button, city, row);
    }

    /// <summary>Fills the window of the city that the player has clicked. It may have been closed meanwhile.</summary>
    public void ShowGuildInfo(CCityGuildInfoData city)
    {
        if (!Need("GuildInfoWin").Active)
            return;
        var row = TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.Find(city.cityId);
        // Each name serves twice: CityLevel is the node GuildInfoWin/CityLevel and also the format
        // text City_CityLevel, so a new entry needs both.
        foreach (var (text, value) in ((string, object?)[])[
            ("CityName", TextManager.GetNameString(row?.Name)), ("CityLevel", city.cityLevel), ("GuildOwn", Text.Escape(city.guildOwn)),
            ("GuildLevel", city.guildLevel),
            ("GuildHowRich", city.guildHowRich), ("GuildMoney", city.guildMoney), ("GuildRes", city.guildRes)])
            Need<Text>($"GuildInfoWin/{text}").Content = UtilTools.FormatWith(TextManager.GetUIString($"City_{text}"), value);
        // The cells of an earlier answer go first, because the new treasure is added to the same
        // node.
        AwardCells.Recycle(Need("GuildInfoWin/Treasure"));
        if (AwardManager.GetMiBaoInfo(city.idItem, out int treasureType, out int count)
            && PlunderBattle.TreasureOf(treasureType) is { } treasure)
            UIManager.CreateNormalItem(treasure, count, tip: true).OrNull()?.AddTo(Need("GuildInfoWin/Treasure"));
    }

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("Boxes"), () => ShowBox(null), ButtonAniType.none);
        BindButton(Need<Button>("GuildInfoWin/closeBtn"), () => ShowBox(null));
        BindButton(Need<Button>("GuildInfoWin/BtnJoinGuild"), () =>
        {
            if (CanJoinGuilds())
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_APPLY_JOIN,
                    Framework.Values.WideStr.Make(_cityOwner));
        });
        BindButton(Need<Button>("GuildInfoWin/BtnPlunder"), () => ShowHelp("GuildAuctionTip_Plunder"));
        BindButton(Need<Button>("GuildInfoWin/BtnOccupy"), () => ShowHelp("GuildAuctionTip_Occupy"));
        BindButton(Need<Button>("GuildInfoWin/BtnEnterHome"), GuildLife.OnLogicEnterGuildStation);
        BindButton(Need<Button>("HelpPanel/BtnJoinAuction"), () => CloseAndOpen(() => GuildPanel.Show(GuildPanel.SubUIType.WarMap)));
        BindButton(Need<Button>("HelpPanel/BtnSeekGuild"), () =>
        {
            if (CanJoinGuilds())
                CloseAndOpen(static () => UIManager.CreatePanel<GuildListPanel>());
        });
    }

    protected internal override void OnOpen()
    {
        ShowBox(null);
        if (Role?.Get<GuildWars>() is not { } wars)
            return;
        // Both handlers are in place before the list is requested, so that its answer finds them.
        wars.CitiesChanged.Add(this, RefreshCityList);
        wars.CityDescribed.Add(this, ShowGuildInfo);
        GuildWars.RequireCityList();
    }

    private static bool CanJoinGuilds()
    {
        // Without a role the comparison with true yields false, so the player gets the tip and the
        // caller stops.
        bool can = Role?.Get<Functions>().CheckFuncActivity(FuncType.Guild, false) == true;
        if (!can)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("Guild_UnLockTips")!, isSystem: true);
        return can;
    }

    private void Show(Node button, CCityGuildListData city, PlunderRegionBound row)
    {
        // A role of nation 1 or 2 counts only its own nation's cities as ours; with another
        // nation, or without a role, each city counts. For a role of nation 1, an ownerless city
        // of nation 2 therefore shows neither icon, while one of nation 1 shows IconBG_Occupy.
        bool isOccupied = city.guildOwn.Length > 0, isOurs = Role?.Nation is not (1 or 2) || row.Nation == Role.Nation;
        (button.Find("IconBG")!.Active, button.Find("IconBG_Occupy")!.Active) = (isOccupied, !isOccupied && isOurs);
        string icon = GuildLife.GetGuildIcon(city.guildIcon);
        button.FindChild("IconBG/Sign")!.GetComponent<UISprite>()!.spriteName = icon.Length > 0 ? icon : "banner";
        button.FindChild("IconBG/Name")!.GetComponent<Text>()!.Content = Text.Escape(city.guildShortName);
        BindButton(button.Find("IconBG")!.GetComponent<Button>(), () => RequestCityInfo(city, row));
        BindButton(button.Find("IconBG_Occupy")!.GetComponent<Button>(), () =>
        {
            if (CanJoinGuilds())
                ShowHelp("GuildAuctionTip_Occupy");
        });
    }

    /// <summary>The button for what the player can do in a city, or the text that says why there is none.</summary>
    private static string FindOption(CRoleObject role, CCityGuildListData city, bool isOurs)
    {
        // A result that starts with Btn names a button, and the others are text keys;
        // RequestCityInfo tells them apart by that prefix. For a guild member of nation 1, a city
        // of nation 2 gives BtnPlunder, the own guild's city BtnEnterHome and another guild's city
        // in nation 1 BtnOccupy.
        if (role.Nation is not (1 or 2))
            return "Guild_UnLockTips";
        if (!role.IsJionGuild())
            return isOurs ? "BtnJoinGuild" : "Guild_UnLockGuildPlunderTips";
        if (!isOurs)
            return "BtnPlunder";
        return city.guildOwn == role.GuildName ? "BtnEnterHome" : "BtnOccupy";
    }

    private void RequestCityInfo(CCityGuildListData city, PlunderRegionBound row)
    {
        if (Role is not { } role)
            return;
        _cityOwner = city.guildOwn;
        string option = FindOption(role, city, isOurs: row.Nation == role.Nation);
        // The window must be open before the request goes out, because ShowGuildInfo drops an
        // answer that finds it inactive.
        ShowBox("GuildInfoWin");
        AwardCells.Recycle(Need("GuildInfoWin/Treasure"));
        foreach (string button in (string[])["BtnJoinGuild", "BtnPlunder", "BtnOccupy", "BtnEnterHome"])
            Need($"GuildInfoWin/{button}").Active = button == option;
        BindText(Need<Text>("GuildInfoWin/textTips"), option.StartsWith("Btn", StringComparison.Ordinal) ? "" : option);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR,
            MessageDefine.C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_SUMMARY, city.cityId);
    }

    private void ShowHelp(string text)
    {
        ShowBox("HelpPanel");
        BindText(Need<Text>("HelpPanel/textTips"), text);
        bool hasGuild = Role?.IsJionGuild() == true;
        (Need("HelpPanel/BtnJoinAuction").Active, Need("HelpPanel/BtnSeekGuild").Active) = (hasGuild, !hasGuild);
    }

    private void CloseAndOpen(Action open)
    {
        ShowBox(null);
        Map.HideSelf();
        open();
    }

    /// <summary>Shows one of the boxes over the map, or none.</summary>
    private void ShowBox(string? name)
    {
        // Null matches neither name and so closes everything, while naming one window closes the
        // other.
        Need("Boxes").Active = name is not null;
        (Need("GuildInfoWin").Active, Need("HelpPanel").Active) = (name == "GuildInfoWin", name == "HelpPanel");
    }
}
