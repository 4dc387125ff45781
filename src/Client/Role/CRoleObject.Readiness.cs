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

/// <summary>Makes the role ready to play once its model and its scene have loaded.</summary>
public partial class CRoleObject
{
    /// <summary>The name of the role whose channel settings the chat uses.</summary>
    private static string s_chatRole = "";

    /// <summary>Whether the role has entered its scene and has reported this to the server.</summary>
    public bool mRoleReady { get; private set; }

    public bool IsRoleReady => mRoleReady;

    /// <summary>Whether the role's model has been loaded.</summary>
    public bool bRoleResReady { get; set; }

    /// <summary>
    /// What happens when the role becomes ready, in order. The server must be told that the role is ready before features make requests,
    /// and the red dots must exist before the main window shows them.
    /// </summary>
    private Action[] ReadySteps =>
    [
        OpenItemPickPanel,
        IntroduceActivities,
        AddAudioListener,
        ReportReady,
        PlayFootSound,
        StartMusic,
        RequestMissedMessages,
        ChatModule.OnRoleReady,
        RequestServerTime,
        .. _features.Values.Select(feature => (Action)feature.OnReady),
        SystemSetting.RequestVisiblePlayers,
        ResetTips,
        RedPointTiperManager.Initialize,
        SetUpMainWindow,
        StartChat,
        OfferStoneOfDeeds,
        CallReadyCallBack,
        OnLogicSendToken,
        WatchFrameRate,
    ];

    /// <summary>Makes the role ready if both its model and its scene have loaded.</summary>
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

        // This may run again while the window is loading. Then both lines have no effect.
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

    public void MainRoleUpdate() => RedPointTiperManager.MineUpdate();

    /// <summary>Takes a moment, which the loading window usually hides.</summary>
    private static void ReleaseMemory() => Bundles.Compact();

    /// <param name="mainWindow">The window may have taken so long to load that the role has left since.</param>
    private void ClientIsReady(PanelLogic mainWindow, params object?[] args)
    {
        if (mRoleReady || _hasLeft)
            return;
        mPlayerMainPanel = (PlayerMainPanel)mainWindow;
        if (UIManager.HasPanel<LoadingPanel>())
            Run([InitCamera, Get<SceneIntroduction>().CheckPlayCG, UIManager.ShowSnapshotPanel]);
        else if (GameSceneManager.bInBattleGuideScene())
            Run([Get<SceneIntroduction>().CheckPlayCG]); // A lost connection may have interrupted the cutscene. The battle waits for it.

        // A step may remove the role, for example through a listener.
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

    /// <summary>Introduces the activities, but not to new roles, which are busy with the story and its guides.</summary>
    private void IntroduceActivities()
    {
        // Opening the window marks it as seen. IsDue must still be true afterwards, or the window would be closed again.
        bool wasOpened = false;
        if (mLevel >= GameConfigManager.GetIntVal("ActivityIntroLevel") && IsDue())
            Interruptions.Open<Features.Activities.ActivityIntroPanel>(Speech.Lesson, _ => wasOpened = true, IsDue);

        bool IsDue() => GameConfigManager.GetStrVal("ActivityIntroScenes").Split(',').Contains($"{GameSceneManager.sceneID}")
            && (wasOpened || Config.GetFirstInMainCity(Name));
    }

    /// <summary>After a short loss of the connection, asks the server to repeat what it has sent meanwhile.</summary>
    private void RequestMissedMessages()
    {
        if (Config.isNorLogin)
            return;
        LogSystem.LogWarning("The login was continued: asks for what was missed");
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONTINUE_ON_READY);
        Config.isNorLogin = true;
    }

    private void ResetTips() => UIManager.GetPanelScript<SystemText>()?.Reset();

    /// <summary>After a won challenge, offers to take the player to the stone of deeds, where the victory is recorded.</summary>
    private void OfferStoneOfDeeds()
    {
        if (CheckIsChallengeScene(GameSceneManager.lastSceneId) && GameSceneManager.lastResult == 1)
        {
            // Otherwise the offer would be repeated after a lost connection, when the role becomes ready again.
            GameSceneManager.lastResult = 0;
            SystemPrompt.ShowOffer(TextManager.GetString("EnemyChallengePanel_Goto2"),
                static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRISONER,
                    (int)MessageDefine.PrisonerC2SMsg.PRISONER_SWITCH_POS));
        }
    }

    private static bool CheckIsChallengeScene(int sceneid) => sceneid == GameConfigManager.GetIntVal("ChallengeSceneId");

    /// <summary>Starts the chat with the role's own channel settings.</summary>
    private void StartChat()
    {
        if (s_chatRole != Name)
            ChatModule.SetChannelToggle(Name, ChatType.None, false, false);
        s_chatRole = Name;
        if (!ChatModule.bSetChannelToggle)
            ChatModule.Init();
        ChatModule.bSetChannelToggle = true;
    }

    private void CallReadyCallBack() => OnRoleReadyCallBack.Raise(this);

    private void WatchFrameRate() => Instance.Get<GameOrrin>().OrNull()?.CheckFps(mPlayerMainPanel);
}
