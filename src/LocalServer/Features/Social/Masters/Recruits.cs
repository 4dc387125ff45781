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

    /// <summary>The traveller's rank as a master.</summary>
    public int Rank { get; set; }

    public string GetKey() => Name;
}

public sealed class RecruitRules : TemplateDict<string, Recruit>;

/// <summary>Notices of players who look for a master or for apprentices.</summary>
internal sealed class Recruits : IFeature
{
    private const int SeeksMaster = 1;
    private const int MaxTextLength = 60;
    private const int MaxNotes = 50;

    /// <summary>The shortest interval between two notices of a player, as each one is announced to all players.</summary>
    private static readonly TimeSpan s_postInterval = TimeSpan.FromSeconds(30);

    /// <summary>The notices of players, the latest last.</summary>
    private sealed class Board
    {
        public List<Note> Notes { get; } = [];
    }

    private sealed record Note(long Uid, int Kind, string Says);

    private sealed class Posts
    {
        public DateTimeOffset Last { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(CSMasterAprtcMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, message, handler);

        features.OnEntering(static player =>
        {
            if (player.Traveller is not null && player.World.Rules.Get<RecruitRules>().Find(player.Name) is { Rank: > 0 and var rank })
                player.Set(ObjPropDefine.TopTeacherLv, rank);
        });
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_QUERY_RECRUIT, static (player, request) => Show(player, request.Int() == SeeksMaster));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_ISSUE_RECRUIT,
            static (player, request) => Post(player, request.Int() == SeeksMaster ? SeeksMaster : 0, request.Text().Trim()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_CANCLE_RECRUIT, static (player, _) => Withdraw(player));
    }

    public static void Withdraw(Player player) => player.World.Notes<Board>().Notes.RemoveAll(note => note.Uid == player.Uid);

    /// <summary>Shows notices of possible masters to players who look for one, and of possible apprentices to others.</summary>
    private static void Show(Player player, bool seeksMaster)
    {
        GameWorld world = player.World;
        IEnumerable<Note> ofTravellers = world.Rules.Get<RecruitRules>().GetAll()
            .Select(row => world.Role(row.Name) is { } traveller ? new Note(traveller.Uid, row.Kind, row.Says) : null).OfType<Note>();
        object[][] entries =
        [
            .. from note in Enumerable.Reverse(world.Notes<Board>().Notes).Concat(ofTravellers)
               let role = world.Role(note.Uid)
               where role is not null && role != player && note.Kind == SeeksMaster != seeksMaster
                   && (seeksMaster ? Masters.Refusal(role, player) : Masters.Refusal(player, role)) is null
               select (object[])[$"{role.Uid}", new WideStr(role.Name), role.Nation, role.Sex, role.Career, role.Level,
                   new WideStr(note.Says), role.Power],
        ];
        Masters.Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_QUERY_RECRUIT, [entries.Length, .. entries.SelectMany(static entry => entry)]);
    }

    private static void Post(Player player, int kind, string text)
    {
        if (text.Length is 0 or > MaxTextLength || player.World.Now < player.State<Posts>().Last + s_postInterval)
        {
            Notices.Show(player, "master_call_soon");
            return;
        }
        player.State<Posts>().Last = player.World.Now;
        Withdraw(player);
        List<Note> notes = player.World.Notes<Board>().Notes;
        notes.Add(new Note(player.Uid, kind, text));
        if (notes.Count > MaxNotes)
            notes.RemoveAt(0);
        foreach (Player receiver in player.World.Players)
            Masters.Send(receiver, SCMasterAprtcMsg.SC_MASTERAPRTC_RECRUIT_ISSUE, kind, new WideStr(player.Name));
    }
}
