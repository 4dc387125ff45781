using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>A traveller who always looks for a master, or for apprentices. Only the server reads this table.</summary>
public sealed class Recruit : ITemplate<string>
{
    public string Name { get; set; } = "";

    /// <summary>1 looks for a master, 0 for apprentices.</summary>
    public int Kind { get; set; }

    public string Says { get; set; } = "";

    /// <summary>Which rank he has among the masters.</summary>
    public int Rank { get; set; }

    public string GetKey() => Name;
}

public sealed class RecruitRules : TemplateDict<string, Recruit>;

/// <summary>Who looks for a master, and who for apprentices.</summary>
internal sealed class Recruits : IFeature
{
    private const int ForMaster = 1;
    private const int Longest = 60;
    private const int Most = 50;

    /// <summary>Nobody calls out over the whole world more often.</summary>
    private static readonly TimeSpan s_breath = TimeSpan.FromSeconds(30);

    /// <summary>What players have put up, the latest last.</summary>
    private sealed class Board
    {
        public List<Note> Notes { get; } = [];
    }

    private sealed record Note(long Uid, int Kind, string Says);

    private sealed class Voice
    {
        public DateTimeOffset Last { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(CSMasterAprtcMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, about, answer);

        features.OnArriving(static player =>
        {
            if (player.Traveller is not null && player.World.Rules.Get<RecruitRules>().Find(player.Name) is { Rank: > 0 and var rank })
                player.Set(ObjPropDefine.TopTeacherLv, rank);
        });
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_QUERY_RECRUIT, static (player, request) => Show(player, request.Int() == ForMaster));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_ISSUE_RECRUIT,
            static (player, request) => PutUp(player, request.Int() == ForMaster ? ForMaster : 0, request.Text().Trim()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_CANCLE_RECRUIT, static (player, _) => Withdraw(player));
    }

    public static void Withdraw(Player player) => player.World.Notes<Board>().Notes.RemoveAll(note => note.Uid == player.Uid);

    /// <summary>Who looks for a master sees those who would take him, and the other way round.</summary>
    private static void Show(Player player, bool seeksMaster)
    {
        GameWorld world = player.World;
        IEnumerable<Note> known = world.Rules.Get<RecruitRules>().GetAll()
            .Select(row => world.Role(row.Name) is { } traveller ? new Note(traveller.Uid, row.Kind, row.Says) : null).OfType<Note>();
        object[][] entries =
        [
            .. from note in Enumerable.Reverse(world.Notes<Board>().Notes).Concat(known)
               let one = world.Role(note.Uid)
               where one is not null && one != player && note.Kind == ForMaster != seeksMaster
                   && (seeksMaster ? Masters.Hindrance(one, player) : Masters.Hindrance(player, one)) is null
               select (object[])[$"{one.Uid}", new WideStr(one.Name), one.Nation, one.Sex, one.Job, one.Level,
                   new WideStr(note.Says), one.Power],
        ];
        Masters.Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_QUERY_RECRUIT, [entries.Length, .. entries.SelectMany(static entry => entry)]);
    }

    private static void PutUp(Player player, int kind, string says)
    {
        if (says.Length is 0 or > Longest || player.World.Now < player.State<Voice>().Last + s_breath)
        {
            Notices.Tell(player, "master_call_soon");
            return;
        }
        player.State<Voice>().Last = player.World.Now;
        Withdraw(player);
        List<Note> notes = player.World.Notes<Board>().Notes;
        notes.Add(new Note(player.Uid, kind, says));
        if (notes.Count > Most)
            notes.RemoveAt(0);
        foreach (Player one in player.World.Players)
            Masters.Tell(one, SCMasterAprtcMsg.SC_MASTERAPRTC_RECRUIT_ISSUE, kind, new WideStr(player.Name));
    }
}
