using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>Who is the best at what. The server keeps the lists; windows ask for pages of them.</summary>
public sealed class RankLists : RoleFeature
{
    private const int Page = 1;
    private const int OwnRow = 2;

    private readonly Dictionary<(int Purpose, string List), Action<List<RankRow>>> _waiting = [];

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_RANKING, OnRank);

    /// <summary>Asks for the rows of a list. Only the last who asked for it hears the answer.</summary>
    /// <param name="nation">Only those of this nation; 0 for all.</param>
    public void Ask(RankInfo list, Action<List<RankRow>> show, int nation = 0) =>
        Ask(Page, list.RankName, list.Index + 1, list.Count, show, nation == 0 ? 0 : 1, nation == 0 ? [] : ["player_nation", nation]);

    /// <summary>Asks where the player stands himself. No row means that he isn't in the list.</summary>
    public void AskOwn(RankInfo list, Action<List<RankRow>> show) =>
        Ask(OwnRow, list.RankName, list.Index + 1, 1, show, 1, "player_name", WideStr.Make(Role.Name));

    private void Ask(int purpose, string list, int from, int count, Action<List<RankRow>> show, int conditions, params object[] condition)
    {
        if (GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RANKING, [1, purpose, list, from, count, conditions, .. condition]))
            _waiting[(purpose, list)] = show;
    }

    private void OnRank(MessageValues read)
    {
        int purpose = read.Skip().Int();
        string list = read.Text();
        int rows = read.Skip().Skip().Int();
        int width = read.Int();
        if (_waiting.Remove((purpose, list), out var show))
            show([.. Enumerable.Range(0, rows).Select(row => RankRow.Read(list, read.All, 7 + row * width))]);
    }
}
