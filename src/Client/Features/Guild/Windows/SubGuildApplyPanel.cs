/*
 * Shows the applications to the guild in a sortable list and sends the officer's answers to the
 * server. The list arrives through a callback and is kept in _applicants; ShowApplicants sorts it
 * and fills the rows. Accepting or refusing only sends a request, and the row goes away when the
 * answer reaches OnAnswer. OnHide drops the list, so the page starts empty and queries again for
 * the next role event.
 */
using Orrin.Client.Features.Social;
using Orrin.Client.Role;
using static Orrin.Client.Features.Social.SystemBtnItem;

namespace Orrin.Client.Features.Guild;

/// <summary>The open applications. Officers accept them one by one, or as many as there is room for.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Apply, IsBox = true, NodePath = "SubPanels/ApplyPanel")]
public sealed class SubGuildApplyPanel : GuildPage
{
    private List<GuildApplyMemberUnit> _applicants = [];
    private SortTitles<GuildApplyMemberUnit> _order = null!;

    protected override bool IsForOfficers => true;

    protected override void OnInit()
    {
        CreateRowPool<PersonRow>(Need("Person"));
        _order = new(this, Need("Titles"), Need<RecyclingList>("People"), ShowApplicants)
        {
            { "ByPower", static applicant => applicant.fight },
            { "ByLevel", static applicant => applicant.level },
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
        // A null member means that the acceptance failed. OnAnswer then ignores the name.
        guild.guildAcceptApplyerCallBack.Add(this, member => OnAnswer(member != null, member?.name));
        guild.guildRefuseApplyerCallBack.Add(this, answer => OnAnswer(answer.IsDone, answer.Name));
        guild.guildRedPointApplyCallBack.Add(this, _ =>
        {
            // The signal doesn't bring the list with it, so an open page asks for it again.
            if (IsOpened)
                GuildLife.OnLogicQueryGuildApplyMember();
        });
        GuildLife.OnLogicQueryGuildApplyMember();
        // The query is answered later through the callback. Until then the page shows what it has,
        // which is the empty state after OnHide.
        ShowApplicants();
    }

    protected override void OnHide() => _applicants = [];

    /// <summary>Keeps the scroll position when the list changes.</summary>
    private void ShowApplicants()
    {
        if (!IsOpened)
            return;
        // The array is a snapshot for the row callback below. Its indexes stay valid even if an
        // answer removes someone from _applicants before a row is filled.
        GuildApplyMemberUnit[] people = [.. _order.Sort(_applicants)];
        Need("NoApply").Active = people.Length == 0;
        Need<Button>("BtnOneKey").Usable = people.Length > 0;
        ShowRows<PersonRow>(Need<RecyclingList>("People"), people.Length, (row, index) =>
        {
            var applicant = people[index];
            row.Show(
                new(applicant.name, applicant.level, "", applicant.sex, applicant.jobPosition) { Power = applicant.fight },
                TextManager.GetUIString(
                    applicant.online == 0 ? "GuildInfoPanel_Memeber_OnLineState4" : "GuildInfoPanel_Memeber_OnLineState1"),
                Of("FriendPanel_Accept", () => GuildLife.OnLogicAcceptApplyMember(applicant.name)),
                Of("FriendPanel_Refuse", () => GuildLife.OnLogicRefuseApplyMember(applicant.name)));
        });
    }

    private void AcceptAll()
    {
        // One more than there is room for, so that the server tells why the others can't join.
        int freeSlots = Guild.guildInfo.maxNum - Guild.guildInfo.num;
        // With 50 places and 48 members, the first three applicants in the displayed order are
        // accepted. A full guild still sends one request, since Math.Max turns zero or less into 0
        // + 1. ToArray completes the query before the first request goes out.
        foreach (var applicant in _order.Sort(_applicants).Take(Math.Max(freeSlots, 0) + 1).ToArray())
            GuildLife.OnLogicAcceptApplyMember(applicant.name);
    }

    private void OnAnswer(bool isDone, string? name)
    {
        if (!IsOpened)
            return;
        // A success is applied to the local list without another query. After a failure the local
        // list may be out of date, so a new one is requested, and its callback redraws the rows.
        if (isDone)
            _applicants.RemoveAll(applicant => applicant.name == name);
        else
            GuildLife.OnLogicQueryGuildApplyMember();
        ShowApplicants();
    }
}
