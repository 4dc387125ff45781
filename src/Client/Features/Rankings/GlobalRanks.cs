using Orrin.Client.App;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Rankings;

/// <summary>
/// Who is the best at what on all servers together. A service on the web keeps these lists, where the settings name one. A question
/// returns false when it isn't sent; one that fails on its way is logged, and no answer comes.
/// <code>role.Get&lt;GlobalRanks&gt;().GetGlobalScore("levels", uid, values => …);</code>
/// </summary>
public sealed class GlobalRanks : RoleFeature
{
    public const int GLOBALRANK_MAX_SHOW_ROWS = 50;

    private const string AllLists = "Global";

    /// <summary>Told of every answer, whoever has asked.</summary>
    public Listeners<(GlobalRankREQ About, ValueList Values)> global_rank_callbacks { get; } = new();

    /// <summary>Where the service is; empty without one.</summary>
    private static string simple_url =>
        Config.GetStringHttpVal("GlobalRank") is { Length: > 0 } address ? $"{address.TrimEnd('/')}/" : "";

    /// <summary>Asks for rows of a list, <see cref="GLOBALRANK_MAX_SHOW_ROWS"/> at most.</summary>
    /// <param name="rank_start">How many of the best to pass over.</param>
    public bool GetGlobalRank(string rankName, int rank_start, int rows, Action<ValueList>? callback = null) =>
        rankName.Length > 0 && Ask(rankName, GlobalRankREQ.REQ_GET_RANGE, callback,
            rankName, rank_start + 1, rank_start + Math.Clamp(rows, 0, GLOBALRANK_MAX_SHOW_ROWS));

    /// <summary>Asks for a player's place in a list.</summary>
    public bool GetGlobalRank(string rankName, string uid, Action<ValueList>? callback = null) =>
        AskAbout(uid, rankName, GlobalRankREQ.REQ_GET_RANK, callback);

    /// <summary>Asks what a player has reached in a list.</summary>
    public bool GetGlobalScore(string rankName, string uid, Action<ValueList>? callback = null) =>
        AskAbout(uid, rankName, GlobalRankREQ.REQ_GET_SCORE, callback);

    /// <summary>Asks what else a list says of a player.</summary>
    public bool GetGlobalExtra(string rankName, string uid, Action<ValueList>? callback = null) =>
        AskAbout(uid, rankName, GlobalRankREQ.REQ_GET_EXTRA, callback);

    /// <summary>Asks what the service knows of a player beside the lists.</summary>
    public bool GetGlobalData(string uid, Action<ValueList>? callback = null) =>
        Ask(AllLists, GlobalRankREQ.REQ_GET_GLOBAL_DATA, callback, uid);

    private bool AskAbout(string uid, string rankName, GlobalRankREQ about, Action<ValueList>? callback) =>
        rankName.Length > 0 && uid.Length > 0 && Ask(rankName, about, callback, rankName, uid);

    private bool Ask(string place, GlobalRankREQ about, Action<ValueList>? callback, params object[] values)
    {
        if (simple_url.Length == 0)
            return false;
        var question = new ValueList();
        foreach (object value in (object[])[0, (int)about, .. values])
        {
            object sent = value;
            GameCommand.AddObjectArgs(ref question, ref sent);
        }
        return GlobalRankQuery.PostRequest($"{simple_url}{place}/", question, (args, state) => OnGlobaRank(args, state, about, callback));
    }

    /// <summary>The second value says what the answer is about.</summary>
    private void OnGlobaRank(ValueList args, WebLoadStatus state, GlobalRankREQ about, Action<ValueList>? callback)
    {
        if (HasEnded || state != WebLoadStatus.WLS_SUCCESS || args.GetInt32(1) != (int)about)
            return;
        callback?.Invoke(args);
        global_rank_callbacks.Raise((about, args));
    }
}
