using Orrin.Client.Features.Character;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Quests;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The van that the role guards, alone or with its team.</summary>
public sealed class Escorts : RoleFeature
{
    private const string ReadyToClimbEscortTimer = "ReadyToClimbEscort";
    private const string EscortScanCD = nameof(EscortScanCD);
    private const string EscortSpeedUpCD = nameof(EscortSpeedUpCD);
    private const string EscortCallCD = nameof(EscortCallCD);

    public readonly GroupEscortTeamMemberRecord groupEscortTeamMemberRecordData = new();

    /// <summary>The row of the van; 0 while the role guards none.</summary>
    public int EscortID;

    /// <summary>What kind of van it is, or null.</summary>
    public Escort? Van => EscortID == 0 ? null : TemplateManager.GetTemplateData<EscortData>()?.GetTemplate(EscortID);

    /// <summary>Its model, which films show also when it is lost.</summary>
    public string lastVan = "";

    /// <summary>The one who drove it, once it is free.</summary>
    public CGameObject? EscortNpc;

    /// <summary>The scene in which the van waits; 0 for none.</summary>
    public int escortNPCScene;

    /// <summary>What the player's search for the vans of others has found.</summary>
    public Listeners<List<EscortScanInfo>> Found { get; } = new();

    /// <summary>Told each second until the player can search again, with the seconds left; 0 at the end.</summary>
    public Listeners<int> ScanRest { get; } = new();

    public override void OnEnter()
    {
        Mirror(groupEscortTeamMemberRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, OnEscortServerMsgReceive);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ANSWER, OnShowAnswerPandel);
        Follow(ObjPropDefine.PropEscortID, OnPropEscortIDChange);
        Follow(ObjPropDefine.PropEscortState, OnPropEscortStateChange);
    }

    /// <summary>What the cart brings that the role escorts now.</summary>
    public List<PackDataViewBaseItem> GetCurrentEscortAward() => Unbuilt.Here<List<PackDataViewBaseItem>>([]);

    public override void OnReady() => ReadyToClimbEscort();

    public override void OnLeave()
    {
        foreach (string timer in (string[])[ReadyToClimbEscortTimer, EscortScanCD, EscortSpeedUpCD, EscortCallCD])
            TimerManager.Destroy(timer);
    }

    /// <summary>The handler of "EscortID", which the main window also calls when it opens.</summary>
    public void OnPropEscortIDChange()
    {
        EscortID = Role.IntOf(ObjPropDefine.PropEscortID, 0);
        bool isEscorting = EscortID != 0;
        if (Van is { } van && TemplateManager.GetTemplateData<NpcClientData>()?.GetTemplate(van.EscortNpc) is { } npc)
            lastVan = npc.Resource;

        if (Role.mPlayerMainPanel != null)
            ShowEscort(Role.mPlayerMainPanel, isEscorting);
        if (!isEscorting)
            return;
        UIManager.HidePanel(UIManager.GetPanelScript("EscortPanel"));
        UIManager.HidePanel<GroupEscortPanel>();
    }

    /// <summary>Asks where the van is.</summary>
    public void RequestEscortPos() => Unbuilt.HereForPress();

    /// <summary>Walks to the van and gets on.</summary>
    public void OnFindEscortNPCClick(bool showPrompt) => Unbuilt.Here();

    private static void ShowEscort(MainView.PlayerMainPanel window, bool isEscorting)
    {
        MainView.PlayerMainPanel.Get<QuestTracker>()?.RefreshAllInfo();
        if (window.climbEscortBtn != null)
            window.climbEscortBtn.Active = isEscorting;
        if (isEscorting)
            MainView.PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("CallEscort", false);
    }

    private void OnPropEscortStateChange()
    {
        const int Free = 4;
        if (Role.IntOf(ObjPropDefine.PropEscortState, 0) == Free && ObjectManager.FindObject(Role.IdOf("EscortNpc").ToString()) is { } npc)
            EscortNpc = npc;
    }

    /// <summary>Who helps to guard a van gets on again after a change of scene.</summary>
    private void ReadyToClimbEscort()
    {
        if (Role.IsEscortMumber())
            TimerManager.AddTimerRepeat(ReadyToClimbEscortTimer, 0.5, _ => CheckEscortID());
    }

    private void CheckEscortID()
    {
        if (Role.mDataObject is not null && (Role.IntOf(ObjPropDefine.PropEscortID, 0) == 0 || Role.IntOf("AutoGetOn", 0) != 1 || CheckAndFindEscort()))
            TimerManager.Destroy(ReadyToClimbEscortTimer);
    }

    private bool CheckAndFindEscort()
    {
        if (escortNPCScene == 0)
            return false;
        if (escortNPCScene == GameSceneManager.sceneID)
            OnFindEscortNPCClick(false);
        return GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)MessageDefine.C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CANCE_AUTO_GETON);
    }

    /// <summary>Gets on the escorted van, walking there first, or off it.</summary>
    public void EscortClimb(bool isOn)
    {
        if (isOn)
        {
            Unbuilt.Here();
            return;
        }
        FindRoadTool.BreakAutoMove();
        Role.BreakFollowConvoy();
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)MessageDefine.C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_OFF);
        if (Role.mVisualTrans.OrNull() is { } body)
            GameCommand.RequstStop(body.Position.X, body.Position.Y, body.Position.Z, MathUtils.Rad3Deg(body.EulerAngles.Y));
    }

    /// <summary>Tells now and at each change how many of the day's escorts are done, and how many there are.</summary>
    public void CountFor(IListener owner, Action<int, int> tell) => Unbuilt.Here();

    /// <summary>Drives on after the quiz.</summary>
    public void continue_to_escort() => Unbuilt.Here();

    /// <summary>The quiz of an escort: a question, or its end.</summary>
    private void OnShowAnswerPandel(MessageValues read)
    {
        int step = read.Int();
        if (step == 1)
            Role.Get<Quiz>().OnAnswer(read);
        if (step != 2 || !UIManager.HasPanel<AnswerPanel>())
            return;
        UIManager.HidePanel<AnswerPanel>();
        continue_to_escort();
    }

    private void OnEscortServerMsgReceive(MessageValues read)
    {
        switch ((MessageDefine.S2C_Escort_Sub_Msg)read.Int())
        {
            case MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SHOW_ESCORT:
                var escort = ReadPlace(read);
                UIManager.CreatePanel<MapPanel>(map => map.Get<EscortMarks>().ShowSingleEscortPos(escort.nation, escort.x, escort.z));
                break;
            case MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SCAN:
                Found.Raise(read.List(() => ReadPlace(read)));
                break;
            case MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SCAN_CD:
                CountDown(EscortScanCD, read, ScanRest.Raise);
                break;
            case MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SPEED_UP_CD:
                CountDown(EscortSpeedUpCD, read, static left => MainView.PlayerMainPanel.Get<EscortButtons>()?.SetSpeedUpBtnCD(left));
                break;
            case MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_CALL_CD:
                CountDown(EscortCallCD, read, static left => MainView.PlayerMainPanel.Get<EscortButtons>()?.SetEscortCallBtnCD(left));
                break;
            default:
                Unbuilt.Here();
                break;
        }
    }

    /// <summary>The server gives milliseconds.</summary>
    private static void CountDown(string timer, MessageValues read, Action<int> tell) => TimerManager.AddTimerCount(timer, read.Int() / 1000, (left, _) => tell(left));

    private static EscortScanInfo ReadPlace(MessageValues read) => new(read.Int(), read.Float(), read.Float());
}
