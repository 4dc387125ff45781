using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView;

// Shows the next function that will be unlocked, and announces those that have been.
public partial class PlayerMainPanel
{
    private const string NoticePath = ResourceDefine.UITexPath + "FuncNotice/";

    /// <summary>Whether all functions that are announced have been unlocked, and their awards taken.</summary>
    private bool _areAllUnlocked;

    /// <summary>Shows the next function or, before that, the award for one that has been unlocked.</summary>
    public void UpdateFuncActivityPreBtn(FuncActivityTpl? fa)
    {
        _areAllUnlocked = fa == null;
        string icon = fa == null ? nameof(FuncType.CampBattleInfo) : $"{(FuncType)fa.ActivityFunction}";
        BindImage(Need<Image>("FuncPreBtn/Image"), $"{NoticePath}{icon}_notice_icon");
        foreach (string name in (string[])["FuncPreBtn/Name", "FuncPreBtn/NameF"])
            BindText(Need<Text>(name), fa?.FuncName ?? "");
        Need<Text>("FuncPreBtn/Title").Content = ConditionOf(fa);
        BindButton(Need<Button>("FuncPreBtn"), () => UIManager.CreatePanel<FuncActivityMapPanel>(true, fa));
        // It isn't shown together with the remaining time or the exit button.
        ShowFuncActivityPreBtn(!Need("FightTime").Active);
        UpdateFunctionPanel();
    }

    /// <summary>Shows or hides the preview, in scenes that have it.</summary>
    public void ShowFuncActivityPreBtn(bool real)
    {
        string scenes = GameConfigManager.GetStrVal("NoFuncActiveScene");
        if (scenes.Length > 0)
            Need("FuncPreBtn").Active = real && scenes.Split(',').Contains($"{GameSceneManager.sceneID}")
                && (!_areAllUnlocked || Role?.Get<Functions>().hasFuncActivityAward == true);
        UpdatePortraitDot();
    }

    /// <summary>Announces functions that have been unlocked.</summary>
    public void ShowFuncActivitySuccessUIs(List<FuncActivityTpl> functions)
    {
        foreach (var function in functions)
            ShowFuncActivitySuccessUI(function);
    }

    /// <summary>Announces a function that has been unlocked, after any running cutscene.</summary>
    public void ShowFuncActivitySuccessUI(FuncActivityTpl fa)
    {
        if (Role is not { } role || fa.Target.Length == 0 || !Functions.HasWindow(fa) || Node.FindChild(fa.Target) is not { } target)
            return;
        role.Get<Functions>().Announce(new() { fat = fa, targetObj = IconOf(fa), targetPos = target.Position });
    }

    private static string ConditionOf(FuncActivityTpl? function) => function switch
    {
        null or { bAward: true } => TextManager.GetUIString("FuncActivity_AllOpen"),
        { Type: 0 } => TextManager.GetUIString(function.FuncCondition),
        _ => UtilTools.FormatWith(TextManager.GetUIString("FuncActivity_Condition01"), function.Value),
    };

    /// <summary>The path of a function's button; empty if it has none.</summary>
    private static string ButtonPath(FuncActivityTpl function) =>
        TemplateManager.GetTemplateData<FuncRecData>()?.GetTemplate(function.FuncRes) is { Activity.Length: > 0 } row
            ? row.SpriteName
            : "";

    /// <summary>The node with a button's icon: its child "Image" or, without one, the button itself.</summary>
    [LiveResult]
    private Node? IconOf(FuncActivityTpl function) =>
        _functionButtons.GetValueOrDefault(ButtonPath(function)).OrNull() is { } button ? button.Find("Image") ?? button : null;

    /// <summary>Finds the buttons of all functions, and hides those that are still locked.</summary>
    private void InitFuncActivityPanel()
    {
        _functionButtons.Clear();
        foreach (var function in TemplateManager.GetTemplateData<FuncActivityData>()?.GetAll() ?? [])
        {
            string path = ButtonPath(function);
            if (path.Length == 0)
                continue;
            if (Node.FindChild(path) is not { } button)
                Faults.Report($"FuncRec names a button that the main window lacks: {path}");
            else if (_functionButtons.TryAdd(path, button))
                button.Active = false;
        }

        UpdateFuncActivityPreBtn(Role?.Get<Functions>().nextFa);
    }
}
