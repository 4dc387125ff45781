using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>The rankings. The server keeps them under the names in <see cref="RankDefine"/>, and windows request pages of them.</summary>
public sealed class RankLists : RoleFeature
{
    private const int PageRequest = 1;
    private const int OwnRankRequest = 2;
    private const int HeaderLength = 7;

    /// <summary>The server answers the requests for a list in their order.</summary>
    private readonly Dictionary<(int Purpose, string List), Queue<Action<List<RankRow>>>> _pending = [];

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_RANKING, OnRank);

    /// <summary>
    /// Requests a page of a list, sorted by rank. Several requests can be pending; each callback gets its own answer.
    /// <code>ranks.QueryRankProp(RankDefine.ARENA_RANK, 1, 50, Show, "player_nation", 1);</code>
    /// </summary>
    /// <param name="startIndex">The first rank, from 1.</param>
    /// <param name="conditions">Pairs of a name and a value: "player_nation" ("guild_nation" for guilds), "player_career". Ranks then count
    /// among the matching rows.</param>
    /// <returns>False if the request couldn't be sent. Then the callback doesn't run.</returns>
    public bool QueryRankProp(string rankName, int startIndex, int count, Action<List<RankRow>> callback, params object[] conditions) =>
        Send(PageRequest, rankName, startIndex, count, callback, 0, conditions);

    /// <summary>Requests the rank of the player, or of the player's guild. Without a rank, the callback gets an empty list.</summary>
    /// <inheritdoc cref="QueryRankProp"/>
    public bool QueryOwnRank(string rankName, Action<List<RankRow>> callback, params object[] conditions) => Send(
        OwnRankRequest, rankName, 1, 1, callback, 1,
        RankDefine.IsOfGuilds(rankName)
            ? ["guild_name", WideStr.Make(Role.GuildName), .. conditions]
            : ["player_name", WideStr.Make(Role.Name), .. conditions]);

    private bool Send(int purpose, string list, int from, int count, Action<List<RankRow>> callback, int queryCount, object[] conditions)
    {
        if (!GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RANKING, [1, purpose, list, from, count, queryCount, .. conditions]))
            return false;
        if (!_pending.TryGetValue((purpose, list), out var callbacks))
            _pending.Add((purpose, list), callbacks = []);
        callbacks.Enqueue(callback);
        return true;
    }

    private void OnRank(MessageValues message)
    {
        int purpose = message.Skip().Int();
        string list = message.Text();
        int rows = message.Skip().Skip().Int();
        int width = message.Int();
        if (!_pending.TryGetValue((purpose, list), out var callbacks) || !callbacks.TryDequeue(out var callback))
            return;

        // A wrong count mustn't lead beyond the end of the message.
        rows = width < 1 ? 0 : Math.Clamp(rows, 0, (message.All.GetCount() - HeaderLength) / width);
        callback([.. Enumerable.Range(0, rows)
            .Select(row => RankRow.Read(list, message.All, HeaderLength + row * width))
            .OrderBy(static row => row.localNum)]);
    }
}
