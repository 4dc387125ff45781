using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Links;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>The functions of the game, and which are unlocked.</summary>
public sealed class Functions : RoleFeature
{
    private const string MountWindow = "MountPanel";

    /// <summary>The rows of all functions, in the order of the table.</summary>
    public readonly OrderedDictionary<FuncType, FuncActivityTpl> allFuncActivityMap = [];

    /// <summary>The functions, skills and potions that are still to be announced. They are kept across scene changes.</summary>
    public Queue<FuncOpenObject> FuncOpenQueue => Session.Get<Openings>().Queue;

    public readonly FunctionUnLockRecordData functionUnLockRecordData = new();

    /// <summary>Raised when functions were unlocked, with the last of them that has an activity tip, or null.</summary>
    public readonly Listeners<FuncActivityTpl?> onFunctionOpen = new();

    /// <summary>
    /// The first function with an award to collect, or else the next one to be unlocked. Only functions of <see
    /// cref="GetNeedNoticeFuncActivitys"/> count.
    /// </summary>
    public FuncActivityTpl? nextFa;

    public bool hasFuncActivityAward;

    private long _functionState;

    /// <summary>Raised when the state of the functions may have changed, also when the role enters a scene.</summary>
    public Listeners<Functions> Changed { get; } = new();

    /// <summary>Raised with the functions that have just been unlocked.</summary>
    public Listeners<List<FuncActivityTpl>> Opened { get; } = new();

    /// <summary>A new function, skill or potion that is to be announced.</summary>
    public sealed class FuncOpenObject
    {
        public FuncActivityPanel.FuncActivityPanelType funcType = FuncActivityPanel.FuncActivityPanelType.SuccessPanel;
        public Skill? skill;

        /// <summary>The icon and the name, if there is neither a skill nor a function.</summary>
        public string sp = "";
        public string spName = "";
        public FuncActivityTpl? fat;

        /// <summary>Its button or icon in the main window.</summary>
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
        Observe(ObjPropDefine.PropFunctionState, SyncFuncActivityState);
        Observe(ObjPropDefine.FuncActivityAwardState, SyncFuncActivityState);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ACTIVATE_FUNCTION, OnResceiveFuncActivityMsg);
    }

    public override void OnReady()
    {
        if (FuncOpenQueue.Count > 0)
            UIManager.CreatePanel<FuncActivityPanel>();
    }

    /// <summary>Announces a new function, skill or potion, after any running cutscene.</summary>
    internal void Announce(FuncOpenObject unlocked)
    {
        FuncOpenQueue.Enqueue(unlocked);
        if (UIManager.GetPanelScript<FuncActivityPanel>() == null && !SequenceControl.isTotlePlaying)
            UIManager.CreatePanel<FuncActivityPanel>();
    }

    public FuncActivityTpl? GetFATByFuncType(FuncType type) => allFuncActivityMap.GetValueOrDefault(type);

    /// <summary>The functions that are announced before they are unlocked.</summary>
    public List<FuncActivityTpl> GetNeedNoticeFuncActivitys() =>
        [.. allFuncActivityMap.Values.Where(static function => function.NeedNotice == 1 && HasWindow(function))];

    /// <summary>False if the function names a window that doesn't exist. Such functions aren't shown.</summary>
    public static bool HasWindow(FuncActivityTpl function) =>
        TemplateManager.GetTemplateData<FuncRecData>()?.Find(function.FuncRes) is not { UIPanel.Length: > 0 } entry || HasWindow(entry);

    public static bool HasWindow(FuncRecTpl entry) => LinkTarget.Find(entry.UIPanel) != null || UIManager.IsImplemented(entry.UIPanel);

    /// <summary>Whether the value names a function.</summary>
    public bool IsContainFuncType(FuncType funcType) => funcType is not (FuncType.None or FuncType.Max) && Enum.IsDefined(funcType);

    /// <summary>Whether a function is available: unlocked, or never locked.</summary>
    /// <param name="showTip">Whether to tell the player how to unlock it.</param>
    public bool CheckFuncActivity(FuncType funcType, bool showTip) =>
        !IsContainFuncType(funcType) || IsFuncOpen(GetFATByFuncType(funcType), showTip);

    /// <param name="funcID">The id of the function's button.</param>
    public bool CheckFuncActivity(string funcID, bool showTip) =>
        IsFuncOpen(allFuncActivityMap.Values.FirstOrDefault(function => function.FuncRes == funcID), showTip);

    /// <summary>Requests the award for an unlocked function.</summary>
    public static void GetFuncActivityAward(int function) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ACTIVATE_FUNC, 0, function);

    /// <summary>0 if a function is locked, 1 if its award can be collected, otherwise 2.</summary>
    public int CheckFuncActivityAwardState(FuncActivityTpl function) => !function.bUnlock ? 0 : function.bAward ? 1 : 2;

    /// <summary>Whether the player can open a window yet. If not, a message says that its function is locked.</summary>
    public bool CheckFuncActivityByPanelName(string panelName)
    {
        var entries = TemplateManager.GetTemplateData<FuncRecData>()?.GetAll()
            .Where(entry => entry.UIPanel == panelName && entry.FuncActivity).ToList();
        if (entries is null or [])
            return true;
        if (entries.Exists(entry => CheckFuncActivity(entry.ID, false))
            && (panelName != MountWindow || Instance.Get<MountDataView>()!.GetActiveRemoteMount() != null))
            return true;
        LogSystem.LogWarning(
            $"{panelName} stays closed, since it is locked: {string.Join(", ", entries.Select(static entry => entry.ID))}");
        SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("SystemPrompt_FuncLock"));
        return false;
    }

    private static bool IsSet(long bits, int function) => (bits >> function & 1) != 0;

    private static bool IsFuncOpen(FuncActivityTpl? function, bool showTip)
    {
        if (function is null or { bUnlock: true })
            return true;
        if (showTip && LockReasonOf(function) is { } reason)
            SystemPrompt.ShowMsgBox(TextManager.GetUIString(function.FuncName), reason);
        return false;
    }

    private static string? LockReasonOf(FuncActivityTpl function) => function.Type switch
    {
        0 => UtilTools.FormatWith(
            TextManager.GetUIString("FuncOpenNeedTask"),
            TaskManager.GetString(TemplateManager.GetTemplateData<TaskData>()?.GetTemplate(function.Value)?.Title ?? "")),
        1 => UtilTools.FormatWith(TextManager.GetUIString("FuncOpenNeedLevel"), function.Value),
        _ => null,
    };

    /// <summary>Shows the award that the player has received.</summary>
    private static void OnResceiveFuncActivityMsg(MessageValues message)
    {
        if (message.Int() == 1)
            TaskAwardPanel.Show(AwardManager.ConvertToList(message.Text()), TaskAwardPanel.AwardType.activity);
    }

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

        // Functions that were already unlocked when the role entered the scene aren't announced.
        if (_functionState != 0 && _functionState != state)
            ShowFuncActivity(table, state & ~_functionState);
        _functionState = state;
    }

    private void ShowFuncActivity(FuncActivityData table, long opened)
    {
        var unlocked = table.GetAll().Where(function => IsSet(opened, function.ActivityFunction)).ToList();
        var hints = TemplateManager.GetTemplateData<ActivityTipData>();
        onFunctionOpen.Raise(unlocked.FindLast(function => hints?.HasTemplate(function.ActivityFunction) == true));
        Opened.Raise([.. unlocked.DistinctBy(static function => function.ActivityFunction)]);
    }
}
