/*
 * Runs the skill window: it prepares the three pages, shows one at a time through the tabs, and
 * follows links to a tab, a skill or an acupoint. OnInit creates the pages first and then the tabs
 * that refer to them. Switching always goes through the actions in _tabs, which hide the other
 * pages, set the title and open the chosen one. OnOpen connects the red dots and starts at the
 * first tab; hiding and closing both disconnect the dots and hide the pages.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Framework;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>
/// The skill window. Its pages for active skills, meridians and guild skills have their own classes.
/// </summary>
public sealed class SkillPanel : PanelLogic
{
    private const int MedicineLink = 1;
    /// <summary>
    /// Serves both as the second number of a link and as the index of the tab to show.
    /// </summary>
    private const int GuildTab = 2;

    public static readonly LinkTarget Links = new(nameof(SkillPanel),
        static link => UIManager.CreatePanel<SkillPanel>(window => window.ShowLink(link.Params)));

    private ActiveSkillPage _active = null!;
    private MeridianPage _meridians = null!;
    private GuildSkillPage _guild = null!;
    /// <summary>
    /// One action per tab, in the order that ShowTab's numbers follow. Empty until OnInit, and
    /// ShowTab needs at least one entry for its range.
    /// </summary>
    private List<Action> _tabs = [];

    /// <summary>The selected acupoint.</summary>
    [NotStored] public Meridian? meridian => _meridians.Acupoint;

    /// <param name="tab">0 for skills, 1 for meridians, 2 for the guild's skills.</param>
    public void ShowTab(int tab) => _tabs[Math.Clamp(tab, 0, _tabs.Count - 1)]();

    /// <summary>
    /// Follows a link: the number of a tab. ":1" behind it also opens the medicines, ":2" the tab of the guild's skills.
    /// </summary>
    public void ShowLink(string link)
    {
        // "1:1" shows the meridians and opens the medicines over them, "0:2" passes the skills and
        // ends at the guild's, and "1" only shows the meridians. Parts after the second are
        // ignored.
        string[] parts = link.Split(':');
        ShowTab(TemplateUtilTools.IntParse(parts[0]));
        int extra = parts.Length > 1 ? TemplateUtilTools.IntParse(parts[1]) : 0;
        if (extra == MedicineLink)
            UIManager.CreatePanel<SkillUsePanel>();
        else if (extra == GuildTab)
            ShowTab(GuildTab);
    }

    /// <summary>Shows a passive skill on the map of its meridian.</summary>
    public void ShowPassiveSkill(PassiveSkill skill)
    {
        // Comparing with true also turns away the case without a role, where the result is null.
        if (ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(FuncType.Meridian, false) != true)
        {
            ShowTipText("MeridianUnOpen");
            return;
        }
        ShowTab(1);
        // Called after the tab switch, so that the page has been asked to open before it looks for
        // the skill.
        _meridians.ShowSkill(skill);
    }

    public void ShowAcupoint(Meridian acupoint) => _meridians.ShowAcupoint(acupoint);

    protected override void OnInit()
    {
        _active = Page<ActiveSkillPage>("initiative");
        _meridians = Page<MeridianPage>("passive");
        _guild = Page<GuildSkillPage>("GuildSkill");
        // The order of the entries gives the tab numbers used by links, ShowTab and GuildTab. A
        // null condition marks a tab that is open to everyone.
        _tabs = BindTab(
        [
            TabOf("InitialSkillTab", _active, "SkillPanel_Desc_001", null),
            TabOf("PassiveSkillTab", _meridians, "SkillPanel_Desc_002", () => Functions.CheckFuncActivity(FuncType.Meridian, true)),
            TabOf("GuildSkillTab", _guild, "SkillPanel_Desc_003", CanSeeGuildSkills),
        ]);
        BindButton(Need<Button>("backBtn"), HideSelf);
        BindButton(Need<Button>("btnAddCount"), static () => OpenExchange(CapitalType.CAPITAL_COPPER));
        BindButton(Need<Button>("btnAddSilver"), static () => OpenExchange(CapitalType.CAPITAL_TRADE_SILVER));
        BindButton(Need<Button>("btnAddGold"), Purse.GotoPayShopPanel);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // The child's index in the dot tree selects the node: index 1 switches redPoint1.
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.SkillRedPointTipper)?.SetPanelAction(
            (tab, red) => Need($"redPoint{tab}").Active = red);
        _tabs[0]();
    }

    protected override void OnRole(CRoleObject role)
    {
        Need<Text>("gold").ShowOwned(CapitalType.CAPITAL_Gold);
        Need<Text>("copper").ShowOwned(CapitalType.CAPITAL_COPPER);
        Need<Text>("silver").ShowOwned(CapitalType.CAPITAL_TRADE_SILVER);
        Need<Text>("BindGoldText").ShowOwned(CapitalType.CAPITAL_BIND_GOLD);
    }

    protected override void OnHide()
    {
        // Takes back the action set in OnOpen, so that a dot's change no longer reaches the nodes
        // of a hidden window.
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.SkillRedPointTipper)?.SetPanelAction(null);
        foreach (SubPanelLogic page in (SubPanelLogic[])[_active, _meridians, _guild])
            page.Hide();
    }

    /// <summary>
    /// Closing needs the same clean-up as hiding; running it twice only repeats the same steps.
    /// </summary>
    protected override void OnClose(bool forceClose) => OnHide();

    private static Functions Functions => ObjectManager.mRole!.Get<Functions>();

    private static void OpenExchange(CapitalType currency) => ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(currency, -1, jumpTo: true);

    private static bool CanSeeGuildSkills()
    {
        if (!Functions.CheckFuncActivity(FuncType.Guild, true))
            return false;
        // Reached only once the guild function is open, so the tip about a missing guild is shown
        // just to a role that could have one.
        if (ObjectManager.mRole!.IsJionGuild())
            return true;
        ShowTipText("GuildSkill_NoGuild");
        return false;
    }

    private T Page<T>([NodeName] string node) where T : SubPanelLogic, new()
    {
        T page = Need(node).GetOrAddComponent<T>();
        // Initializes the page at once, so its controls are bound before a tab first opens it.
        page.Init();
        return page;
    }

    private ToggleTab TabOf(string button, SubPanelLogic page, string title, ToggleTab.ToggleEnableAction? condition) => new()
    {
        m_TabBtn = Node.FindChild(button)!.GetComponent<Button>(),
        m_TabPanel = page.Node,
        m_ToggleEnableAction = condition,
        m_ToggleAction = () =>
        {
            // The page fields are read when the tab is chosen, not when it is set up. The chosen
            // page is left out, so choosing the current tab again neither hides nor reopens it.
            foreach (SubPanelLogic other in (SubPanelLogic[])[_active, _meridians, _guild])
            {
                if (other != page && other.IsOpened)
                    other.Hide();
            }
            BindText(Need<Text>("Title"), title);
            if (!page.IsOpened)
                page.Open();
        },
    };
}
