using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Links;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>The functions of the game, which open to the role one by one.</summary>
public sealed class Functions : RoleFeature
{
    private const string MountWindow = "MountPanel";

    /// <summary>What opens each function, in the order of the table.</summary>
    public readonly OrderedDictionary<FuncType, FuncActivityTpl> allFuncActivityMap = [];

    /// <summary>What waits to be announced, also behind the next door.</summary>
    public Queue<FuncOpenObject> FuncOpenQueue => Session.Get<Openings>().Queue;

    public readonly FunctionUnLockRecordData functionUnLockRecordData = new();

    /// <summary>Tells that functions have opened, with the row of one that also brings a hint, or null.</summary>
    public readonly Listeners<FuncActivityTpl?> onFunctionOpen = new();

    /// <summary>The function whose reward waits, or else the one that opens next.</summary>
    public FuncActivityTpl? nextFa;

    public bool hasFuncActivityAward;

    private long _functionState;

    /// <summary>Tells that functions have opened, or that the reward of one was taken.</summary>
    public Listeners<Functions> Changed { get; } = new();

    /// <summary>Tells which functions have just opened.</summary>
    public Listeners<List<FuncActivityTpl>> Opened { get; } = new();

    /// <summary>Something that has opened to the role, to be announced.</summary>
    public sealed class FuncOpenObject
    {
        public FuncActivityPanel.FuncActivityPanelType funcType = FuncActivityPanel.FuncActivityPanelType.SuccessPanel;
        public Skill? skill;

        /// <summary>Icon and name of what isn't a function.</summary>
        public string sp = "";
        public string spName = "";
        public FuncActivityTpl? fat;

        /// <summary>The button to which it flies.</summary>
        public Node? targetObj;
        public Vector3 targetPos;
    }

    private sealed class Openings
    {
        public Queue<FuncOpenObject> Queue { get; } = [];
    }

    public override void OnEnter()
    {
        Mirror(functionUnLockRecordData);
        Follow(ObjPropDefine.PropFunctionState, SyncFuncActivityState);
        Follow(ObjPropDefine.FuncActivityAwardState, SyncFuncActivityState);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ACTIVATE_FUNCTION, OnResceiveFuncActivityMsg);
    }

    public override void OnReady()
    {
        if (FuncOpenQueue.Count > 0)
            UIManager.CreatePanel<FuncActivityPanel>();
    }

    public FuncActivityTpl? GetFATByFuncType(FuncType type) => allFuncActivityMap.GetValueOrDefault(type);

    /// <summary>Those that the player hears of beforehand.</summary>
    public List<FuncActivityTpl> GetNeedNoticeFuncActivitys() =>
        [.. allFuncActivityMap.Values.Where(static function => function.NeedNotice == 1 && HasWindow(function))];

    /// <summary>Nobody hears of a function whose window is still to come.</summary>
    public static bool HasWindow(FuncActivityTpl function) =>
        TemplateManager.GetTemplateData<FuncRecData>()?.Find(function.FuncRes) is not { UIPanel.Length: > 0 } door || HasWindow(door);

    public static bool HasWindow(FuncRecTpl door) => LinkTarget.Find(door.UIPanel) != null || UIManager.IsBuilt(door.UIPanel);

    /// <summary>Whether a function opens with the game, and not from the start.</summary>
    public bool IsContainFuncType(FuncType funcType) => funcType is not (FuncType.None or FuncType.Max) && Enum.IsDefined(funcType);

    /// <summary>Whether a function of the game is open to the player.</summary>
    /// <param name="showTip">Tells the player why not.</param>
    public bool CheckFuncActivity(FuncType funcType, bool showTip) =>
        !IsContainFuncType(funcType) || IsFuncOpen(GetFATByFuncType(funcType), showTip);

    /// <param name="funcID">The id of the function's button.</param>
    public bool CheckFuncActivity(string funcID, bool showTip) =>
        IsFuncOpen(allFuncActivityMap.Values.FirstOrDefault(function => function.FuncRes == funcID), showTip);

    /// <summary>Asks for the award that came with a function.</summary>
    public static void GetFuncActivityAward(int function) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ACTIVATE_FUNC, 0, function);

    /// <summary>0 while a function is closed, 1 when its reward waits, 2 when that has been taken.</summary>
    public int CheckFuncActivityAwardState(FuncActivityTpl function) => !function.bUnlock ? 0 : function.bAward ? 1 : 2;

    /// <summary>Whether the function behind a window is open to the player, who is told if not.</summary>
    public bool CheckFuncActivityByPanelName(string panelName)
    {
        var doors = TemplateManager.GetTemplateData<FuncRecData>()?.GetAll()
            .Where(door => door.UIPanel == panelName && door.FuncActivity).ToList();
        if (doors is null or [])
            return true;
        if (doors.Exists(door => CheckFuncActivity(door.ID, false))
            && (panelName != MountWindow || Instance.Get<MountDataView>()!.GetActiveRemoteMount() != null))
            return true;
        LogSystem.LogWarning($"{panelName} stays closed, since its function is: {string.Join(", ", doors.Select(static door => door.ID))}");
        SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("SystemPrompt_FuncLock"));
        return false;
    }

    private static bool IsSet(long bits, int function) => (bits >> function & 1) != 0;

    private static bool IsFuncOpen(FuncActivityTpl? function, bool showTip)
    {
        if (function is null or { bUnlock: true })
            return true;
        if (showTip && WhyClosed(function) is { } reason)
            SystemPrompt.ShowMsgBox(TextManager.GetUIString(function.FuncName), reason);
        return false;
    }

    private static string? WhyClosed(FuncActivityTpl function) => function.Type switch
    {
        0 => UtilTools.FormatWith(
            TextManager.GetUIString("FuncOpenNeedTask"),
            TaskManager.GetString(TemplateManager.GetTemplateData<TaskData>()?.GetTemplate(function.Value)?.Title ?? "")),
        1 => UtilTools.FormatWith(TextManager.GetUIString("FuncOpenNeedLevel"), function.Value),
        _ => null,
    };

    /// <summary>The award of a function has come.</summary>
    private static void OnResceiveFuncActivityMsg(MessageValues read)
    {
        if (read.Int() == 1)
            TaskAwardPanel.Show(AwardManager.ConvertToList(read.Text()), TaskAwardPanel.AwardType.activity);
    }

    /// <summary>Reads again which functions are open, and which have a reward.</summary>
    private void SyncFuncActivityState()
    {
        if (TemplateManager.GetTemplateData<FuncActivityData>() is not { } table)
            return;
        long state = Role.LongOf(ObjPropDefine.PropFunctionState);
        long awards = Role.LongOf(ObjPropDefine.FuncActivityAwardState);
        foreach (var function in table.GetAll())
            allFuncActivityMap.TryAdd((FuncType)function.ActivityFunction, function);
        foreach (var function in allFuncActivityMap.Values)
            (function.bUnlock, function.bAward) = (IsSet(state, function.ActivityFunction), IsSet(awards, function.ActivityFunction));

        var announced = GetNeedNoticeFuncActivitys();
        hasFuncActivityAward = announced.Exists(static function => function.bAward);
        nextFa = announced.Find(static function => function.bAward) ?? announced.Find(static function => !function.bUnlock);
        Changed.Raise(this);

        // What is open when the role comes is no news.
        if (_functionState != 0 && _functionState != state)
            ShowFuncActivity(table, state & ~_functionState);
        _functionState = state;
    }

    private void ShowFuncActivity(FuncActivityData table, long opened)
    {
        var news = table.GetAll().Where(function => IsSet(opened, function.ActivityFunction)).ToList();
        var hints = TemplateManager.GetTemplateData<ActivityTipData>();
        onFunctionOpen.Raise(news.FindLast(function => hints?.HasTemplate(function.ActivityFunction) == true));
        Opened.Raise([.. news.DistinctBy(static function => function.ActivityFunction)]);
    }
}
