/*
 * Draws the guild's overview from the cached guild data and starts the actions behind its buttons.
 * OnInit wires the buttons and makes the building cards; OnRole subscribes to the guild's
 * callbacks and then requests fresh data. Callbacks mostly ignore their argument and redraw from
 * the cache, either wholly through Redraw or in part through ShowResources and ShowText. Buying
 * action points takes two steps: a click sets a flag and asks for the purchase count, and the
 * answer opens the question with the price.
 */
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.GuildBuildingState;
using static Orrin.Data.Tables.GuildBuildingType;

namespace Orrin.Client.Features.Guild;

/// <summary>The overview of the guild: its name, resources, notice, declaration and buildings.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Main, "GuildTabMain", Order = 0, TabName = "TabMain")]
public sealed class SubGuildMainPanel : GuildPage
{
    /// <summary>
    /// One card per building type, made in OnInit and then reused: Redraw updates these nodes in
    /// place and creates no new ones.
    /// </summary>
    private readonly Dictionary<GuildBuildingType, Node> _buildings = [];

    /// <summary>False shows the declaration.</summary>
    private bool _showsNotice = true;

    /// <summary>The player wants to buy action points. Their price depends on a count that the server has yet to send.</summary>
    private bool _buysActionPoints;

    protected override bool LeadsToBuildings => true;

    protected override void OnInit()
    {
        // BUILD_BUILDING_TYPE_MAX is the exclusive end of the range and gets no card, so a type
        // has to lie below it to appear here.
        for (var type = BUILD_BUILDING_TYPE_JU_YI_TING; type < BUILD_BUILDING_TYPE_MAX; type++)
            AddBuilding(type);
        BindTip("TextCapital", "GuildCapitalTip1");
        BindTip("TextAction", "GuildCapitalTip2");
        BindTip("TextMember", "GuildCapitalTip3");
        BindTip("TextProsperity", "GuildCapitalTip5");
        BindTip("TextHealth", "GuildCapitalTip6");
        BindButton("TipPanel", () => Need("TipPanel").Active = false, ButtonAniType.none);
        BindButton("BtnBuy", BuyActionPoints);
        BindButton("BtnModi", static () => GuildPanel.OpenPage<SubGuildHelpPanel>(static page => page.ChangeShortName()));
        // The field is read at the click, so the editor opens for whichever of the two texts is
        // showing then.
        BindButton("BtnSubmit", () => GuildPanel.OpenPage<SubGuildHelpPanel>(page => page.Edit(_showsNotice)));
        BindButton("TabAnounce", () => ShowText(isNotice: true));
        BindButton("TabDeclarat", () => ShowText(isNotice: false));
        BindButton("BtnTreasure", static () => GuildPanel.OpenPage<SubGuildTreasurePanel>());
        BindButton("BtnFlags", static () => UIManager.CreatePanel<GuildWar.NightCityTransformPanel>());
        BindButton("BtnDonate", static () => GuildPanel.OpenPage<SubGuildDonatePanel>());
        BindButton("BtnSalary", GuildLife.OnLogicGetHealthGift);
        BindButton("BtnShop", OpenShop);
        BindButton("BtnBuild", EnterHall);
        BindButton("BtnGuildList", static () => UIManager.CreatePanel<GuildListPanel>());
        BindButton("BtnStation", static () => UIManager.CreatePanel<GuildListPanel>());
        BindButton("BtnQuit", Quit);
    }

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildInfoCallBack.Add(this, _ => Redraw());
        guild.guildNumInfoCallBack.Add(this, _ => ShowResources());
        guild.guildTreatureCallBack.Add(this, _ => ShowResources());
        guild.guildBuildInfoCallBack.Add(this, _ => Redraw());
        guild.guildBuildLevelUpCallback.Add(this, _ => Redraw());
        // This is the second half of BuyActionPoints: the count has arrived, so the price can be
        // worked out.
        guild.guildNumBuyInfoCallBack.Add(this, _ => ConfirmActionPoints());
        guild.guildNoticeModifyCallBack.Add(this, _ => ShowText(_showsNotice));
        guild.guildDeclarationCallBack.Add(this, _ => ShowText(_showsNotice));
        guild.guildMemberInfoCallBack.Add(this, _ => ShowResources());
        guild.guildAcceptApplyerCallBack.Add(this, _ => ShowResources());
        // These role properties feed the header, the officer's buttons and the salary button, so a
        // change to one of them redraws the page.
        foreach (string property in (string[])[ObjPropDefine.PropGuildName, ObjPropDefine.PropGuildShortName,
            ObjPropDefine.PropGuildIdentifying, ObjPropDefine.PropGuildPosition, ObjPropDefine.PropGuildWelfare])
            role.Changes(property).Add(this, _ => Redraw());
        // Without a guild there is nothing to request. Redraw below still runs and shows the
        // "Homeless" node in place of "House".
        if (role.IsJionGuild())
        {
            GuildLife.OnLogicRequestGuildNum(role.GuildName);
            GuildLife.OnLogicRequestGuildBuildingInfo();
            GuildLife.OnLogicUseGuildTreatureList();
        }
        // Brings the page back to the notice, whichever text was chosen before. It has to precede
        // Redraw, which shows the text that _showsNotice names.
        ShowText(isNotice: true);
        Redraw();
    }

    protected override void OnHide()
    {
        Need("TipPanel").Active = false;
        // Forgets a pending purchase, so a count that arrives after closing doesn't bring up the
        // question.
        _buysActionPoints = false;
    }

    private static void OpenShop()
    {
        if (Guild.LevelOf(BUILD_BUILDING_TYPE_SHU_YUAN) < GameConfigManager.GetIntVal("GuildShopNeedBuildingLevel"))
            GuildLife.ShowNotice("GuildStopLevelLow");
        else
            GuildPanel.Show(GuildPanel.SubUIType.Shop);
    }

    private static void EnterHall()
    {
        // The way to the hall depends on whether the player is already in the station scene. The
        // guild panel is hidden in both cases.
        if (GameSceneManager.bStationScene)
            Guild.FindRoadGuildTask();
        else
            Guild.OnClickEnterStationBtn();
        UIManager.HidePanel(UIManager.GetPanelScript<GuildPanel>());
    }

    private static void Quit()
    {
        // A guild with a single member gets its own question, because the one leaving is the last.
        // Nothing is sent until the player confirms.
        if (ObjectManager.mRole?.IsJionGuild() == true)
            Ask(TextManager.GetUIString(Guild.guildInfo.num == 1 ? "GuildInfoPanel_Tips_LeaveLast" : "GuildInfoPanel_Tips_Leave"),
                GuildLife.OnLogicLeaveGuild, title: "GuildInfoPanel_QuitTip");
        else
            GuildLife.ShowNotice("GuildCanQuit");
    }

    private void BuyActionPoints()
    {
        if (!Guild.IsOfficer)
        {
            GuildLife.ShowNotice("GuildPositionLow");
            return;
        }
        // The flag is set before the request goes out, so that ConfirmActionPoints recognises the
        // answer as belonging to this click.
        _buysActionPoints = true;
        GuildLife.OnLogicUseGuildNumBuyCount();
    }

    private void ConfirmActionPoints()
    {
        // The count can also be reported without a click on this page; then no question may
        // appear. Clearing the flag before the checks below makes one click lead to at most one
        // question, even when the points are already full.
        if (!_buysActionPoints)
            return;
        _buysActionPoints = false;
        if (Guild.guildInfo.guildActionPoint >= GameConfigManager.GetIntVal("GuildMaxActionPoint"))
        {
            GuildLife.ShowNotice("GuildPanelActionMax");
            return;
        }
        string[] prices = GameConfigManager.GetStrVal("GuildActionPointBuy").Split(',');
        // The price rises with the number of purchases and stays at the last entry once the list
        // runs out. With "10,20,30", a count of 0 gives 10, a count of 2 gives 30, and a count of
        // 7 is held to index 2 and gives 30 too.
        string price = prices[Math.Min(Guild.GetGuildNumBuyCount(GuildNumType.GUILD_NUM_XINGDONGLI), prices.Length - 1)];
        Ask(UtilTools.FormatWith(TextManager.GetUIString("GuildPanelActionTip"), price),
            static () => GuildLife.OnLogicGuildNumBuy(GuildNumType.GUILD_NUM_XINGDONGLI), title: "GuildPanelActionTitle");
    }

    /// <summary>
    /// All tips share one panel and one text node, so the text is set on each click. A click on the
    /// panel itself closes it again.
    /// </summary>
    private void BindTip([NodeName(typeof(Button))] string row, string tip) => BindButton(Need<Button>(row), () =>
    {
        Need("TipPanel").Active = true;
        BindText("TipText", TextManager.GetUIString(tip));
    }, ButtonAniType.none);

    private void AddBuilding(GuildBuildingType type)
    {
        // The card is a copy of the "Building" template, placed under "Station" and switched on
        // explicitly. The type's number goes into both the node name and the picture's file name,
        // so renumbering the enum would change which picture is loaded.
        Node card = Need("Building").Copy(Need("Station"));
        (card.Name, card.Active) = ($"Build{(int)type}", true);
        _buildings[type] = card;
        BindImage(card.FindChild("Picture")!.GetComponent<Image>(), $"{ResourceDefine.GuildIconPath}Guild_Build_{(int)type}");
        TextIn(card, "Name").Content = GuildLife.GetGuildBuildName(type);
        // This building alone carries a red dot. Its click handler marks the hint as seen before
        // it opens the building's page.
        if (type == BUILD_BUILDING_TYPE_SHANG_DIAN)
            card.AddComponent<RedDotLamp>().Kind = RedPointTiperManager.RedPointTippperKind.GuildBuildRedPointTipper;
        BindButton(card.GetComponent<Button>(), () =>
        {
            if (type == BUILD_BUILDING_TYPE_SHANG_DIAN)
                GuildBuildRedPointTipper.MarkSeen(ObjectManager.mRole!);
            GuildPanel.OpenPage<GuildBuildInfoItem>(page => page.Show(type));
        });
    }

    private static Text TextIn(Node node, string name) => node.FindChild(name)!.GetComponent<Text>()!;

    private void Redraw()
    {
        // Callbacks can arrive while the page is closed or no role exists; there is nothing to
        // draw then.
        if (!IsOpened || ObjectManager.mRole is not { } role)
            return;
        bool isMember = role.IsJionGuild();
        Need("House").Active = isMember;
        Need("Homeless").Active = !isMember;
        Need<UISprite>("GuildIcon").spriteName = GuildLife.GetGuildIcon(role.IntOf(ObjPropDefine.PropGuildIdentifying, 0));
        // Guild names are written by players, so they are escaped to keep any markup in them from
        // being interpreted by the text node.
        Need<Text>("ShortName").Content = Text.Escape(Guild.GetGuildShortName());
        Need<Text>("GuildName").Content = Text.Escape(role.GuildName);
        Need<Text>("Nation").Content = $"Lv.{Guild.guildInfo.level}  ·  {TextManager.GetUIString($"Nation{role.Nation}")}";
        Need("BtnModi").Active = Need("BtnSubmit").Active = Guild.IsOfficer;
        // Zero means the gift is still to be collected. The default of 0 leaves the button usable
        // when the property is missing.
        Need<Button>("BtnSalary").Usable = role.IntOf(ObjPropDefine.PropGuildWelfare, 0) == 0;
        ShowResources();
        ShowText(_showsNotice);
        // A building without cached data is drawn from a fresh unit of its type, so its card
        // doesn't keep stale values.
        foreach (var (type, card) in _buildings)
            ShowBuilding(card, Guild.GetGuildBuildInfo(type) ?? new(type));
    }

    private void ShowResources()
    {
        var info = Guild.guildInfo;
        // The limit on capital is a base value plus an amount for the treasury's level: a base of
        // 1000 and an amount of 500 give 1500. If the table is missing, the base alone counts.
        int treasury = Guild.LevelOf(BUILD_BUILDING_TYPE_JIN_KU);
        int maxCapital = GameConfigManager.GetIntVal("BaseGuildCaptial")
            + (TemplateManager.GetTemplateData<GuildBuildUpperLimitData>()?.GetNumLimitByLevel(treasury) ?? 0);
        // Formats a value and its limit with digit grouping, so 12500 reads 12,500 in an English
        // culture. Prosperity has no limit and is therefore written separately below.
        void Show(string row, long value, long max) => TextIn(Need(row), "Value").Content = UtilTools.FormatWith(
            TextManager.GetUIString("GuildFightTimesFormat"), $"{value:N0}", $"{max:N0}");
        Show("TextCapital", info.guildCapital, maxCapital);
        Show("TextAction", info.guildActionPoint, GameConfigManager.GetIntVal("GuildMaxActionPoint"));
        Show("TextHealth", info.guildHealthDegree, GameConfigManager.GetIntVal("GuildMaxHealthDegree"));
        Show("TextMember", info.num, info.maxNum);
        TextIn(Need("TextProsperity"), "Value").Content = $"{info.guildProsperity:N0}";
        Need<Text>("TreasureCount").Content = $"{Guild.GetGuildTreasureInfo(GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN)}";
    }

    private void ShowText(bool isNotice)
    {
        // The choice is stored so that redraws set off by callbacks keep the tab the player is
        // reading.
        _showsNotice = isNotice;
        Need<Button>("TabAnounce").IsChosen = isNotice;
        Need<Button>("TabDeclarat").IsChosen = !isNotice;
        var (text, defaultKey) = isNotice
            ? (Guild.guildInfo.Announcement, "GuildListPanelNoticeDefault")
            : (Guild.guildInfo.declaration, "GuildListPanelAnounceDefault");
        // An empty text is replaced by a default from the text table. The player's own words are
        // escaped, while the default is used as it stands.
        Need<Text>("Words").Content = text.Length > 0 ? Text.Escape(text) : TextManager.GetUIString(defaultKey);
    }

    private static void ShowBuilding(Node card, GuildBuildUnit building)
    {
        bool isUpgrading = building.buildState == GUILD_BUILDING_STATE_LEVELUPING,
            isPaused = building.buildState == GUILD_BUILDING_STATE_STOP;
        TextIn(card, "Level").Content = $"Lv.{building.buildLevel}";
        // The mark needs all three: a state that allows an upgrade, a level below the maximum, and
        // a passed check of the remaining conditions.
        card.FindChild("Ready")!.Active = building.buildState == GUILD_BUILDING_STATE_CAN_LEVELUP && !building.IsMaxLevel
            && building.CheckCanUpgrade() == GuildBuildUpgradeCode.CanUpgrade;
        card.FindChild("Work")!.Active = isUpgrading || isPaused;
        card.FindChild("Bar")!.GetComponent<Slider>()!.Value = building.ShareLeft;
        var left = TextIn(card, "Left");
        // During an upgrade the countdown owns the "Left" text, so the method returns before
        // anything else writes to it.
        if (isUpgrading)
        {
            CountDown.Until(left, building.FinishTime);
            return;
        }
        // Cards are reused, so a countdown from an earlier upgrade may still be running on this
        // text. It is stopped first, or it could overwrite the line below.
        CountDown.Stop(left);
        left.Content = isPaused ? TextManager.GetUIString("GuildBuildPaused") : "";
    }
}
