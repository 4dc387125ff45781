using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A search for a dungeon. Only its range of levels is used.</summary>
public sealed record SecretParam(string targetSceneId, SecretType type, int maxLevel, int minLevel);

// Further queries about dungeons.
public partial class SecretScenes
{
    public SecretItemTpl? GetDataByID(string id) => TemplateManager.GetTemplateData<SecretItemData>()?.Find(UtilTools.IntParse(id));

    /// <summary>The dungeons of a type, lowest level first.</summary>
    public static List<SecretItemTpl> GetSecretList(SecretType type) =>
        [.. Rows.Where(row => row.Type == type).OrderBy(static row => row.MinLevel)];

    /// <summary>The dungeons of a type whose levels lie within a range.</summary>
    public static List<SecretItemTpl> GetSecretListLevel(SecretType type, int min, int max) =>
        GetSecretList(type).FindAll(row => row.MinLevel >= min && row.MaxLevel <= max);

    /// <summary>The highest dungeon among some scenes.</summary>
    public SecretItemTpl? ResloveActive(IReadOnlyDictionary<int, int>? dic) =>
        dic?.Keys.Select(GetDataBySceneID).OfType<SecretItemTpl>().MaxBy(static row => row.MinLevel);

    /// <summary>
    /// The highest dungeon of the type ALONE within the range of levels. Only dungeons whose ids are keys of the dictionary count. Without
    /// a range, the keys are the numbers of scenes.
    /// </summary>
    public SecretItemTpl? ResloveActive(IReadOnlyDictionary<int, int>? dic, SecretParam value) =>
        value is { minLevel: not 0, maxLevel: not 0 }
            ? GetSecretListLevel(SecretType.ALONE, value.minLevel, value.maxLevel)
                .Where(row => dic?.ContainsKey(row.ID) == true)
                .MaxBy(static row => row.MinLevel)
            : ResloveActive(dic);

    /// <summary>Whether a scene belongs to a dungeon, and the role isn't in one for a single player.</summary>
    public bool EnterSecretScene(int sceneId) => GetDataBySceneID(sceneId) is not null && !CheckCloseCamera();

    public static void SendSkipCGToServer() => OnLogicRequestSkipCG();

    /// <summary>Finds the dungeons that are unlocked by what the player has just done.</summary>
    /// <param name="passed">The dungeon that was cleared just now, or 0.</param>
    /// <param name="task">The quest that was done just now, or 0.</param>
    public bool CheckCloneUnluckState(List<string> unlockSceneIds, int passed = 0, int task = 0)
    {
        unlockSceneIds.Clear();
        unlockSceneIds.AddRange(Rows.Where(IsOpening).Select(static row => $"{row.ID}"));
        return unlockSceneIds.Count > 0;

        bool IsOpening(SecretItemTpl row)
        {
            int needed = Role.Nation == 1 ? row.NeedTask_JH : row.NeedTask_CT;
            return !cloneSceneRecordData.HasKey(row.ID) && Role.mLevel >= row.MinLevel
                && (row.NeedScene == 0 || row.NeedScene == passed || cloneSceneRecordData.GetValue(row.NeedScene)?.maxScore >= 1)
                && (needed < 0 || needed == task || Role.Get<Quests.QuestLog>().taskCompleteRecordData.CheckTaskComplete(needed));
        }
    }
}
