using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The bosses out in the world, and when those come back that somebody has killed.</summary>
public sealed class FieldBosses : RoleFeature
{
    /// <summary>Those of the world's own scenes have this type.</summary>
    private const int InField = 5;
    private const int AllBosses = 1;
    private const int OneBoss = 3;
    private const int ShortestWait = 3;

    private readonly Dictionary<string, long> _returns = [];

    public Listeners<FieldBosses> Changed { get; } = new();

    /// <summary>The weakest first.</summary>
    public IReadOnlyList<BossClient> All { get; private set; } = [];

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, OnNews);

    public static void Ask() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUERY_BOSS_INFO);

    /// <summary>By the server's clock, in seconds since 1970; what has passed means that he is there.</summary>
    public long ReturnOf(BossClient boss) => _returns.GetValueOrDefault(boss.ID);

    private static BossClient? Find(string id) => TemplateManager.GetTemplateData<BossClientData>()?.Find(id);

    private void OnNews(MessageValues read)
    {
        switch (read.Int())
        {
            case AllBosses:
                _returns.Clear();
                foreach (var (boss, seconds) in read.List(() => (read.Text(), read.Long(), read.Int()))
                    .Select(static entry => (entry.Item1, entry.Item2)))
                    Learn(boss, seconds);
                break;
            case OneBoss when (read.Text(), read.Int()) is (var boss, var seconds) && seconds is 0 or >= ShortestWait:
                Learn(boss, seconds);
                break;
            default:
                return;
        }
        All = [.. _returns.Keys.Select(Find).OfType<BossClient>().Where(static boss => boss.Type == InField)
            .OrderBy(static boss => boss.Level)];
        Changed.Raise(this);
    }

    private void Learn(string boss, long seconds)
    {
        if (Find(boss) != null)
            _returns[boss] = seconds == 0 ? 0 : UtilTools.tick + seconds;
    }
}
