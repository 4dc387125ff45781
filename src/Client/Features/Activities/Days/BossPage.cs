/*
 * Shows the field bosses as a list, with the chosen boss's details, drops and model beside it. The
 * list comes from FieldBosses: the page listens for changes, draws what is known and then requests
 * fresh data. A click or an item link first calls ShowBossInfo, which sets the chosen boss, and
 * then Show, which redraws the list and its marks. Hiding the page clears the choice and the
 * model, so each opening starts afresh.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Activities;

/// <summary>The field bosses: when they return, what they drop, and a way to them.</summary>
[Page(typeof(ActivityPanel), ActivityPanel.ActivityTab.Boss, "ActivityPanel_Bosses", TabName = "Tab04")]
public sealed class BossPage : Page
{
    /// <summary>Links from an item's tip to the boss that drops it.</summary>
    public static readonly LinkTarget Links = new(nameof(BossPage), static link =>
        UIManager.CreatePanel<ActivityPanel>(window => window.Pages!.Open<BossPage>(page => page.Choose(link.Params))));

    private const string Stage = "RenderTextureModel_Boss";
    private const float ArrivalDistance = 2;

    private NodeCopies _bosses = null!;
    private ModelUIFactory.UIModelInfo? _uiModel;
    private BossClient? _curSelectData;
    /// <summary>
    /// The model last asked for, which may still be loading. It keeps repeated choices of a boss
    /// from loading the model again.
    /// </summary>
    private string _shownModel = "";

    protected internal override bool MayOpen(CRoleObject role) =>
        role.Get<Functions>().CheckFuncActivity(FuncType.WorldBoss, showTip: true);

    protected override void OnInit()
    {
        _bosses = new(Need("BossItem"), Need("bossItemContainer"));
        BindButton("findBtn", Find);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<FieldBosses>().Changed.Add(this, Show);
        Show(role.Get<FieldBosses>());
        // Requested after the listener is added, so that the answer leads to a redraw.
        FieldBosses.Request();
    }

    protected override void OnHide()
    {
        // Clears the model's name along with the model. If the name stayed, ShowBossInfo would
        // take the model as already shown when the page opens again, and the picture would have
        // none.
        ModelUIFactory.DestroryUIModel(_uiModel, entire: true);
        (_uiModel, _curSelectData, _shownModel) = (null, null, "");
        AwardCells.Recycle(Need("dropAwardContainer"));
    }

    protected override void OnClose() => OnHide();

    /// <summary>
    /// Takes the boss's id from a link. An unknown id leaves the page as it is.
    /// </summary>
    private void Choose(string id)
    {
        if (TemplateManager.GetTemplateData<BossClientData>()?.Find(id) is not { } boss)
            return;
        // The choice has to be made before Show, which picks the first boss when none is chosen.
        ShowBossInfo(boss);
        Show(ObjectManager.mRole!.Get<FieldBosses>());
    }

    private void Show(FieldBosses bosses)
    {
        // Changes are ignored while the page is hidden, as it requests the bosses again when it opens.
        if (!Node.Active)
            return;
        Need("EmptyImg").Active = bosses.All.Count == 0;
        Need("Content").Active = bosses.All.Count > 0;
        // Falls back to the first boss when nothing is chosen or when the chosen one is no longer
        // in the list. A boss from a link is replaced in the same way if the list lacks it.
        if (bosses.All.Count > 0 && (_curSelectData is null || !bosses.All.Contains(_curSelectData)))
            ShowBossInfo(bosses.All[0]);
        _bosses.Show(bosses.All, (node, boss) =>
        {
            node.Find("icon")!.GetComponent<UISprite>()!.spriteName = boss.IconPath;
            node.Find("name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(boss.Name) ?? "";
            node.Find("level")!.GetComponent<Text>()!.Content = $"Lv.{boss.Level}";
            node.Find("chosen")!.Active = boss == _curSelectData;
            var time = node.Find("time")!.GetComponent<Text>()!;
            // Counts down only to a moment still ahead. At tick 5000, a return at 8000 starts a
            // countdown, while 4000 or 0 means that the boss is already there.
            if (bosses.ReturnOf(boss) is > 0 and var moment && moment > UtilTools.tick)
                CountDown.Until(time, moment, UtilTools.TimeFormatWithoutHour,
                    () => time.Content = TextManager.GetString("PlayerMainPanel_Border_BossHasRefresh") ?? "");
            else
            {
                // A countdown left on this text from an earlier redraw would write over the new
                // content.
                CountDown.Stop(time);
                time.Content = TextManager.GetString("PracticeBossRefreshed") ?? "";
            }
            BindButton(node.Find("button")!.GetComponent<Button>(), () =>
            {
                ShowBossInfo(boss);
                // Redraws the list to move the chosen mark, as ShowBossInfo only fills in the
                // details.
                Show(bosses);
            }, ButtonAniType.none);
        });
    }

    private void ShowBossInfo(BossClient boss)
    {
        _curSelectData = boss;
        Need<Text>("BossName").Content = $"{TextManager.GetNameString(boss.Name)}  Lv.{boss.Level}";
        BindText("bossDes", boss.Desc);
        BindText("RecommendPower/Value", $"{boss.RecommedPower}");
        // Sorting is turned off, so the drops aren't put in another order here.
        AwardCells.Show(Need("dropAwardContainer"), AwardManager.ConvertToList(boss.AwardID, bSort: false));
        // The texts and drops above are refreshed each time, but the model is left alone if it is
        // the one already asked for.
        if (_shownModel == boss.Model)
            return;
        _shownModel = boss.Model;
        var picture = Need<RawImage>("Image_Boss");
        ModelUIFactory.CreateUIModel(Stage, picture, picture.Node,
            new() { modelId = boss.Model, path = ResourceDefine.NPCPath, needAssemble = false }, lastInfo: _uiModel, callback: info =>
            {
                // The callback can run after the page has closed. Nothing would then hold the
                // model or destroy it later, so it is destroyed at once.
                if (this != null && IsOpened)
                {
                    _uiModel = info;
                    info.oModel!.LocalScale = new(boss.Size);
                }
                else
                    ModelUIFactory.DestroryUIModel(info, entire: true);
            });
    }

    private void Find()
    {
        if (_curSelectData is not { } boss)
            return;
        // The window is hidden first, so that it doesn't cover the walk. Without a chosen boss,
        // neither happens.
        UIManager.HidePanel<ActivityPanel>();
        FindRoadTool.FindPath($"{boss.SceneID}", boss.bossPos, ArrivalDistance, null, null, 0, bTransfer: true);
    }
}
