using Orrin.Client.Features.Chat;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildGiveoutBonusType;

namespace Orrin.Client.Features.Guild;

/// <summary>The officers pay a bonus to members who deserve it: to all, to those with a post, or to some.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Bonu, IsOver = true, At = "SubPanels/BonuPanel")]
public sealed class SubGuildBonuPanel : GuildPage
{
    private readonly HashSet<string> _listSelect = [];
    private List<GuildMemberUnit> _orgMemberList = [];
    private SortTitles<GuildMemberUnit> _order = null!;
    private GuildBonus _bonus = new(0, 0, []);
    private GuildGiveoutBonusType _curType = GUILD_GIVE_OUT_BONUS_ASSIGN;

    protected override bool IsForOfficers => true;

    private static int MostEach => GameConfigManager.GetIntVal("MaxGuildAllowCount");

    private int Each => UtilTools.IntParse(Need<InputField>("textDistribution").Text);

    private long Sum => (long)Each * _listSelect.Count;

    protected override void OnInit()
    {
        BindClosing();
        PoolRows<GuildMemberItem>(Need("GuildMemberItem"));
        _order = new(this, Need("Titles"), Need<RecyclingList>("Members"), ShowMembers)
        {
            { "Title4", static member => -member.guildPosition },
            { "Title3", static member => member.level },
            { "Title5", static member => member.fight },
            { "Title6", static member => member.maxContribution },
            { "Title7", static member => member.online == GuildMemberUnit.Online ? 1 : -member.offlinehours },
        };
        BindToggle(Need<Toggle>("toggleAll"), isOn => Choose(isOn, GUILD_GIVE_OUT_BONUS_ALL, static _ => true));
        BindToggle(Need<Toggle>("togglePosiotn"),
            isOn => Choose(isOn, GUILD_GIVE_OUT_BONUS_ELITE, static member => member.guildPosition <= (int)GuildPosition.ELITE));
        BindToggle(Need<Toggle>("toggleSelect"), isOn => Choose(isOn, GUILD_GIVE_OUT_BONUS_ASSIGN, static _ => false));
        Need<InputField>("textDistribution").Changed.Add(this, OnInputValueChange);
        BindButton("BtnList", static () => GuildPanel.OpenPage<SubGuildBonuListPanel>());
        BindButton("BtnHelp", static () =>
            GuildPanel.OpenPage<SubGuildHelpPanel>(static page => page.Explain(TextManager.GetUIString("GuildBonuDHelp") ?? "")));
        BindButton(Need<Button>("BtnSend"), Pay, coolTime: 1);
    }

    /// <summary>Each time anew: nobody is chosen, and the usual reason stands there.</summary>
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

            // Whoever has left since he was chosen gets nothing.
            _listSelect.IntersectWith(members.Select(static member => member.name));
            ShowMembers();
        });
        role.Get<GuildLife>().guildBonusCallBack.Add(this, ShowBonus);
        ShowBonus(new(0, 0, []));
        GuildLife.OnLogicQueryGuildMember();
        GuildLife.OnLogicGetGuildBonusInfo();
    }

    protected override void OnHide()
    {
        _listSelect.Clear();
        _orgMemberList = [];
        Need<InputField>("textDistribution").Text = "";
    }

    /// <summary>He has had as much as anybody may get in a day.</summary>
    private bool HasEnough(string name) =>
        _bonus.Paid.TryGetValue(name, out int times) && times >= GameConfigManager.GetIntVal("MaxGuildAllowTimes");

    private void ShowMembers()
    {
        if (!IsOpened)
            return;
        GuildMemberUnit[] members = [.. _order.Sort(_orgMemberList.Order())];
        Need("emptyGo").Active = members.Length == 0;
        StartRows<GuildMemberItem>(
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
        if (_listSelect.Overlaps(bonus.Paid.Keys))
        {
            // They have theirs, so those who are left aren't "all" any more, and a press on that chooses anew.
            _listSelect.ExceptWith(bonus.Paid.Keys);
            _curType = GUILD_GIVE_OUT_BONUS_ASSIGN;
            Need<Toggle>("toggleSelect").SetSilently(true);
        }
        LoopScrollManager.RefreshData(Need<RecyclingList>("Members"));
        ShowSum();
    }

    private void Choose(bool isOn, GuildGiveoutBonusType type, Func<GuildMemberUnit, bool> belongs)
    {
        if (!isOn)
            return;
        _curType = type;
        _listSelect.Clear();
        _listSelect.UnionWith(_orgMemberList
            .Where(member => belongs(member) && !HasEnough(member.name))
            .Select(static member => member.name));
        LoopScrollManager.RefreshData(Need<RecyclingList>("Members"));
        ShowSum();
    }

    private void Toggle(GuildMemberUnit member)
    {
        bool wasChosen = _listSelect.Contains(member.name);
        if (!wasChosen && HasEnough(member.name))
        {
            GuildLife.Tell("GuildBonuAllowTimeMax", Text.Escape(member.name));
            return;
        }
        if (_curType != GUILD_GIVE_OUT_BONUS_ASSIGN)
            Need<Toggle>("toggleSelect").IsOn = true;
        if (wasChosen)
            _listSelect.Remove(member.name);
        else
            _listSelect.Add(member.name);
        LoopScrollManager.RefreshData(Need<RecyclingList>("Members"));
        ShowSum();
    }

    private void OnInputValueChange(string text)
    {
        int value = UtilTools.IntParse(text);
        if (value < 0)
            Need<InputField>("textDistribution").Text = "0";
        else if (value > MostEach)
        {
            GuildLife.Tell("GuildBonuMax", MostEach);
            Need<InputField>("textDistribution").Text = $"{MostEach}";
        }
        else
            ShowSum();
    }

    private void ShowSum()
    {
        Need<Text>("textDistributeCount").Content = $"{_listSelect.Count}";
        string sum = $"{Sum:N0}";
        Need<Text>("textDistributionTotal").Content = _bonus.Pool < Sum ? LabelTool.RedString(sum) : LabelTool.GreenString(sum);
    }

    /// <summary>Whoever they are, they are named one by one.</summary>
    private void Pay()
    {
        string reason = Need<InputField>("textReason").Text;
        string? refusal = _listSelect.Count == 0 ? "GuildBonulistNone"
            : Sum < 1 ? "GuildBonuNone"
            : _bonus.Pool < Sum ? "GuildBonuNeedMore"
            : reason.Length == 0 ? "GuildBonuReasonEmpty"
            : FilterManager.IsContainFilterWords(reason) ? "RedPacketPanel_FilterWord"
            : null;
        if (refusal != null)
            GuildLife.Tell(refusal);
        else
            GuildLife.OnLogicSendGuildBonus(reason, GUILD_GIVE_OUT_BONUS_ASSIGN, _listSelect, Each);
    }
}
