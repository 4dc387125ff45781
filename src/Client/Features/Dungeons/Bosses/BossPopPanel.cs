/*
 * Opens for one boss and asks the server for its level. The answer arrives through
 * GrowBossInfoCallBack, and boss and level together select the template row that RefreshUI shows.
 * Closing gives back the award cells and destroys the model.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A boss that gains levels: its current level, the recommended power, and its awards.</summary>
public sealed class BossPopPanel : PanelLogic
{
    private ModelUIFactory.UIModelInfo? _uiModel;
    private string _boss = "";

    [OpenWith]
    public void RequestBoss(string boss)
    {
        _boss = boss;
        // Without a boss there is nothing to ask for, so the panel closes again.
        if (boss.Length == 0)
            HideSelf();
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUERY_GROW_BOSS, boss);
    }

    protected override void OnInit()
    {
        BindButton("Root", HideSelf);
        BindButton("closeBtn", HideSelf);
    }

    protected override void OnRole(CRoleObject role) => role.Get<WorldBosses>().GrowBossInfoCallBack.Add(this, info =>
    {
        // Answers about a boss other than the requested one are ignored. The key joins both parts:
        // boss "wolf" at level 3 is looked up as "wolf_3".
        if (info.Boss == _boss)
            RefreshUI(TemplateManager.GetTemplateData<BossGrowData>()?.Find($"{info.Boss}_{info.Level}"));
    });

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("awardContainer"));
        ModelUIFactory.DestroyAndClear(ref _uiModel);
    }

    private void RefreshUI(BossGrowTpl? boss)
    {
        // A level without a row closes the panel, so it doesn't stay open with empty or old
        // fields.
        if (boss == null)
        {
            HideSelf();
            return;
        }
        BindText(Need<Text>("bossName"), TextManager.GetNameString(boss.ID), translate: false);
        BindTextFormat(Need<Text>("power"), "TowerRecommendPower", boss.Power);
        BindText(Need<Text>("level"), $"Lv.{boss.DisplayLevel}", translate: false);
        AwardCells.Show(Need("awardContainer"), AwardManager.ConvertToList(boss.AwardID, bSort: false));
        var picture = Need<RawImage>("model");
        ModelUIFactory.CreateUIModel("RenderTextureModel_Boss", picture, picture.Node,
            new RoleModel { modelId = boss.Model, path = ResourceDefine.NPCPath, needAssemble = false },
            lastInfo: _uiModel, callback: made => ModelUIFactory.FillPicture(_uiModel = made));
    }
}
