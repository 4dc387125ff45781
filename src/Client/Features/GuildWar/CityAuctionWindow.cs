using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// A window in which a guild's officers bid for a city with the guild's capital. Each kind of auction has its own prices and shows other
/// facts about the city.
/// </summary>
public abstract class CityAuctionWindow : PanelLogic
{
    private const double RefreshSeconds = 20;
    private const int MaxBid = 99_999_999;

    private int _bid;

    /// <summary>An update only replaces a typed bid if it is too low now.</summary>
    private bool _isBidTyped;

    /// <summary>The guild needs action points for a bid. Their price depends on a count that the server has yet to send.</summary>
    private bool _awaitsActionPointPrice;

    protected int idCityReading { get; private set; }

    private static GuildLife Guild => ObjectManager.mRole!.Get<GuildLife>();

    protected abstract string Timer { get; }

    /// <summary>
    /// The first bid, the smallest raise, the highest bid up to which the city can still be bought outright, the price for that, and the
    /// action points for a bid.
    /// </summary>
    protected abstract (int First, int Step, int Gate, int Fixed, int Points) Prices { get; }

    /// <summary>Null until the server has sent it.</summary>
    protected abstract CityAuctionInfo? City { get; }

    /// <summary>The level of the guild that holds the city. 0 without such a guild, or if its level isn't known.</summary>
    protected virtual int OwnerLevel => 0;

    /// <summary>The type and the number of the treasures that the window shows.</summary>
    protected abstract (int Type, int Count)? Treasure { get; }

    /// <summary>More facts about the city, a line each.</summary>
    protected abstract IEnumerable<(string Label, string Value)> Facts { get; }

    public void ShowCity(int city)
    {
        (idCityReading, _isBidTyped) = (city, false);
        Request_Auction_Info();
        TimerManager.AddTimerRepeat(Timer, RefreshSeconds, _ => Request_Auction_Info());
        Refresh_Auction_Info();
    }

    protected abstract void Request_Auction_Info();

    protected abstract void Send(int isFix, int price);

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("BidBtn", OnAucitonRequire);
        BindButton(Need<Button>("Bid"), () => NumInputPanel.ShowInputPanel(MinBid, (int)Math.Clamp(Budget, MinBid, MaxBid), typed =>
        {
            (_bid, _isBidTyped) = (typed, true);
            ShowBid();
        }, isright: false));
        BindButton("FixBtn", () => SystemPrompt.ShowMsgBox(
            TextManager.GetUIString("PlunderAuctionTipTitle"),
            UtilTools.FormatWith(TextManager.GetUIString("PlunderAuctionTipText"), $"{Prices.Fixed:N0}", GuildWars.NameOf(idCityReading)),
            PromptType.Style.CANCEL_OK,
            _ => PlaceBid(1, Prices.Fixed), owner: this));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildWars>().AuctionChanged.Add(this, city =>
        {
            if (city.cityId != idCityReading)
                return;
            Refresh_Auction_Info();
            // An outbid guild gets its capital back.
            GuildLife.OnLogicRequestGuildNum(role.GuildName);
        });
        Guild.guildNumInfoCallBack.Add(this, _ => UpdateGuildData());
        Guild.guildNumBuyInfoCallBack.Add(this, _ => OnGuildBuyCountCallback());
        GuildLife.OnLogicRequestGuildNum(role.GuildName);
        UpdateGuildData();
    }

    protected override void OnClose(bool forceClose)
    {
        TimerManager.Destroy(Timer);
        AwardCells.Recycle(Need("Treasure"));
    }

    /// <summary>What the guild can spend on a bid, including its current bid, which the new one would replace.</summary>
    private long Budget => Guild.guildInfo.guildCapital
        + (City is { } city && city.nameGuildAuctiton == ObjectManager.mRole!.GuildName ? city.priceAuctionNow : 0);

    private int MinBid => City is not { nameGuildAuctiton.Length: > 0 } city ? Prices.First
        : (int)Math.Min(MaxBid,
            city.nameGuildAuctiton == ObjectManager.mRole!.GuildName ? city.priceAuctionNow : city.priceAuctionNow + Prices.Step);

    private void Refresh_Auction_Info()
    {
        if (City is not { } city || GuildWars.RowOf(idCityReading) is not { } row)
            return;
        Need<UISprite>("Camp").spriteName = UtilTools.GetNationSpriteName(row.Nation);
        Need<Text>("CityName").Content = GuildWars.NameOf(idCityReading);
        Need<UISprite>("GuildIcon").spriteName = GuildLife.GetGuildIcon(city.guildIcon);
        Need<Text>("ShortName").Content = Text.Escape(city.guildShortName);
        string level = OwnerLevel > 0 ? $", {UtilTools.FormatWith(TextManager.GetString("CityAuction_LevelOf"), OwnerLevel)}" : "";
        Need<Text>("Owner").Content = city.guildOwn.Length > 0
            ? Text.Escape(city.guildOwn) + level
            : TextManager.GetString("PlunderNoGuildOwn");
        int line = 0;
        foreach (var (label, value) in Facts)
        {
            Need<Text>($"Fact{line}/Label").Content = TextManager.GetUIString(label);
            Need<Text>($"Fact{line++}/Value").Content = value;
        }
        var items = TemplateManager.GetTemplateData<GuildItemsData>()?.GetAll().FirstOrDefault();
        AwardCells.Recycle(Need("Treasure"));
        if (Treasure is { } treasure && items != null)
            UIManager.CreateNormalItem(UtilsProp.GetItemInfo(treasure.Type == 1 ? items.RareItem_1 : items.RareItem_2, 0), treasure.Count,
                tip: true).OrNull()?.AddTo(Need("Treasure"));

        bool hasBidder = city.nameGuildAuctiton.Length > 0;
        Need<Text>("Price").Content = $"{city.priceAuctionNow:N0}";
        Need<Text>("Leader").Content = hasBidder ? Text.Escape(city.nameGuildAuctiton) : TextManager.GetString("PlunderNoAuctionGuild");
        Need<Button>("FixBtn").Usable = city.isAuctionEnd != 1 && (hasBidder ? city.priceAuctionNow : Prices.First) <= Prices.Gate;
        Need<Button>("BidBtn").Usable = city.isAuctionEnd != 1;
        if (!_isBidTyped || _bid < MinBid)
            (_bid, _isBidTyped) = (MinBid, false);
        ShowBid();
        RefreshAuctionCountDown(city.timeEnd);
    }

    private void ShowBid() => Need<Text>("Bid/Text").Content = $"{_bid:N0}";

    private void RefreshAuctionCountDown(long left)
    {
        var text = Need<Text>("Time");
        CountDown.Stop(text);
        if (left > 0)
        {
            CountDown.Start(text, left, static seconds => UtilTools.ConvertSecsToHours(seconds), Request_Auction_Info);
            return;
        }
        text.Content = TextManager.GetString("PlunderAuctionEnd");
        TimerManager.Destroy(Timer);
    }

    private void UpdateGuildData()
    {
        Need<Text>("Capital").Content = $"{Guild.guildInfo.guildCapital:N0}";
        Need<Text>("Action").Content = $"{Guild.guildInfo.guildActionPoint}";
    }

    private void OnAucitonRequire() => PlaceBid(0, _bid);

    /// <summary>If the guild lacks action points, it can buy some first.</summary>
    private void PlaceBid(int isFix, int price)
    {
        if (Budget < price)
        {
            GuildWars.Tip("PlunderAuctionNoCapital");
            return;
        }
        if (Guild.guildInfo.guildActionPoint < Prices.Points)
        {
            _awaitsActionPointPrice = true;
            GuildLife.OnLogicUseGuildNumBuyCount();
            return;
        }
        _isBidTyped = false;
        Send(isFix, isFix == 1 ? 0 : price);
    }

    private void OnGuildBuyCountCallback()
    {
        if (!_awaitsActionPointPrice)
            return;
        _awaitsActionPointPrice = false;
        if (Guild.guildInfo.guildActionPoint >= GameConfigManager.GetIntVal("GuildMaxActionPoint"))
        {
            GuildWars.Tip("GuildPanelActionMax");
            return;
        }
        string[] prices = GameConfigManager.GetStrVal("GuildActionPointBuy").Split(',');
        string price = prices[Math.Min(Guild.GetGuildNumBuyCount(GuildNumType.GUILD_NUM_XINGDONGLI), prices.Length - 1)];
        SystemPrompt.ShowMsgBox(
            TextManager.GetUIString("GuildPanelActionTitle"), UtilTools.FormatWith(TextManager.GetUIString("GuildPanelActionTip"), price),
            PromptType.Style.CANCEL_OK,
            static _ => GuildLife.OnLogicGuildNumBuy(GuildNumType.GUILD_NUM_XINGDONGLI), owner: this);
    }
}
