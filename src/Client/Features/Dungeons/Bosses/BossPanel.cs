/*
 * Shows what is known of the world boss at once and again whenever new data arrives. OnRole
 * subscribes, fills the panel and then asks the server, whose answer leads back to ShowInfo. Texts
 * and countdown are renewed at each call, while awards and model are rebuilt only for a different
 * boss.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The world boss: its description, the time until it spawns, and a button that transfers the player there.</summary>
public sealed class BossPanel : PanelLogic
{
    private const int SpawnedState = 2;
    private const int SecondsPerDay = 24 * 60 * 60;

    private ModelUIFactory.UIModelInfo? _uiModel;
    /// <summary>
    /// The boss shown last. The transfer button takes its scene from here, and does nothing before
    /// a boss is known.
    /// </summary>
    private BossClient? _boss;

    /// <summary>Seconds until the boss spawns, which happens twice a day.</summary>
    public static int WorldBossRemainTime(int now, int first, int last) =>
        now < first ? first - now : now <= last ? last - now : first - now + SecondsPerDay;

    protected override void OnInit()
    {
        BindButton("closeBtn", HideSelf);
        BindButton(Need<Button>("goBtn"), () =>
        {
            if (_boss?.SceneID == GameSceneManager.sceneID)
                ShowTipText("SameScene_CantTransfer");
            else if (_boss != null)
                WorldBosses.SendRequest(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT, _boss.SceneID);
        }, coolTime: 2);
    }

    protected override Button FindEnterButton() => Need<Button>("goBtn");

    protected override void OnRole(CRoleObject role)
    {
        role.Get<WorldBosses>().QueryBossBaseInfo.Add(this, ShowInfo);
        ShowInfo(role.Get<WorldBosses>());
        WorldBosses.SendRequest(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_QUERY_BASE_INFO);
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("awardContainer"));
        ModelUIFactory.DestroyAndClear(ref _uiModel);
    }

    /// <summary>
    /// Turns a time such as "12:30" into seconds since midnight, here 45000. A missing or
    /// unreadable constant gives 0, which is midnight.
    /// </summary>
    private static int ReadTimeOfDay(string constant) =>
        TimeSpan.TryParse(GameConfigManager.GetStrVal(constant), System.Globalization.CultureInfo.InvariantCulture, out var time)
            ? (int)time.TotalSeconds
            : 0;

    private void ShowInfo(WorldBosses bosses)
    {
        int now = (int)UtilTools.GetLocalDataTime().TimeOfDay.TotalSeconds;
        var info = bosses.curBossInfo;
        // Until the server has answered, the boss is chosen from the client's own data by the time
        // of day.
        if ((info?.tplBoss ?? WorldBosses.GetBossClientData(0, now)) is not { } boss)
            return;
        BindText(Need<Text>("bossName"), TextManager.GetNameString(boss.Name), translate: false);
        BindText("desc", boss.Desc);
        BindTextFormat(Need<Text>("power"), "TowerRecommendPower", boss.RecommedPower);
        BindTextFormat(Need<Text>("level"), "Secret_Open", boss.LimitLevel);
        Need("killer").Active = info?.killerName.Length > 0;
        BindTextFormat(Need<Text>("killer"), "WorldBossPanel_LastKiller", Text.Escape(info?.killerName ?? ""));
        var status = Need<Text>("status");
        // A countdown from an earlier call would go on writing over the new status.
        CountDown.Stop(status);
        // With spawns at 12:00 and 20:00, the countdown at 21:00 starts from 43200 - 75600 + 86400
        // = 54000 seconds, the 15 hours until noon the next day.
        if (info?.state == SpawnedState)
            BindText(status, "BossPanel_BossItem_UpdateState");
        else
            CountDown.Start(status, WorldBossRemainTime(now, ReadTimeOfDay("worldBossFirstRefresh"), ReadTimeOfDay("worldBossLastRefresh")),
                static seconds => UtilTools.FormatWith(TextManager.GetUIString("WorldBossPanel_RefreshStatus"),
                    UtilTools.ConvertSecsToHours(seconds)), () => BindText(status, "BossPanel_BossItem_UpdateState"));
        if (boss == _boss)
            return;
        _boss = boss;
        AwardCells.Show(Need("awardContainer"), AwardManager.ConvertToList(boss.AwardID, bSort: false));
        var picture = Need<RawImage>("model");
        ModelUIFactory.CreateUIModel("RenderTextureModel_Boss", picture, picture.Node,
            new RoleModel { modelId = boss.Model, path = ResourceDefine.NPCPath, needAssemble = false },
            lastInfo: _uiModel, callback: made =>
            {
                // Kept so that the next model can take over from this one, and so that OnClose can
                // destroy it.
                _uiModel = made;
                made.oModel!.LocalScale = new(boss.Size);
            });
    }
}
