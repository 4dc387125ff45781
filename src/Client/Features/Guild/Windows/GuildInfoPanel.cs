/*
 * Shows the public details of one guild, from which the player can apply to it or write to its
 * master. ShowGuild stores the name, hides the content behind a loading panel and sends two
 * requests: one for the short name and icon, one for the rest. The second answer reaches Redraw,
 * which fills the texts and reveals the content. Until then no guild is stored, and both buttons
 * do nothing.
 */
using Orrin.Client.Features.Chat;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The public details of any guild.</summary>
public sealed class GuildInfoPanel : PanelLogic
{
    private const int LoadingTimeoutSeconds = 5;

    /// <summary>
    /// The name asked for last. Redraw compares each answer with it.
    /// </summary>
    private string _name = "";
    /// <summary>
    /// The guild on screen, or null while its answer is awaited.
    /// </summary>
    private ThirdGuildInfo? _guild;

    public static void Show(string guild) => UIManager.CreatePanel<GuildInfoPanel>(window => window.ShowGuild(guild));

    /// <summary>
    /// Can run again on an open window. Dropping the old guild first keeps the buttons from acting
    /// on it while the new one loads.
    /// </summary>
    [OpenWith]
    public void ShowGuild(string guild)
    {
        (_name, _guild) = (guild, null);
        Need("Root").Active = false;
        UIManager.OpenUILoadingPanel(TextManager.GetUIString("LoadingUITip"), LoadingTimeoutSeconds, owner: this);
        GuildLife.OnLogicRequestGuildShortName(guild);
        GuildLife.OnLogicThirdGuildInfo(guild);
    }

    protected override void OnInit()
    {
        BindButton("CloseBG", HideSelf, ButtonAniType.none);
        BindButton("CloseBtn", HideSelf);
        // Needs a loaded guild and the check of the waiting time after leaving a guild. The name
        // sent is the one from the answer, not the one asked for.
        BindButton("btnJoin", () =>
        {
            if (_guild == null || !ObjectManager.mRole!.Get<GuildLife>().CheckQuitCD())
                return;
            GuildLife.ShowNotice("GuildInfoPanle_ApplyTip");
            GuildLife.OnLogicApplyGuildByName(_guild.guildName);
        });
        BindButton("btnContact", () =>
        {
            if (_guild != null)
                ChatModule.OpenChatForPrivate(_guild.masterName);
        });
    }

    protected override void OnRole(CRoleObject role)
    {
        // The short name is written by players, so it is escaped and can't act as markup in the
        // text.
        role.Get<GuildLife>().guildSysmbolCallback.Add(this, symbol =>
        {
            Need<UISprite>("imageIcon").spriteName = GuildLife.GetGuildIcon(symbol.Icon);
            Need<Text>("textShortName").Content = Text.Escape(symbol.ShortName);
        });
        role.Get<GuildLife>().guildThirdInfoCallback.Add(this, Redraw);
        // Joining or leaving a guild while the window is open changes whether the button may show.
        role.Changes(ObjPropDefine.PropGuildName).Add(this, _ => ShowJoin());
        ShowJoin();
    }

    /// <summary>
    /// Closing before the answer would otherwise leave the loading panel until its timeout.
    /// </summary>
    protected override void OnClose(bool forceClose) => UIManager.HideUILoadingPanel(owner: this);

    /// <summary>
    /// Names the place of the guild's flag in this slot by nation, scene and index. An id that
    /// isn't in the table gives the text for no place.
    /// </summary>
    private static string FlagOf(ThirdGuildInfo guild, int slot) =>
        TemplateManager.GetTemplateData<NightCityPointData>()?.Find(guild.GetFlagID(slot)) is { } point
            ? UtilTools.FormatWith(TextManager.GetUIString("GuildNightCityDesc"),
                MapConfigManager.GetNationNameAndSceneNameBySceneId(point.SceneID), point.Index)
            : TextManager.GetUIString("NightCityOccGuild");

    /// <summary>
    /// Shows the button to players without a guild, if there is room: 29 of 30 members passes, 30
    /// of 30 doesn't. Before the answer both counts are null, and that comparison is false.
    /// </summary>
    private void ShowJoin() =>
        Need("btnJoin").Active = ObjectManager.mRole?.IsJionGuild() == false && _guild?.memberCount < _guild?.maxCount;

    /// <summary>Ignores the reply to an earlier request.</summary>
    private void Redraw(ThirdGuildInfo guild)
    {
        if (!guild.guildName.Equals(_name, StringComparison.OrdinalIgnoreCase))
            return;
        // Stored before ShowJoin, which reads the member counts from it.
        _guild = guild;
        Need("Root").Active = true;
        ShowJoin();
        UIManager.HideUILoadingPanel(owner: this);
        // Expects a direct child of this name with a text, and throws if there is none. Renaming a
        // node in the layout breaks the whole drawing.
        void Write(string name, string text) => Need("Root").FindChild(name)!.GetComponent<Text>()!.Content = text;
        // Sets a value against its maximum from the configuration.
        string Ratio(int value, string maxKey) =>
            UtilTools.FormatWith(TextManager.GetUIString("GuildFightTimesFormat"), value, GameConfigManager.GetIntVal(maxKey));
        Write("textGuildName", Text.Escape(guild.guildName));
        Write("textNation", $"Lv.{guild.GetBuildLevel(GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING)}  ·  {TextManager.GetUIString($"Nation{guild.nation}")}");
        Write("textAnounce",
            guild.anounce.Length > 0 ? Text.Escape(guild.anounce) : TextManager.GetUIString("GuildInfoPanel_DefaultAnounce"));
        Write("textPorsperity", $"{guild.porperity:N0}");
        Write("textCaptial", $"{guild.captial:N0}");
        Write("textRank", $"{guild.rank}");
        Write("textPower", $"{guild.power:N0}");
        Write("textMemberNum", $"{guild.memberCount}/{guild.maxCount}");
        Write("textHealth", Ratio(guild.health, "GuildMaxHealthDegree"));
        Write("textAction", Ratio(guild.action, "GuildMaxActionPoint"));
        Write("textMasterName1", Text.Escape(guild.masterName));
        Write("textMasterName2",
            guild.subMasterName.Length > 0 ? Text.Escape(guild.subMasterName) : TextManager.GetUIString("NightCityOccGuild"));
        Write("textFlag1", FlagOf(guild, 0));
        Write("textFlag2", FlagOf(guild, 1));
        // Runs through the building types up to the end marker, which isn't a building. A new type
        // before the marker needs its own text node, named with its number.
        for (var type = GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING; type < GuildBuildingType.BUILD_BUILDING_TYPE_MAX; type++)
            Write($"textBuild{(int)type}", $"{GuildLife.GetGuildBuildName(type)}  Lv.{guild.GetBuildLevel(type)}");
    }
}
