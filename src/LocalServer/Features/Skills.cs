using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>The skills that a player knows: those of his job up to his level. New roles stand under a good star for a while.</summary>
internal sealed class Skills : IFeature
{
    private const int Capacity = 50;
    private const int OwnSkill = 4;
    private const string Blessing = "buff_pine";

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Begin);
        features.OnArriving(Learn);
        features.OnChange(ObjPropDefine.PropLevel, Learn);
        features.OnReady(Bless);
    }

    private static void Begin(Player player)
    {
        player.Container(SKILLVIEWID, Capacity);
        Learn(player);
        if (JobOf(player)?.passiveSkills is [var first, ..])
            player.Record(PassivitySkillRecordName).Add(first.id, 1, OwnSkill);
    }

    private static void Learn(Player player)
    {
        Container skills = player.Container(SKILLVIEWID);
        foreach (Skill skill in JobOf(player)?.skills.Where(skill => skill.unLockLv <= player.Level) ?? [])
        {
            if (!skills.Items.Any(known => known.Get(ObjPropDefine.PropConfig, "") == skill.oldSkillID))
                skills.Put(skills.FreeSlot(), (ObjPropDefine.PropConfig, skill.oldSkillID), ("Level", 1), ("StorageNum", 3));
        }
    }

    private static SkillBaseTemplate? JobOf(Player player) => player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Job);

    private static void Bless(Player player)
    {
        if (player.State<Blessed>().Begun)
            return;
        player.State<Blessed>().Begun = true;
        Buffs.Give(player, Blessing, player);
    }

    private sealed class Blessed
    {
        public bool Begun { get; set; }
    }
}
