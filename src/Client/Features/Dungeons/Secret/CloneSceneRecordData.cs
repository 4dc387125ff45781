using Orrin.Client.Records;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The dungeons that are open to the player.</summary>
public sealed class CloneSceneRecordData()
    : RowRecordData<int, CloneSceneRecordItem>(DataViewRecordNameDefine.CloneSceneRecordID, cols: 8, static row => row.GetInt32(0))
{
    /// <summary>Raised with each dungeon that is new or has changed.</summary>
    public Listeners<CloneSceneRecordItem> OnRecordNewRowCallBackDelegate { get; } = new();

    public CloneSceneRecordItem? QueryCloneSceneDataBySceneID(int no)
        => GetValue(TemplateManager.GetTemplateData<SecretItemData>()?.GetIDBySceneID(no) ?? 0);

    public CloneSceneRecordItem? QueryCloneSceneDataByID(int no) => GetValue(no);

    /// <summary>For each kind of scene, the dungeon that was unlocked last.</summary>
    public Dictionary<SceneMode, CloneSceneRecordItem> GetUnlockByType()
    {
        var scenes = TemplateManager.GetTemplateData<SceneClientData>();
        var dungeons = new Dictionary<SceneMode, CloneSceneRecordItem>();
        foreach (CloneSceneRecordItem item in datas.Values)
        {
            if (item.GetTempTpl() is { } dungeon && scenes?.GetTemplate(dungeon.SceneID) is { } scene)
                dungeons[GameSceneManager.GetSceneType(scene.script)] = item;
        }
        return dungeons;
    }

    /// <summary>The number of runs in daily dungeons that the player has used today.</summary>
    public int GetTotalCompleteTimes() => GetUnlockByType().Where(dungeon => SecretScenes.m_dailyZones.ContainsKey(dungeon.Key))
        .Sum(dungeon => dungeon.Value.maxTimes - dungeon.Value.lastTimes);

    /// <summary>The dungeons' ids by catalogue; null if no dungeon is open, or if the table lacks one of them.</summary>
    public Dictionary<MessageDefine.CloneCatalog, List<string>>? GetUnlockCloneMap()
    {
        if (datas.Count == 0)
            return null;

        var map = new Dictionary<MessageDefine.CloneCatalog, List<string>>();
        foreach (CloneSceneRecordItem item in datas.Values)
        {
            if (item.GetTempTpl() is not { } dungeon)
            {
                LogSystem.LogError("the clone Id is error : ", item.id);
                return null;
            }

            // If several dungeons share a scene, all of them are listed in the catalogue of the first one.
            var catalog = (MessageDefine.CloneCatalog)TemplateManager.GetTemplateData<SecretItemData>()!.GetTplDataBySceneID(
                dungeon.SceneID)!.CloneCatalog;
            if (!map.TryGetValue(catalog, out List<string>? ids))
                map.Add(catalog, ids = []);
            ids.Add($"{item.id}");
        }
        return map;
    }

    protected override void OnItemAdded(int key, CloneSceneRecordItem item)
    {
        base.OnItemAdded(key, item);
        OnRecordNewRowCallBackDelegate.Raise(item);
    }

    protected override void OnItemChanged(int key, CloneSceneRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        OnRecordNewRowCallBackDelegate.Raise(item);
    }
}

public sealed class CloneSceneRecordItem : IRecordItem
{
    public const int MaxStars = 3;

    private const int FirstPassColumn = 3;

    public RecordItem Values { get; set; }

    public int id => Values.Int(0);
    public int Type => Values.Int(1);

    /// <summary>The stars of the best run.</summary>
    public int maxScore => Values.Int(2);

    public bool HasAllStars => maxScore >= MaxStars;

    /// <summary>
    /// 1 if there is an award for the first full score that the player hasn't taken yet. The client also clears it when the server grants
    /// the award.
    /// </summary>
    public int firstPass
    {
        get => Values.Int(FirstPassColumn);
        set => Values.Set(FirstPassColumn, value);
    }

    public bool IsFirstPass => firstPass == 0;

    /// <summary>The player has earned the award for the first full score, and not taken it yet.</summary>
    public bool HasFirstAward => HasAllStars && !IsFirstPass;

    public int firstEntry => Values.Int(4);

    public bool IsFirstEntry => firstEntry == 1;

    /// <summary>Runs left.</summary>
    public int lastTimes => Values.Int(5);
    public int maxTimes => Values.Int(6);
    public int beBuyNum => Values.Int(7);

    public SecretItemTpl? GetTempTpl() => TemplateManager.GetTemplateData<SecretItemData>()?.GetTemplate(id);
}
