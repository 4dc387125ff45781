using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.Data.Tables;

/// <summary>A dungeon, or one of the levels of a daily dungeon.</summary>
public class SecretItemTpl : ITemplate<int>
{
    public int ID { get; set; }
    [KeyOf(typeof(SceneClientData))] public int SceneID { get; set; }
    public string BaseAward { get; set; } = "";
    [TextKey] public string Name { get; set; } = "";

    /// <summary>0 lists it in the chapters.</summary>
    public int CloneCatalog { get; set; }
    public int MixedCloneChapter { get; set; }
    public MessageDefine.SecretType Type { get; set; }

    /// <summary>1 divides its scene into stages, see <see cref="SecretPassData"/>.</summary>
    public int SubType { get; set; }

    /// <summary>The dungeon that usually has to be cleared before.</summary>
    [KeyOf(typeof(SecretItemData))] public int NeedScene { get; set; }

    /// <summary>The quest that usually has to be done before, for the first nation and for the others; below 0 for none.</summary>
    public int NeedTask_JH { get; set; }
    public int NeedTask_CT { get; set; }

    /// <summary>The distance at which auto combat looks for enemies here. 0 for the player's own setting.</summary>
    public float Search { get; set; }
    public int MinLevel { get; set; }
    public int MaxLevel { get; set; }

    /// <summary>The maximum time for the time star, in seconds.</summary>
    public int StarTime { get; set; }
    public string StarsContent { get; set; } = "";

    /// <summary>The part of the health that must remain for the health star.</summary>
    public float StarHp { get; set; }
    public int StarFound { get; set; }

    /// <summary>The award for the first run with all stars. For team dungeons see <see cref="AwardAfter"/>.</summary>
    [ItemKey] public string FirstStarPass { get; set; } = "";
    public string Photo { get; set; } = "";
    public string Photo2 { get; set; } = "";
    [ItemKey] public string dropItems { get; set; } = "";
    public int LimitTime { get; set; }
    public int Fighting { get; set; }

    public int GetKey() => ID;

    /// <summary>
    /// The award of a team dungeon after a number of runs today: <see cref="dropItems"/> for the normal runs, <see cref="FirstStarPass"/>
    /// for some more, then nothing. Without a limit of runs it is always <see cref="FirstStarPass"/>.
    /// </summary>
    public string AwardAfter(int done, TplTeamSecretTime? times) => done < times?.NomalTimes ? dropItems
        : times == null || done < times.NomalTimes + times.ChivalryTimes ? FirstStarPass : "";
}

[Asset("SecretItem")]
public class SecretItemData : TemplateDict<int, SecretItemTpl>
{
    /// <summary>The chapter in a dungeon's row; -1 for an unknown dungeon.</summary>
    public int GetChapterIndex(int id) => Find(id)?.MixedCloneChapter ?? -1;

    /// <summary>The id of the first dungeon with this scene, or 0.</summary>
    public int GetIDBySceneID(int sceneId) => GetTplDataBySceneID(sceneId)?.ID ?? 0;

    public SecretItemTpl? GetTplDataBySceneID(int sceneId) => data.FirstOrDefault(dungeon => dungeon.SceneID == sceneId);
}
