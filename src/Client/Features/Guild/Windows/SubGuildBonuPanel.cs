/*
 * Lets officers pay the same amount from the guild's pool to a selection of members. The toggles
 * and clicks on rows both change _listSelect, a set of names, which the rows, the sum and the
 * request all read. The member list and the pool arrive through separate callbacks, so either can
 * be missing for a while. ShowBonus also deselects members who have been paid. Pay checks the
 * selection, amount, pool and reason locally before it sends anything.
 */
using Orrin.Client.Features.Chat;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildGiveoutBonusType;

namespace Orrin.Client.Features.Guild;

/// <summary>Officers pay a bonus to all members, to the elite and all higher posts, or to selected members.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Bonu, IsBox = true, NodePath = "SubPanels/BonuPanel")]
public sealed class SubGuildBonuPanel : GuildPage
{
    /// <summary>
    /// Names are stored instead of member objects, so the selection survives when a new member list
    /// replaces the old one.
    /// </summary>
    private readonly HashSet<string> _listSelect = [];
    private List<GuildMemberUnit> _orgMemberList = [];
    private SortTitles<GuildMemberUnit> _order = null!;
    private GuildBonus _bonus = new(0, 0, []);
    /// <summary>
    /// This mirrors the toggle that is on, so that a click on a row can tell whether it must leave
    /// "all" or "elite". Pay doesn't use it.
    /// </summary>
    private GuildGiveoutBonusType _curType = GUILD_GIVE_OUT_BONUS_ASSIGN;

    protected override bool IsForOfficers => true;

    private static int MaxAmount => GameConfigManager.GetIntVal("MaxGuildAllowCount");

    private int Amount => UtilTools.IntParse(Need<InputField>("textDistribution").Text);

    /// <summary>
    /// The cast comes before the multiplication, which could overflow an int: 30,000,000 for 100
    /// members is 3,000,000,000.
    /// </summary>
    private long Sum => (long)Amount * _listSelect.Count;

    protected override void OnInit()
    {
        BindClosing();
        CreateRowPool<GuildMemberItem>(Need("GuildMemberItem"));
        // The post is negated because smaller numbers are higher posts. In the last column an
        // online member counts as 1 and others as minus their hours offline, so online ranks above
        // 0, and 2 hours (-2) above 50 hours (-50).
        _order = new(this, Need("Titles"), Need<RecyclingList>("Members"), ShowMembers)
        {
            { "Title4", static member => -member.guildPosition },
            { "Title3", static member => member.level },
            { "Title5", static member => member.fight },
            { "Title6", static member => member.maxContribution },
            { "Title7", static member => member.online == GuildMemberUnit.Online ? 1 : -member.offlinehours },
        };
        BindToggle(Need<Toggle>("toggleAll"), isOn => Select(isOn, GUILD_GIVE_OUT_BONUS_ALL, static _ => true));
        BindToggle(Need<Toggle>("togglePosiotn"),
            isOn => Select(isOn, GUILD_GIVE_OUT_BONUS_ELITE, static member => member.guildPosition <= (int)GuildPosition.ELITE));
        // No member matches this filter, so switching to manual selection starts with nobody
        // selected.
        BindToggle(Need<Toggle>("toggleSelect"), isOn => Select(isOn, GUILD_GIVE_OUT_BONUS_ASSIGN, static _ => false));
        Need<InputField>("textDistribution").Changed.Add(this, OnInputValueChange);
        BindButton("BtnList", static () => GuildPanel.OpenPage<SubGuildBonuListPanel>());
        BindButton("BtnHelp", static () =>
            GuildPanel.OpenPage<SubGuildHelpPanel>(static page => page.Explain(TextManager.GetUIString("GuildBonuDHelp") ?? "")));
        BindButton(Need<Button>("BtnSend"), Pay, coolTime: 1);
    }

    protected override void OnOpen(params object?[] args)
    {
        Need<Toggle>("toggleSelect").IsOn = true;
        Need<InputField>("textReason").Text = TextManager.GetUIString("GuildBonuDefault") ?? "";
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildLife>().guildMemberInfoCallBack.Add(this, members =>
        {
            _orgMemberList = members;

            // Members who have left can't be selected any more.
            _listSelect.IntersectWith(members.Select(static member => member.name));
            ShowMembers();
        });
        role.Get<GuildLife>().guildBonusCallBack.Add(this, ShowBonus);
        // An empty bonus replaces the figures of an earlier visit until the server answers. The
        // two requests below fill the members and the pool independently.
        ShowBonus(new(0, 0, []));
        GuildLife.OnLogicQueryGuildMember();
        GuildLife.OnLogicGetGuildBonusInfo();
    }

    protected override void OnHide()
    {
        // The selection is dropped with the page, so names chosen earlier can't slip into a later
        // payment.
        _listSelect.Clear();
        _orgMemberList = [];
        Need<InputField>("textDistribution").Text = "";
    }

    /// <summary>
    /// A name without an entry hasn't been paid and is below the limit. With a limit of 2, a count
    /// of 1 still passes and a count of 2 doesn't.
    /// </summary>
    private bool IsAtDailyLimit(string name) =>
        _bonus.Paid.TryGetValue(name, out int times) && times >= GameConfigManager.GetIntVal("MaxGuildAllowTimes");

    private void ShowMembers()
    {
        if (!IsOpened)
            return;
        // The row callback reads this array by index, so it is unaffected when _orgMemberList is
        // replaced.
        GuildMemberUnit[] members = [.. _order.Sort(_orgMemberList.Order())];
        Need("emptyGo").Active = members.Length == 0;
        ShowRowsFromStart<GuildMemberItem>(
            Need<RecyclingList>("Members"), members.Length,
            (row, index) => row.Show(members[index], Toggle, _listSelect.Contains(members[index].name)));
        ShowSum();
    }

    private void ShowBonus(GuildBonus bonus)
    {
        if (!IsOpened)
            return;
        _bonus = bonus;
        Need<Text>("textTotal").Content = $"{bonus.Pool:N0}";
        Need<Text>("textFrozen").Content = $"{bonus.Frozen:N0}";
        // Here an entry in Paid is enough to be deselected, even below the daily limit. Such a
        // member can be selected again as long as IsAtDailyLimit allows it.
        if (_listSelect.Overlaps(bonus.Paid.Keys))
        {
            // Paid members are deselected. The toggle "all" or "elite" goes off, too: while it is on, a click on it does nothing.
            _listSelect.ExceptWith(bonus.Paid.Keys);
            _curType = GUILD_GIVE_OUT_BONUS_ASSIGN;
            // Setting IsOn instead would run Select, which clears the whole selection, and the
            // members who haven't been paid would be lost too.
            Need<Toggle>("toggleSelect").SetSilently(true);
        }
        LoopScrollManager.RefreshData(Need<RecyclingList>("Members"));
        ShowSum();
    }

    private void Select(bool isOn, GuildGiveoutBonusType type, Func<GuildMemberUnit, bool> belongs)
    {
        // A change of toggles can report both the one going off and the one going on. Only the
        // latter may set the selection.
        if (!isOn)
            return;
        _curType = type;
        _listSelect.Clear();
        // Members at the daily limit are left out without a notice. Of 30 members with 2 at the
        // limit, "all" selects 28.
        _listSelect.UnionWith(_orgMemberList
            .Where(member => belongs(member) && !IsAtDailyLimit(member.name))
            .Select(static member => member.name));
        LoopScrollManager.RefreshData(Need<RecyclingList>("Members"));
        ShowSum();
    }

    private void Toggle(GuildMemberUnit member)
    {
        // This is read before the toggle changes below, because switching to manual selection runs
        // Select and empties the set. With "all" on, a click on a selected member therefore leaves
        // nobody selected, and a click on an unselected one leaves only that member.
        bool wasSelected = _listSelect.Contains(member.name);
        if (!wasSelected && IsAtDailyLimit(member.name))
        {
            GuildLife.ShowNotice("GuildBonuAllowTimeMax", Text.Escape(member.name));
            return;
        }
        if (_curType != GUILD_GIVE_OUT_BONUS_ASSIGN)
            Need<Toggle>("toggleSelect").IsOn = true;
        if (wasSelected)
            _listSelect.Remove(member.name);
        else
            _listSelect.Add(member.name);
        LoopScrollManager.RefreshData(Need<RecyclingList>("Members"));
        ShowSum();
    }

    private void OnInputValueChange(string text)
    {
        int value = UtilTools.IntParse(text);
        // The two correcting branches don't update the sum themselves. They rely on the new text
        // raising Changed again, and that second pass reaches ShowSum with a value in range.
        if (value < 0)
            Need<InputField>("textDistribution").Text = "0";
        else if (value > MaxAmount)
        {
            GuildLife.ShowNotice("GuildBonuMax", MaxAmount);
            Need<InputField>("textDistribution").Text = $"{MaxAmount}";
        }
        else
            ShowSum();
    }

    private void ShowSum()
    {
        Need<Text>("textDistributeCount").Content = $"{_listSelect.Count}";
        string sum = $"{Sum:N0}";
        // A sum equal to the pool is still green, in line with the check in Pay.
        Need<Text>("textDistributionTotal").Content = _bonus.Pool < Sum ? LabelTool.RedString(sum) : LabelTool.GreenString(sum);
    }

    /// <summary>The request always lists the selected members by name.</summary>
    private void Pay()
    {
        string reason = Need<InputField>("textReason").Text;
        // The first reason that applies wins, so the player sees one notice at a time. An amount
        // of zero is caught by the sum: 3 members times 0 is below 1. The pool may be used up
        // exactly.
        string? refusal = _listSelect.Count == 0 ? "GuildBonulistNone"
            : Sum < 1 ? "GuildBonuNone"
            : _bonus.Pool < Sum ? "GuildBonuNeedMore"
            : reason.Length == 0 ? "GuildBonuReasonEmpty"
            : FilterManager.IsContainFilterWords(reason) ? "RedPacketPanel_FilterWord"
            : null;
        if (refusal != null)
            GuildLife.ShowNotice(refusal);
        else
            GuildLife.OnLogicSendGuildBonus(reason, GUILD_GIVE_OUT_BONUS_ASSIGN, _listSelect, Amount);
    }
}
