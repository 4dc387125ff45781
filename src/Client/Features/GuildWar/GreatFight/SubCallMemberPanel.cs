using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Calls members into the fight who haven't signed up.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.CallMembers, IsOver = true)]
public sealed class SubCallMemberPanel : Page
{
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
            bool all = _chosen.Count < _listCallMemeberInfos.Count;
            _chosen.Clear();
            if (all)
                _chosen.UnionWith(_listCallMemeberInfos.Select(static one => one.Name));
            ShowMembers();
        });
        BindButton("btnComfirm", () =>
        {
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
        _members!.Show(_listCallMemeberInfos, (row, one) =>
        {
            row.Find("Name")!.GetComponent<Text>()!.Content = Text.Escape(one.Name);
            row.Find("About")!.GetComponent<Text>()!.Content =
                UtilTools.FormatWith(TextManager.GetUIString("GuildFight_Member"), one.Lv,
                    TextManager.GetUIString($"CreateRole_Career_0{one.job}"), one.BattleAbility);
            row.Find("Chosen")!.Active = _chosen.Contains(one.Name);
            BindButton(row.GetComponent<Button>(), () =>
            {
                if (!_chosen.Remove(one.Name))
                    _chosen.Add(one.Name);
                row.Find("Chosen")!.Active = _chosen.Contains(one.Name);
            });
        });
    }
}
