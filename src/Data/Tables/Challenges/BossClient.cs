using System.Globalization;
using System.Linq;
using System.Numerics;

namespace Orrin.Data.Tables;

public class BossClient : ITemplate<string>
{
    public string ID { get; set; } = "";
    [TextKey] public string Name { get; set; } = "";

    /// <summary>Its level. For a world boss the seconds after midnight at which its turn begins.</summary>
    public int Level { get; set; }
    public int Floor { get; set; }

    /// <summary>The scale of its model in windows.</summary>
    public float Size { get; set; }
    [TextKey] public string Desc { get; set; } = "";
    public string Model { get; set; } = "";
    [Source] public string PosString { get; set; } = "";
    [Derived] public Vector3 UIPos { get; set; }
    [ItemKey] public string AwardID { get; set; } = "";

    /// <summary>2 world boss, 3 boss of the practice dungeon, 5 field boss.</summary>
    public int Type { get; set; }
    public string IconPath { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public int SceneID { get; set; }
    public int Power { get; set; }

    /// <summary>
    /// The minimum role level according to windows. It limits who may take the quest in <see cref="TaskID"/>, but not who may fight.
    /// </summary>
    public int LimitLevel { get; set; }
    public int RecommedPower { get; set; }
    [KeyOf(typeof(CGData))] public int CGName { get; set; }

    /// <summary>x, y and z in its scene.</summary>
    [Source] public string BossPos { get; set; } = "";
    public string NPCPos { get; set; } = "";

    /// <summary>The cells of the barrier that keeps players away from the boss until the fight begins.</summary>
    [KeyOf(typeof(MapCollisionData))] public int mapCollision { get; set; }

    /// <summary>
    /// The position of the barrier for the first nation and for the other, as "x,y,z;x,y,z". <see cref="EffectRot"/> and
    /// <see cref="EffectXScale"/> have one number for each nation.
    /// </summary>
    [Source] public string EffectPos { get; set; } = "";
    [Source] public string EffectRot { get; set; } = "";

    /// <summary>The barrier's template.</summary>
    public string EffectPath { get; set; } = "";
    [Source] public string EffectXScale { get; set; } = "";
    [KeyOf(typeof(TaskData))] public int TaskID { get; set; }

    /// <summary>The barrier for the first nation (jianghu) and for the other (chaoting).</summary>
    [Derived] public Vector3 jianghuEffectPos { get; set; }
    [Derived] public Vector3 chaotingEffectPos { get; set; }
    [Derived] public float jinghuEffectRot { get; set; }
    [Derived] public float chaotingEffectRot { get; set; }
    [Derived] public float jianghuEffectScale { get; set; }
    [Derived] public float chaotingEffectScale { get; set; }
    [Derived] public Vector3 bossPos { get; set; }

    public string GetKey() => ID;

    public void Init()
    {
        UIPos = TemplateUtilTools.ParseVector3(PosString);
        bossPos = TemplateUtilTools.ParseVector3(BossPos);
        (jianghuEffectPos, chaotingEffectPos) = Both(EffectPos, TemplateUtilTools.ParseVector3);
        (jinghuEffectRot, chaotingEffectRot) = Both(EffectRot, Number);
        (jianghuEffectScale, chaotingEffectScale) = Both(EffectXScale, Number);
    }

    private static (T First, T Second) Both<T>(string text, Func<string, T> parse) where T : struct =>
        text.Split(';') is [var first, var second] ? (parse(first), parse(second)) : default;

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}

[Asset("BossClient")]
public class BossClientData : TemplateDict<string, BossClient>
{
    private const int WorldBossType = 2;

    public List<BossClient> GetFloorBossList(int type, int floor) => [.. data.Where(boss => boss.Floor == floor && boss.Type == type)];

    public List<BossClient> GetTypeBossList(int type) => [.. data.Where(boss => boss.Type == type)];

    public List<BossClient> GetWorldBossList() => GetTypeBossList(WorldBossType);

    public List<BossClient> GetClientDataBySceneId(int sceneID) => [.. data.Where(boss => boss.SceneID == sceneID)];
}
