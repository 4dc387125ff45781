using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A boss of the field: what he leaves, and when he is back.</summary>
public sealed class BossSoloPanel : PanelLogic
{
    private const int InField = 5;

    private ModelUIFactory.UIModelInfo? _uiModel;
    private BossClient? _data;

    protected override void OnInit()
    {
        BindButton("closeBtn", HideSelf);
        BindButton("challengeBtn", () =>
        {
            if (_data is { TaskID: > 0 } boss)
                QuestLog.OnLogicAcceptFixedTask(boss.TaskID);
            HideSelf();
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (showParams is not [BossClient boss, ..])
            return;
        _data = boss;
        Need("challengeBtn").Active = boss.Type != InField;
        BindText(Need<Text>("bossName"), $"{TextManager.GetNameString(boss.Name)}  Lv.{boss.Level}", translate: false);
        BindText("desc", boss.Desc);
        BindTextFormat(Need<Text>("level"), "Secret_Open", boss.LimitLevel);
        BindTextFormat(Need<Text>("power"), "TowerRecommendPower", boss.RecommedPower);
        Need("ownPower").Active = boss.Power > 0;
        BindTextFormat(Need<Text>("ownPower"), "BossSoloPanel_Power", boss.Power);
        AwardCells.Show(Need("awardContainer"), AwardManager.ConvertToList(boss.AwardID, bSort: false));
        var picture = Need<RawImage>("model");
        ModelUIFactory.CreateUIModel("RenderTextureModel_Boss", picture, picture.Node,
            new RoleModel { modelId = boss.Model, path = ResourceDefine.NPCPath, needAssemble = false },
            lastInfo: _uiModel, callback: made => ModelUIFactory.FillPicture(_uiModel = made));
    }

    protected override Button? FindEnterButton() => Need("challengeBtn").Active ? Need<Button>("challengeBtn") : null;

    protected override void OnRole(CRoleObject role)
    {
        role.Get<FieldBosses>().Changed.Add(this, ShowReturn);
        ShowReturn(role.Get<FieldBosses>());
        FieldBosses.Request();
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.TakeBack(Need("awardContainer"));
        ModelUIFactory.GiveBack(ref _uiModel);
    }

    private void ShowReturn(FieldBosses bosses)
    {
        var status = Need<Text>("status");
        CountDown.Stop(status);
        if (_data is { } boss && bosses.ReturnOf(boss) is var moment && moment > UtilTools.tick)
        {
            // The way would lead to where nobody is.
            Need<Button>("challengeBtn").Usable = false;
            CountDown.Until(status, moment,
                static left => UtilTools.FormatWith(
                    TextManager.GetUIString("WorldBossPanel_RefreshStatus"), UtilTools.TimeFormatWithoutHour(left)), ShowHere);
        }
        else
        {
            ShowHere();
        }
    }

    private void ShowHere()
    {
        Need<Text>("status").Content = TextManager.GetString("PracticeBossRefreshed") ?? "";
        Need<Button>("challengeBtn").Usable = true;
    }
}
