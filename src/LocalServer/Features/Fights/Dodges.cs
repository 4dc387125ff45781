using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>Limits how often a player can dodge in a row. One more becomes available every few seconds.</summary>
internal sealed class Dodges : IFeature
{
    private static readonly TimeSpan s_recoveryTime = TimeSpan.FromSeconds(Limits.DodgeSeconds);

    /// <summary>Whether dodges are being restored.</summary>
    private sealed class Recovery
    {
        public bool IsRunning { get; set; }
    }

    public void Register(FeatureTable features) => features.OnEntering(static player =>
    {
        if (!player.State<Recovery>().IsRunning)
            FindSkill(player)?.Set(ObjPropDefine.PropStorageNum, Limits.Dodges);
    });

    /// <summary>Uses a dodge. False if none is left.</summary>
    public static bool TryUse(Player player)
    {
        if (FindSkill(player) is not { } dodge || dodge.Get(ObjPropDefine.PropStorageNum, Limits.Dodges) is not (> 0 and var remaining))
            return false;
        dodge.Set(ObjPropDefine.PropStorageNum, remaining - 1);
        Recovery recovery = player.State<Recovery>();
        if (!recovery.IsRunning)
            player.World.Every(s_recoveryTime, () => recovery.IsRunning = RestoreOne(dodge));
        recovery.IsRunning = true;
        return true;
    }

    private static Item? FindSkill(Player player) => player.Container(SKILLVIEWID).Items.FirstOrDefault(
        skill => player.World.Tables.Get<SkillDataDict>().Find(skill.Get(ObjPropDefine.PropConfig, "")) is { Type: SkillT.Dodge });

    /// <summary>Restores one dodge. True while some are still missing.</summary>
    private static bool RestoreOne(Item dodge)
    {
        int remaining = Math.Min(dodge.Get(ObjPropDefine.PropStorageNum, Limits.Dodges) + 1, Limits.Dodges);
        dodge.Set(ObjPropDefine.PropStorageNum, remaining);
        return remaining < Limits.Dodges;
    }
}
