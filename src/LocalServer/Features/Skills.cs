using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>What a player can do: new roles know the first skills of their job and stand under a good star for a while.</summary>
internal sealed class Skills : IFeature
{
    private const int Capacity = 50;
    private const int OwnSkill = 4;
    private const int KnownLevel = 5;
    private const string Blessing = "buff_pine";

    private static readonly TimeSpan BlessingTime = TimeSpan.FromMinutes(10);

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Learn);
        features.OnReady(Bless);
    }

    private static void Learn(Player player)
    {
        Container skills = player.Container(SKILLVIEWID, Capacity);
        player.Container(VIEWPORT_BUFFER, Capacity);
        if (player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Job) is not { } job)
            return;
        foreach (Skill skill in job.skills.Where(skill => skill.unLockLv <= KnownLevel))
            skills.Put(skills.FreeSlot(), (ObjPropDefine.PropConfig, skill.oldSkillID), ("Level", 1), ("StorageNum", 3));
        if (job.passiveSkills is [var first, ..])
            player.Record(PassivitySkillRecordName).Add(first.id, 1, OwnSkill);
    }

    private static void Bless(Player player)
    {
        if (player.State<Blessed>().Begun)
            return;
        player.State<Blessed>().Begun = true;
        Container buffs = player.Container(VIEWPORT_BUFFER);
        buffs.Put(1, (ObjPropDefine.PropConfig, Blessing), ("LifeTime", (int)BlessingTime.TotalMilliseconds), ("AddTime", Environment.TickCount64));
        player.World.After(BlessingTime, () => buffs.Remove(1));
    }

    private sealed class Blessed
    {
        public bool Begun { get; set; }
    }
}
