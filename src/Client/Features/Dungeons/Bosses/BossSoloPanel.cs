/*
 * Shows one boss and keeps its challenge button in step with the respawn time that FieldBosses
 * holds. OnOpen stores the boss in _data and fills the texts, awards and model, while OnRole
 * subscribes to FieldBosses, draws what is already known and requests fresh data. Each change runs
 * ShowRespawn, which either counts down with the button disabled or goes to ShowSpawned. OnClose
 * gives back the award cells and the model, which the window owns while it is open.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A boss with its drops and the time until it respawns. Bosses other than field bosses can be challenged here.</summary>
public sealed class BossSoloPanel : PanelLogic
{
    private const int FieldBossType = 5;

    private ModelUIFactory.UIModelInfo? _uiModel;
    private BossClient? _data;

    protected override void OnInit()
    {
        BindButton("closeBtn", HideSelf);
        BindButton("challengeBtn", () =>
        {
            // Only a boss with a task id above 0 has a task to accept; the window closes in either
            // case.
            if (_data is { TaskID: > 0 } boss)
                QuestLog.OnLogicAcceptFixedTask(boss.TaskID);
            HideSelf();
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // Without a boss as the first argument, nothing is filled and _data keeps its value.
        if (showParams is not [BossClient boss, ..])
            return;
        _data = boss;
        // Hiding the button also makes FindEnterButton return null, so Enter can't challenge a
        // field boss.
        Need("challengeBtn").Active = boss.Type != FieldBossType;
        BindText(Need<Text>("bossName"), $"{TextManager.GetNameString(boss.Name)}  Lv.{boss.Level}", translate: false);
        BindText("desc", boss.Desc);
        BindTextFormat(Need<Text>("level"), "Secret_Open", boss.LimitLevel);
        BindTextFormat(Need<Text>("power"), "TowerRecommendPower", boss.RecommedPower);
        Need("ownPower").Active = boss.Power > 0;
        BindTextFormat(Need<Text>("ownPower"), "BossSoloPanel_Power", boss.Power);
        AwardCells.Show(Need("awardContainer"), AwardManager.ConvertToList(boss.AwardID, bSort: false));
        var picture = Need<RawImage>("model");
        // The previous model goes in as lastInfo, and the callback stores the new one so that
        // OnClose has it to destroy.
        ModelUIFactory.CreateUIModel("RenderTextureModel_Boss", picture, picture.Node,
            new RoleModel { modelId = boss.Model, path = ResourceDefine.NPCPath, needAssemble = false },
            lastInfo: _uiModel, callback: made => ModelUIFactory.FillPicture(_uiModel = made));
    }

    protected override Button? FindEnterButton() => Need("challengeBtn").Active ? Need<Button>("challengeBtn") : null;

    protected override void OnRole(CRoleObject role)
    {
        role.Get<FieldBosses>().Changed.Add(this, ShowRespawn);
        // Draws from the data already held, so the status doesn't wait for the answer to the
        // request below.
        ShowRespawn(role.Get<FieldBosses>());
        FieldBosses.Request();
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("awardContainer"));
        ModelUIFactory.DestroyAndClear(ref _uiModel);
    }

    private void ShowRespawn(FieldBosses bosses)
    {
        var status = Need<Text>("status");
        // An earlier countdown on this text must end first, or it would go on writing over the new
        // status.
        CountDown.Stop(status);
        if (_data is { } boss && bosses.ReturnOf(boss) is var respawnTime && respawnTime > UtilTools.tick)
        {
            // There is nobody to fight until then.
            Need<Button>("challengeBtn").Usable = false;
            CountDown.Until(status, respawnTime,
                static remaining => UtilTools.FormatWith(
                    TextManager.GetUIString("WorldBossPanel_RefreshStatus"), UtilTools.TimeFormatWithoutHour(remaining)), ShowSpawned);
        }
        else
        {
            ShowSpawned();
        }
    }

    /// <summary>
    /// Serves both as the direct result of ShowRespawn and as the end of its countdown, where it
    /// makes the disabled button usable again.
    /// </summary>
    private void ShowSpawned()
    {
        Need<Text>("status").Content = TextManager.GetString("PracticeBossRefreshed") ?? "";
        Need<Button>("challengeBtn").Usable = true;
    }
}
