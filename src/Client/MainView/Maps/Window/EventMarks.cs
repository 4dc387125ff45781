using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>What events put on the map: who is hunted, the flags of a night city, the great monsters of a world boss's scene.</summary>
public sealed class EventMarks : MapPart
{
    private const float NameGap = 3;

    private readonly List<Node> _pointItemList = [];
    private readonly Dictionary<int, Node> _monsterStateDic = [];

    protected internal override void OnOpen()
    {
        if (Role is not { } role)
            return;
        role.Get<Bounties>().Tracked.Add(this, ShowHunted);
        ShowHunted(role.Get<Bounties>().WantedTrackData);
        if (WorldBosses.BInWorldBossScene())
        {
            ShowMonsters();
            role.Get<WorldBosses>().QueryEliteStateInfo.Add(this, FreshAllMonsterState);
            FreshAllMonsterState(role.Get<WorldBosses>());
        }
        if (!GameSceneManager.bInNightCity())
            return;
        role.Get<GuildFlags>().SceneFlagCallBack.Add(this, _ => SceneFlagCallBack());
        GuildFlags.QuerySceneFlag();
    }

    protected internal override void OnClose()
    {
        ClearFlags();
        Need("wantedUI").Active = false;
        foreach (var mark in _monsterStateDic.Values)
            mark.Destroy();
        _monsterStateDic.Clear();
    }

    /// <summary>Marks whom the player hunts, when he is on this map.</summary>
    private void ShowHunted(WantedTrackData? hunted)
    {
        Need("wantedUI").Active = false;
        if (hunted?.sceneId == GameSceneManager.sceneID)
            PutOnMap(Need("wantedUI"), hunted.pos.X, hunted.pos.Z);
    }

    private void ShowMonsters()
    {
        foreach (var monster in TemplateManager.GetTemplateData<BossSceneMonsterData>()?.GetMonsterListByScene(GameSceneManager.sceneID)
            ?? [])
        {
            var mark = Need("escortUI").Copy(Need("markContainer"));
            mark.GetComponent<UISprite>()!.spriteName = monster.SpritName;
            PutOnMap(mark, monster.PosX, monster.PosZ);
            WriteBeside(mark, TextManager.GetNameString(GameConfigManager.GetStrVal($"WorldBossMosnter{monster.NpcIndex}")) ?? "");
            _monsterStateDic[monster.NpcIndex] = mark;
        }
    }

    /// <summary>Writes a name on the outer side of its mark: below them, the names of neighbours would run into each other.</summary>
    private void WriteBeside(Node mark, string name)
    {
        var label = Need("npcPointName").Copy(mark).GetComponent<Text>()!;
        label.Node.Active = true;
        label.Content = name;
        float away = (mark.Area!.Width + label.PreferredWidth) / 2 + NameGap;
        label.Node.Area!.AnchoredPosition = new(mark.Area.AnchoredPosition.X < 0 ? -away : away, 0);
    }

    /// <summary>Marks those that have fallen.</summary>
    private void FreshAllMonsterState(WorldBosses bosses)
    {
        foreach (var (index, mark) in _monsterStateDic)
            if (!bosses.monsterState[index - 1])
                mark.GetComponent<UISprite>()!.spriteName = "deathmark";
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
            _pointItemList.Add(mark);
        }
    }

    private void ClearFlags()
    {
        foreach (var mark in _pointItemList)
            mark.Destroy();
        _pointItemList.Clear();
    }
}
