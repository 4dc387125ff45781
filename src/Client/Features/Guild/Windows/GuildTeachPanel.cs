using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The members who can teach the player or learn from the player. It also shows requests for lessons.</summary>
public sealed class GuildTeachPanel : PanelLogic
{
    private readonly List<GuildTeachItem> _rows = [];
    private readonly Dictionary<string, (GuildTeachItem Row, GuildBeTeachType Type, double End)> _invitations = [];

    /// <summary>The partner of the next request, and that partner's role in the lesson. Members of one level can have both.</summary>
    private (string Name, EmTeachType Type) _next = ("", default);

    internal override bool AwaitsOtherPlayers => true;

    /// <summary>Requests a lesson with this partner as soon as the list of partners arrives.</summary>
    /// <param name="type">The partner's role in the lesson.</param>
    public void RequestAgain(string partner, EmTeachType type) => _next = (partner, type);

    /// <summary>Adds a request for a lesson. Another one from the same player replaces it.</summary>
    /// <param name="end">When the request expires.</param>
    public void AddInviteItem(string targetName, GuildBeTeachType type, double end)
    {
        Need("goSend").Active = Need("goGet").Active = false;
        Need("goList").Active = true;
        var row = _invitations.TryGetValue(targetName, out var known) ? known.Row : MakeRow(Need("listItemParent"));
        _invitations[targetName] = (row, type, end);
        row.ShowInvitation(targetName, type, end - World.Clock.RealTime, () => DelInviteItem(targetName));
        Need("goListEmpty").Active = false;
    }

    protected override void OnInit() => BindButton("CloseBtn", () =>
    {
        _invitations.Clear();
        HideSelf();
    });

    protected override void OnRole(CRoleObject role)
    {
        var teaching = role.Get<GuildTeaching>();
        teaching.guildTeachListCallback.Add(this, ShowPartners);
        teaching.guildTeachCountCallback.Add(this, RefreshTeachCount);
        role.Get<Friendships>().friendRecord.Changed.Add(this, _ => _rows.ForEach(static row => row.ShowFriend()));
        RefreshTeachCount(teaching);
        if (TemplateManager.GetTemplateData<GuildTeachRewardData>()?.GetTpl(role.mLevel) is { } row)
        {
            AwardCells.Show(Need("sendAwardParent"), AwardManager.ConvertToList(row.SendReward));
            AwardCells.Show(Need("getAwardParent"), AwardManager.ConvertToList(row.GetReward));
        }
        GuildLife.OnLogicTeachList();
    }

    /// <summary>Open requests are shown again, also in the next scene, unless the player closes the window or leaves the game.</summary>
    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("sendAwardParent"));
        AwardCells.Recycle(Need("getAwardParent"));
        if (!forceClose)
            foreach (var (name, (_, type, end)) in _invitations)
                GuildTeaching.ShowRequest(name, type, end);
    }

    private GuildTeachItem MakeRow(Node parent)
    {
        Node node = Need("GTItem").Copy(parent);
        node.Active = true;
        var row = node.GetOrAddComponent<GuildTeachItem>();
        row.Init();
        return row;
    }

    private void DelInviteItem(string name)
    {
        if (_invitations.Remove(name, out var invitation))
            invitation.Row.Node.Destroy();
        Need("goListEmpty").Active = _invitations.Count == 0;
        if (_invitations.Count == 0)
            HideSelf();
    }

    private void ShowPartners((List<GuildTeachUnit> Teachers, List<GuildTeachUnit> Learners) lists)
    {
        foreach (var row in _rows)
            row.Node.Destroy();
        _rows.Clear();
        AddPartners(lists.Teachers, Need("getItemParent"), EmTeachType.EM_TEACH_SENDER);
        AddPartners(lists.Learners, Need("sendItemParent"), EmTeachType.EM_TEACH_RECIVER);
        Need("goGetEmpty").Active = lists.Teachers.Count == 0;
        Need("goSendEmpty").Active = lists.Learners.Count == 0;
        _next = ("", default);
    }

    private void AddPartners(List<GuildTeachUnit> partners, Node parent, EmTeachType type)
    {
        foreach (var partner in partners)
        {
            var row = MakeRow(parent);
            _rows.Add(row);
            row.ShowPartner(partner, type);
            if ((partner.name, type) == _next)
                row.OnClickApplyBtn();
        }
    }

    private void RefreshTeachCount(GuildTeaching teaching)
    {
        static string Left(int done, int max) => $"{Math.Max(max - done, 0)}/{max}";
        BindTextFormat(Need<Text>("textSendTime"), "GuildTeachLeft", Left(teaching.GuildTeachSendTime, GuildTeaching.MaxLessonsGiven));
        BindTextFormat(Need<Text>("textGetTime"), "GuildTeachLeft", Left(teaching.GuildTeachGetTime, GuildTeaching.MaxLessonsTaken));
    }
}
