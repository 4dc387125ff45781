/*
 * Adds event marks to the map window when it opens and removes them when it closes. Each event
 * follows the same pattern: OnOpen registers a listener with the role's feature, and the listener
 * redraws from that feature's data. The bounty target is one fixed node that is shown or hidden,
 * whereas monsters and flags are copies of template nodes that this part destroys itself. Monster
 * marks are built once per opening and later only change their sprite; flags are rebuilt at each
 * report.
 */
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>
/// The marks of events: the target of a bounty, the flags of a night city, and the strong monsters in a world boss's scene.
/// </summary>
public sealed class EventMarks : MapPart
{
    private const float NameGap = 3;

    private readonly List<Node> _flagMarks = [];
    /// <summary>
    /// Keyed by the monster's NpcIndex, from which its place in the state list follows.
    /// </summary>
    private readonly Dictionary<int, Node> _monsterMarks = [];

    protected internal override void OnOpen()
    {
        if (Role is not { } role)
            return;
        role.Get<Bounties>().Tracked.Add(this, ShowHunted);
        // The listener only hears of later changes, so the current target is shown directly.
        ShowHunted(role.Get<Bounties>().WantedTrackData);
        if (WorldBosses.BInWorldBossScene())
        {
            // Must come before the state is applied, which goes through the marks created here.
            ShowMonsters();
            role.Get<WorldBosses>().QueryEliteStateInfo.Add(this, FreshAllMonsterState);
            FreshAllMonsterState(role.Get<WorldBosses>());
        }
        if (!GameSceneManager.bInNightCity())
            return;
        // Registered before the query is sent, so that the answer is not missed.
        role.Get<GuildFlags>().SceneFlagCallBack.Add(this, _ => SceneFlagCallBack());
        GuildFlags.QuerySceneFlag();
    }

    protected internal override void OnClose()
    {
        ClearFlags();
        Need("wantedUI").Active = false;
        foreach (var mark in _monsterMarks.Values)
            mark.Destroy();
        // Emptied so that a later report does not touch destroyed nodes.
        _monsterMarks.Clear();
    }

    /// <summary>Marks the target that the player hunts, if it is in this scene.</summary>
    private void ShowHunted(WantedTrackData? hunted)
    {
        // Hidden first, so that it stays hidden for no target (null) or one in another scene.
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
            // The position has to be set before the name is added, because the name's side depends
            // on it.
            PutOnMap(mark, monster.PosX, monster.PosZ);
            ShowNameBeside(mark, TextManager.GetNameString(GameConfigManager.GetStrVal($"WorldBossMosnter{monster.NpcIndex}")) ?? "");
            _monsterMarks[monster.NpcIndex] = mark;
        }
    }

    /// <summary>Shows a name on the outer side of its mark. Below the marks, the names of neighbours would overlap.</summary>
    private void ShowNameBeside(Node mark, string name)
    {
        // A child of the mark, so it moves with the mark and is destroyed with it.
        var label = Need("npcPointName").Copy(mark).GetComponent<Text>()!;
        label.Node.Active = true;
        label.Content = name;
        // The distance between the two centres. A mark 20 wide and a name 60 wide give (20 + 60) /
        // 2 + 3 = 43, used as -43 for a mark left of the map's centre.
        float offset = (mark.Area!.Width + label.PreferredWidth) / 2 + NameGap;
        label.Node.Area!.AnchoredPosition = new(mark.Area.AnchoredPosition.X < 0 ? -offset : offset, 0);
    }

    /// <summary>Marks the monsters that are dead.</summary>
    private void FreshAllMonsterState(WorldBosses bosses)
    {
        // Indices start at 1 and the list at 0, so monster 1 reads entry 0. A living monster keeps
        // its sprite.
        foreach (var (index, mark) in _monsterMarks)
            if (!bosses.monsterState[index - 1])
                mark.GetComponent<UISprite>()!.spriteName = "deathmark";
    }

    /// <summary>Shows the flags, and whether the player's guild, another one or nobody holds each.</summary>
    private void SceneFlagCallBack()
    {
        // Rebuilt from nothing, so repeated reports do not pile up marks. The scene is tested
        // again because the report comes later than the opening.
        ClearFlags();
        if (!GameSceneManager.bInNightCity() || Role is not { } role)
            return;
        foreach (var point in TemplateManager.GetTemplateData<NightCityPointData>()?.GetScenePointList(GameSceneManager.sceneID) ?? [])
        {
            var mark = Need("PointBtn").Copy(Need("markContainer"));
            mark.Find("Text")!.GetComponent<Text>()!.Content = $"{point.Index}";
            string? owner = role.Get<GuildFlags>().sceneFlagDic.GetValueOrDefault(point.ID)?.guildName;
            // A flag without an entry or a guild name counts as unheld. That is tested first, so a
            // player without a guild does not appear to hold it.
            mark.GetComponent<UISprite>()!.spriteName = owner is null ? "role0" : owner == role.mstrGuildName ? "role1" : "role4";
            BindButton(mark.GetComponent<Button>(), () => UIManager.CreatePanel<PointInfoPanel>(window => window.ShowPointInfo(point)));
            PutOnMap(mark, point.flagPos.X, point.flagPos.Z);
            _flagMarks.Add(mark);
        }
    }

    private void ClearFlags()
    {
        // The nodes are destroyed before the list forgets them, since it is the only record of
        // these copies.
        foreach (var mark in _flagMarks)
            mark.Destroy();
        _flagMarks.Clear();
    }
}
