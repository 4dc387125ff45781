/*
 * Lets the player pick members from a list that the server sends and calls them in together.
 * OnRole listens for the list before requesting it, and the reply replaces the rows and clears the
 * choice. Clicks only change the set of names in _chosen, and nothing is sent until btnComfirm is
 * pressed.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Calls in members who haven't signed up.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.CallMembers, IsBox = true)]
public sealed class SubCallMemberPanel : Page
{
    /// <summary>
    /// Holds names from the current list only, since a new list clears it.
    /// </summary>
    private readonly HashSet<string> _chosen = [];
    private List<GuildCallMemberInfo> _listCallMemeberInfos = [];
    private NodeCopies? _members;

    protected override void OnInit()
    {
        _members = new(Need("Candidate"));
        BindButton("Beside", Hide);
        BindButton("CloseCall", Hide);
        BindButton("btnChooseAll", () =>
        {
            // Must be read before Clear. With 3 of 5 chosen the button selects all 5, with 5 of 5
            // it selects none.
            bool all = _chosen.Count < _listCallMemeberInfos.Count;
            _chosen.Clear();
            if (all)
                _chosen.UnionWith(_listCallMemeberInfos.Select(static member => member.Name));
            ShowMembers();
        });
        BindButton("btnComfirm", () =>
        {
            // Without a choice the click sends nothing and the window stays open.
            if (_chosen.Count == 0)
                return;
            GuildMatch.OnLogicRequestGFCCallGuildMember(_chosen);
            Hide();
        });
    }

    protected internal override Button FindEnterButton() => Need<Button>("btnComfirm");

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildMatch>().GCFCallListCallBack.Add(this, OnMsgRespondList);
        // Empties the rows and the choice until the reply arrives, so nothing from an earlier list
        // can be confirmed.
        OnMsgRespondList([]);
        GuildMatch.OnLogicRequsetGFCCallGulidMemberList();
    }

    private void OnMsgRespondList(List<GuildCallMemberInfo> members)
    {
        _listCallMemeberInfos = members;
        _chosen.Clear();
        ShowMembers();
    }

    private void ShowMembers()
    {
        Need("Nobody").Active = _listCallMemeberInfos.Count == 0;
        _members!.Show(_listCallMemeberInfos, (row, member) =>
        {
            row.Find("Name")!.GetComponent<Text>()!.Content = Text.Escape(member.Name);
            row.Find("About")!.GetComponent<Text>()!.Content =
                UtilTools.FormatWith(TextManager.GetUIString("GuildFight_Member"), member.Lv,
                    TextManager.GetUIString($"CreateRole_Career_0{member.job}"), member.BattleAbility);
            row.Find("Chosen")!.Active = _chosen.Contains(member.Name);
            BindButton(row.GetComponent<Button>(), () =>
            {
                // Remove returns false if the name wasn't chosen, so one click toggles it. Only
                // this row's mark changes, without rebuilding the list.
                if (!_chosen.Remove(member.Name))
                    _chosen.Add(member.Name);
                row.Find("Chosen")!.Active = _chosen.Contains(member.Name);
            });
        });
    }
}
