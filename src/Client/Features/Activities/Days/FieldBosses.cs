/*
 * Keeps the return times of defeated bosses and derives the sorted list of field bosses from them.
 * Request only asks the server; the answer arrives in OnBossInfo, which updates the times,
 * rebuilds All and then raises Changed, so that listeners find a list and times that match.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The field bosses, which live in open scenes, and the times at which defeated ones return.</summary>
public sealed class FieldBosses : RoleFeature
{
    private const int FieldType = 5;
    private const int AllBossesMessage = 1;
    private const int OneBossMessage = 3;
    private const int MinReturnSeconds = 3;

    private readonly Dictionary<string, long> _returnTimes = [];

    public Listeners<FieldBosses> Changed { get; } = new();

    /// <summary>Sorted by level.</summary>
    public IReadOnlyList<BossClient> All { get; private set; } = [];

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, OnBossInfo);

    public static void Request() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUERY_BOSS_INFO);

    /// <summary>The server time, in seconds, at which the boss returns. A time in the past means that it is there.</summary>
    public long ReturnOf(BossClient boss) => _returnTimes.GetValueOrDefault(boss.ID);

    private static BossClient? Find(string id) => TemplateManager.GetTemplateData<BossClientData>()?.Find(id);

    private void OnBossInfo(MessageValues message)
    {
        switch (message.Int())
        {
            case AllBossesMessage:
                _returnTimes.Clear();
                foreach (var (boss, seconds) in message.List(() => (message.Text(), message.Long(), message.Int()))
                    .Select(static entry => (entry.Item1, entry.Item2)))
                    SetReturnTime(boss, seconds);
                break;
            // The guard itself reads both values from the message. A time of 1 or 2 seconds, or a
            // negative one, fails it and ends in the default case, which leaves the list alone and
            // doesn't raise Changed.
            case OneBossMessage when (message.Text(), message.Int()) is (var boss, var seconds) && seconds is 0 or >= MinReturnSeconds:
                SetReturnTime(boss, seconds);
                break;
            default:
                return;
        }
        // Bosses of other types keep their return time but aren't listed.
        All = [.. _returnTimes.Keys.Select(Find).OfType<BossClient>().Where(static boss => boss.Type == FieldType)
            .OrderBy(static boss => boss.Level)];
        Changed.Raise(this);
    }

    private void SetReturnTime(string boss, long seconds)
    {
        // Ids without a table row are dropped. 0 stays 0, which lies in the past, so the boss
        // counts as present; 300 at tick 1000 gives 1300.
        if (Find(boss) != null)
            _returnTimes[boss] = seconds == 0 ? 0 : UtilTools.tick + seconds;
    }
}
