using Orrin.Client.Features.Social;
using Orrin.Client.Role;
using static Orrin.Client.Features.Social.SystemBtnItem;

namespace Orrin.Client.Features.Guild;

/// <summary>Who wants to join. The officers take them in one by one, or all for whom there is room.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Apply, IsOver = true, At = "SubPanels/ApplyPanel")]
public sealed class SubGuildApplyPanel : GuildPage
{
    private List<GuildApplyMemberUnit> _applicants = [];
    private SortTitles<GuildApplyMemberUnit> _order = null!;

    protected override bool IsForOfficers => true;

    protected override void OnInit()
    {
        PoolRows<PersonRow>(Need("Person"));
        _order = new(this, Need("Titles"), Need<RecyclingList>("People"), ShowApplicants)
        {
            { "ByPower", static one => one.fight },
            { "ByLevel", static one => one.level },
        };
        BindClosing();
        BindButton("BtnOneKey", AcceptAll);
    }

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildApplyerListCallBack.Add(this, applicants =>
        {
            _applicants = applicants;
            ShowApplicants();
        });
        guild.guildAcceptApplyerCallBack.Add(this, member => OnAnswer(member != null, member?.name));
        guild.guildRefuseApplyerCallBack.Add(this, answer => OnAnswer(answer.IsDone, answer.Name));
        guild.guildRedPointApplyCallBack.Add(this, _ =>
        {
            if (IsOpened)
                GuildLife.OnLogicQueryGuildApplyMember();
        });
        GuildLife.OnLogicQueryGuildApplyMember();
        ShowApplicants();
    }

    protected override void OnHide() => _applicants = [];

    /// <summary>Whoever looks further down stays there while others are taken in, or come.</summary>
    private void ShowApplicants()
    {
        if (!IsOpened)
            return;
        GuildApplyMemberUnit[] people = [.. _order.Sort(_applicants)];
        Need("NoApply").Active = people.Length == 0;
        Need<Button>("BtnOneKey").Usable = people.Length > 0;
        ShowRows<PersonRow>(Need<RecyclingList>("People"), people.Length, (row, index) =>
        {
            var one = people[index];
            row.Show(
                new(one.name, one.level, "", one.sex, one.jobPosition) { Power = one.fight },
                TextManager.GetUIString(one.online == 0 ? "GuildInfoPanel_Memeber_OnLineState4" : "GuildInfoPanel_Memeber_OnLineState1"),
                Of("FriendPanel_Accept", () => GuildLife.OnLogicAcceptApplyMember(one.name)),
                Of("FriendPanel_Refuse", () => GuildLife.OnLogicRefuseApplyMember(one.name)));
        });
    }

    private void AcceptAll()
    {
        // One more than there is room for: the server says why the others have to wait.
        int room = Guild.guildInfo.maxNum - Guild.guildInfo.num;
        foreach (var one in _order.Sort(_applicants).Take(Math.Max(room, 0) + 1).ToArray())
            GuildLife.OnLogicAcceptApplyMember(one.name);
    }

    private void OnAnswer(bool isDone, string? name)
    {
        if (!IsOpened)
            return;
        if (isDone)
            _applicants.RemoveAll(one => one.name == name);
        else
            GuildLife.OnLogicQueryGuildApplyMember();
        ShowApplicants();
    }
}
