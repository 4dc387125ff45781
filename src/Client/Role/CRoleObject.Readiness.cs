using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Scene;
using Orrin.Engine.Assets;

namespace Orrin.Client.Role;

/// <summary>How the role becomes ready to play, once its model and its scene are there.</summary>
public partial class CRoleObject
{
    /// <summary>Whose switches of the chat hold.</summary>
    private static string s_chatter = "";

    /// <summary>The role has entered its scene, and its features have started.</summary>
    public bool mRoleReady { get; private set; }

    public bool IsRoleReady => mRoleReady;

    /// <summary>Its model is complete.</summary>
    public bool bRoleResReady { get; set; }

    /// <summary>
    /// Everything that starts with a role, in order. The server learns first that the role is ready; what a feature asks of it comes after
    /// that, and the main window last, when all it shows is there.
    /// </summary>
    private Action[] ReadySteps =>
    [
        OpenItemPickPanel,
        IntroduceActivities,
        HearThroughRole,
        ReportReady,
        PlayFootSound,
        BeginMusic,
        ContinueLogin,
        ChatModule.OnRoleReady,
        AskServerTime,
        .. _features.Values.Select(feature => (Action)feature.OnReady),
        SystemSetting.RequestVisiblePlayers,
        ResetTips,
        RedPointTiperManager.Initialize,
        SetUpMainWindow,
        BeginChat,
        OfferStoneOfDeeds,
        CallReadyCallBack,
        OnLogicSendToken,
        WatchFrameRate,
    ];

    /// <summary>Makes the role ready once its model and its scene are there; whoever finishes last calls.</summary>
    public void CheckClientIsReady()
    {
        LogSystem.Log(this, " Begin  CheckClientIsReady", " mRoleReady:", mRoleReady, " bRoleResReady:", bRoleResReady,
            "  GameSceneManager.mbSceneLoaded:", GameSceneManager.mbSceneLoaded);
        if (mRoleReady || _hasLeft || !bRoleResReady || !GameSceneManager.mbSceneLoaded)
            return;

        ReleaseMemory();
        if (UIManager.GetPanelScript<PlayerMainPanel>() is { } window)
        {
            ClientIsReady(window);
            return;
        }

        // Called again while the window is on its way, both lines change nothing.
        UIManager.CreatePanel<PlayerMainPanel>();
        UIManager.CallPanelFunc<PlayerMainPanel>(ClientIsReady);
    }

    public override void OnAssembleReady()
    {
        base.OnAssembleReady();
        bRoleResReady = true;
        CheckClientIsReady();
    }

    public override void OnLocation()
    {
        if (mDataObject is null)
            return;
        base.OnLocation();
        GameSceneManager.SetGotoCamera();
    }

    /// <summary>Once a frame while the role stands in a scene.</summary>
    public void MainRoleUpdate() => RedPointTiperManager.MineUpdate();

    /// <summary>The loading window still hides the pause that this takes.</summary>
    private static void ReleaseMemory() => Bundles.Compact();

    /// <param name="mainWindow">It may have taken so long to load that the role has left.</param>
    private void ClientIsReady(PanelLogic mainWindow, params object?[] args)
    {
        if (mRoleReady || _hasLeft)
            return;
        mPlayerMainPanel = (PlayerMainPanel)mainWindow;
        if (UIManager.HasPanel<LoadingPanel>())
            Run([InitCamera, Get<SceneIntroduction>().CheckPlayCG, UIManager.ShowSnapshotPanel]);
        else if (GameSceneManager.bInBattleGuideScene())
            Run([Get<SceneIntroduction>().CheckPlayCG]); // A lost connection has cut the film short, and the battle waits for it.

        // A step may end the stay, as a message does that finds the connection lost.
        foreach (Action step in ReadySteps.TakeWhile(_ => !_hasLeft))
            Run([step]);
        LogSystem.Log("End OnRoleReady");
        Run([AutoCrossMap]);
    }

    private void ReportReady()
    {
        GameCommand.ClientReady();
        mRoleReady = !_hasLeft;
        OnPropHPChange("");
    }

    private void OpenItemPickPanel()
    {
        if (UIManager.GetPanelScript<ItemPickPanel>() is { } open)
        {
            mItemPickPanel = open;
            return;
        }
        UIManager.CreatePanel<ItemPickPanel>();
        UIManager.CallPanelFunc<ItemPickPanel>(static (panel, _) =>
        {
            if (ObjectManager.mRole is { } role)
                role.mItemPickPanel = (ItemPickPanel)panel;
        });
    }

    /// <summary>Not to a newcomer: until some level the story and its guides have the word.</summary>
    private void IntroduceActivities()
    {
        // Open, the book counts as seen, and is still to stay.
        bool hasCome = false;
        if (mLevel >= GameConfigManager.GetIntVal("ActivityIntroLevel") && IsDue())
            Interruptions.Open<Features.Activities.ActivityIntroPanel>(Speech.Lesson, _ => hasCome = true, IsDue);

        bool IsDue() => GameConfigManager.GetStrVal("ActivityIntroScenes").Split(',').Contains($"{GameSceneManager.sceneID}")
            && (hasCome || Config.GetFirstInMainCity(Name));
    }

    /// <summary>After a connection that was lost for a moment, the server repeats what it has sent meanwhile.</summary>
    private void ContinueLogin()
    {
        if (Config.isNorLogin)
            return;
        LogSystem.LogWarning("The login was continued: asks for what was missed");
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONTINUE_ON_READY);
        Config.isNorLogin = true;
    }

    private void ResetTips() => UIManager.GetPanelScript<SystemText>()?.Reset();

    /// <summary>Who has won a challenge may see it on the stone of deeds.</summary>
    private void OfferStoneOfDeeds()
    {
        if (CheckIsChallengeScene(GameSceneManager.lastSceneId) && GameSceneManager.lastResult == 1)
        {
            // The role comes anew after each lost connection.
            GameSceneManager.lastResult = 0;
            SystemPrompt.Offer(TextManager.GetString("EnemyChallengePanel_Goto2"),
                static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRISONER,
                    (int)MessageDefine.PrisonerC2SMsg.PRISONER_SWITCH_POS));
        }
    }

    private static bool CheckIsChallengeScene(int sceneid) => sceneid == GameConfigManager.GetIntVal("ChallengeSceneId");

    /// <summary>The chat begins once in the life of the program; each role has switches of its own.</summary>
    private void BeginChat()
    {
        if (s_chatter != Name)
            ChatModule.SetChannelToggle(Name, ChatType.None, false, false);
        s_chatter = Name;
        if (!ChatModule.bSetChannelToggle)
            ChatModule.Init();
        ChatModule.bSetChannelToggle = true;
    }

    private void CallReadyCallBack() => OnRoleReadyCallBack.Raise(this);

    private void WatchFrameRate() => Instance.Get<GameOrrin>().OrNull()?.CheckFps(mPlayerMainPanel);
}
