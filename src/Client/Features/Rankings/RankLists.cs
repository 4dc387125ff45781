using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>
/// Who is the best at what. The server keeps the lists, which have their names in <see cref="RankDefine"/>; windows ask for pages of them.
/// </summary>
public sealed class RankLists : RoleFeature
{
    private const int Page = 1;
    private const int OwnRow = 2;
    private const int HeadLength = 7;

    /// <summary>The server answers the questions about a list in their order.</summary>
    private readonly Dictionary<(int Purpose, string List), Queue<Action<List<RankRow>>>> _waiting = [];

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_RANKING, OnRank);

    /// <summary>
    /// Asks for a page of a list, sorted by place. Who asks anew before the answer hears both, the newer one last.
    /// <code>ranks.QueryRankProp(RankDefine.ARENA_RANK, 1, 50, Show, "player_nation", 1);</code>
    /// </summary>
    /// <param name="startIndex">The first place, from 1.</param>
    /// <param name="conditions">Pairs of a name and a value: "player_nation" ("guild_nation" for guilds), "player_career". Places then
    /// count among those.</param>
    /// <returns>False when the question couldn't be sent; then no answer comes.</returns>
    public bool QueryRankProp(string rankName, int startIndex, int count, Action<List<RankRow>> callback, params object[] conditions) =>
        Ask(Page, rankName, startIndex, count, callback, 0, conditions);

    /// <summary>Asks where the player stands himself, or his guild. No row means that he isn't in the list.</summary>
    /// <inheritdoc cref="QueryRankProp"/>
    public bool QueryOwnRank(string rankName, Action<List<RankRow>> callback, params object[] conditions) => Ask(
        OwnRow, rankName, 1, 1, callback, 1,
        RankDefine.IsOfGuilds(rankName)
            ? ["guild_name", WideStr.Make(Role.GuildName), .. conditions]
            : ["player_name", WideStr.Make(Role.Name), .. conditions]);

    private bool Ask(int purpose, string list, int from, int count, Action<List<RankRow>> callback, int queryCount, object[] conditions)
    {
        if (!GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RANKING, [1, purpose, list, from, count, queryCount, .. conditions]))
            return false;
        if (!_waiting.TryGetValue((purpose, list), out var callbacks))
            _waiting.Add((purpose, list), callbacks = []);
        callbacks.Enqueue(callback);
        return true;
    }

    private void OnRank(MessageValues read)
    {
        int purpose = read.Skip().Int();
        string list = read.Text();
        int rows = read.Skip().Skip().Int();
        int width = read.Int();
        if (!_waiting.TryGetValue((purpose, list), out var callbacks) || !callbacks.TryDequeue(out var callback))
            return;

        // No count is believed beyond the end of the message.
        rows = width < 1 ? 0 : Math.Clamp(rows, 0, (read.All.GetCount() - HeadLength) / width);
        callback([.. Enumerable.Range(0, rows)
            .Select(row => RankRow.Read(list, read.All, HeadLength + row * width))
            .OrderBy(static row => row.localNum)]);
    }
}
