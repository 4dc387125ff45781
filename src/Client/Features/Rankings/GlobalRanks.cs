using Orrin.Client.App;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Rankings;

/// <summary>
/// The rankings across all servers. A web service keeps them, if the settings name one. A request returns false when it isn't sent. If it
/// fails later, its callback doesn't run. <code>role.Get&lt;GlobalRanks&gt;().GetGlobalScore("levels", uid, values => …);</code>
/// </summary>
public sealed class GlobalRanks : RoleFeature
{
    public const int GLOBALRANK_MAX_SHOW_ROWS = 50;

    /// <summary>Takes the place of a list's name in the address, for data that belongs to no list.</summary>
    private const string NoList = "Global";

    /// <summary>Raised for each successful response.</summary>
    public Listeners<(GlobalRankREQ Request, ValueList Values)> global_rank_callbacks { get; } = new();

    /// <summary>The address of the service; empty without one.</summary>
    private static string simple_url =>
        Config.GetStringHttpVal("GlobalRank") is { Length: > 0 } address ? $"{address.TrimEnd('/')}/" : "";

    /// <summary>Requests rows of a list, <see cref="GLOBALRANK_MAX_SHOW_ROWS"/> at most.</summary>
    /// <param name="rank_start">The number of rows to skip.</param>
    public bool GetGlobalRank(string rankName, int rank_start, int rows, Action<ValueList>? callback = null) =>
        rankName.Length > 0 && Send(rankName, GlobalRankREQ.REQ_GET_RANGE, callback,
            rankName, rank_start + 1, rank_start + Math.Clamp(rows, 0, GLOBALRANK_MAX_SHOW_ROWS));

    /// <summary>Requests a player's rank in a list.</summary>
    public bool GetGlobalRank(string rankName, string uid, Action<ValueList>? callback = null) =>
        SendForPlayer(uid, rankName, GlobalRankREQ.REQ_GET_RANK, callback);

    /// <summary>Requests a player's score in a list.</summary>
    public bool GetGlobalScore(string rankName, string uid, Action<ValueList>? callback = null) =>
        SendForPlayer(uid, rankName, GlobalRankREQ.REQ_GET_SCORE, callback);

    /// <summary>Requests the extra data of a player in a list.</summary>
    public bool GetGlobalExtra(string rankName, string uid, Action<ValueList>? callback = null) =>
        SendForPlayer(uid, rankName, GlobalRankREQ.REQ_GET_EXTRA, callback);

    /// <summary>Requests a player's data that belongs to no list.</summary>
    public bool GetGlobalData(string uid, Action<ValueList>? callback = null) =>
        Send(NoList, GlobalRankREQ.REQ_GET_GLOBAL_DATA, callback, uid);

    private bool SendForPlayer(string uid, string rankName, GlobalRankREQ request, Action<ValueList>? callback) =>
        rankName.Length > 0 && uid.Length > 0 && Send(rankName, request, callback, rankName, uid);

    private bool Send(string path, GlobalRankREQ request, Action<ValueList>? callback, params object[] values)
    {
        if (simple_url.Length == 0)
            return false;
        var message = new ValueList();
        foreach (object value in (object[])[0, (int)request, .. values])
        {
            object sent = value;
            GameCommand.AddObjectArgs(ref message, ref sent);
        }
        return GlobalRankQuery.PostRequest($"{simple_url}{path}/", message, (args, state) => OnGlobaRank(args, state, request, callback));
    }

    /// <summary>The second value repeats the request.</summary>
    private void OnGlobaRank(ValueList args, WebLoadStatus state, GlobalRankREQ request, Action<ValueList>? callback)
    {
        if (HasEnded || state != WebLoadStatus.WLS_SUCCESS || args.GetInt32(1) != (int)request)
            return;
        callback?.Invoke(args);
        global_rank_callbacks.Raise((request, args));
    }
}
