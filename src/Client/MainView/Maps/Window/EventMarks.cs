using System.Numerics;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>What events put on the map: who is hunted, the flags of a night city, the great monsters of a world boss's scene.</summary>
public sealed class EventMarks : MapPart
{
    private readonly List<Node> pointItemList = [];
    private readonly Dictionary<int, Node> monsterStateDic = [];

    /// <summary>Marks whom the player hunts, and leads the role there.</summary>
    public void SetWantedUI(Vector3 place)
    {
        PutOnMap(Need("wantedUI"), place.X, place.Z);
        Map.mBigmapController?.CreateRoute(place);
    }

    /// <summary>A great monster has fallen.</summary>
    public void FreshSingleMonsterState(int index)
    {
        if (monsterStateDic.GetValueOrDefault(index).OrNull() is { } mark)
            mark.GetComponent<UISprite>()!.spriteName = "deathmark";
    }

    /// <summary>Marks all that have fallen.</summary>
    /// <param name="states">Which of them live, by their number.</param>
    public void FreshAllMonsterState(IReadOnlyDictionary<int, bool> states)
    {
        foreach (var (index, lives) in states)
            if (!lives)
                FreshSingleMonsterState(index);
    }

    protected internal override void OnOpen()
    {
        if (GameSceneManager.GetSceneMode() == SceneMode.WorldBoss)
            ShowMonsters();
        if (!GameSceneManager.bInNightCity() || Role is not { } role)
            return;
        role.Get<GuildFlags>().SceneFlagCallBack.Add(this, _ => SceneFlagCallBack());
        GuildFlags.QuerySceneFlag();
    }

    protected internal override void OnClose()
    {
        ClearFlags();
        foreach (var mark in monsterStateDic.Values)
            mark.Destroy();
        monsterStateDic.Clear();
    }

    private void ShowMonsters()
    {
        foreach (var monster in TemplateManager.GetTemplateData<BossSceneMonsterData>()?.GetMonsterListByScene(GameSceneManager.sceneID) ?? [])
        {
            var mark = Need("escortUI").Copy(Need("markContainer"));
            mark.GetComponent<UISprite>()!.spriteName = monster.SpritName;
            PutOnMap(mark, monster.PosX, monster.PosZ);
            monsterStateDic[monster.NpcIndex] = mark;
        }
    }

    /// <summary>The server has told whose flags stand where.</summary>
    private void SceneFlagCallBack()
    {
        ClearFlags();
        if (!GameSceneManager.bInNightCity() || Role is not { } role)
            return;
        foreach (var point in TemplateManager.GetTemplateData<NightCityPointData>()?.GetScenePointList(GameSceneManager.sceneID) ?? [])
        {
            var mark = Need("PointBtn").Copy(Need("markContainer"));
            mark.Find("Text")!.GetComponent<Text>()!.Content = $"{point.Index}";
            string? owner = role.Get<GuildFlags>().sceneFlagDic.GetValueOrDefault(point.ID)?.guildName;
            mark.GetComponent<UISprite>()!.spriteName = owner is null ? "role0" : owner == role.mstrGuildName ? "role1" : "role4";
            BindButton(mark.GetComponent<Button>(), () => UIManager.CreatePanel<PointInfoPanel>(window => window.ShowPointInfo(point)));
            PutOnMap(mark, point.flagPos.X, point.flagPos.Z);
            pointItemList.Add(mark);
        }
    }

    private void ClearFlags()
    {
        foreach (var mark in pointItemList)
            mark.Destroy();
        pointItemList.Clear();
    }
}
