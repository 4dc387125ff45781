using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Sound;

namespace Orrin.Client.Presentation;

/// <summary>
/// Suspends parts of the game during cutscenes: windows, the audio listener, fight music and auto combat. <see cref="CutsceneCamera"/>
/// restores the camera itself.
/// </summary>
internal sealed class CutsceneSuspension
{
    private static readonly string[] s_cutsceneWindows = [nameof(TaskDialoguePanel), nameof(CGShowPanel), nameof(CGPanel)];

    private readonly List<string> _exemptWindows = [];
    private bool _isSuspended;
    private bool _resumesAutoCombat;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <summary>Ends what the role can't do during a cutscene. An open dialogue would delay even the fade before the cutscene.</summary>
    public void Interrupt()
    {
        if (!_isSuspended)
            ObjectManager.mRole?.StopActions(StopReason.Cutscene);
    }

    /// <summary>Only the first call counts when several cutscenes follow each other.</summary>
    public void Suspend()
    {
        if (_isSuspended)
            return;
        _isSuspended = true;
        Run(
            UIManager.HidePanel<TaskDialoguePanel>,
            UIManager.HidePanel<FuncActivityPanel>,
            () => UIManager.VisibleCG(true),
            () => _exemptWindows.AddRange(s_cutsceneWindows.Select(UIManager.AddGuideNotHidePanel)),
            PauseRole,
            () => SoundControl.SetFightMusic(false));
    }

    /// <summary>Moves the audio listener and the visible part of the scene to the cutscene's camera.</summary>
    public static void FollowCutsceneCamera(Node sequence)
    {
        if (sequence.GetComponentBelow<CutsceneCamera>(includeInactive: true) is not { } camera)
            return;
        Follower?.ChangeAL(camera.Node.GetOrAddComponent<AudioListener>());
        GameOrrin.EntryCG(World.Current.FindByTag("MainCamera"));
    }

    /// <param name="isLeaving">The role leaves the scene, so its music and auto combat don't resume.</param>
    public void Restore(bool isLeaving)
    {
        if (!_isSuspended)
            return;
        _isSuspended = false;
        Run(
            GameOrrin.ExitCG,
            () => Follower?.ResetAL(),
            SoundControl.RecoverBGVolume,
            UIManager.HidePanel<SkillBlackEffect>,
            () => UIManager.VisibleCG(false),
            () => _exemptWindows.ForEach(UIManager.DelGuideNotHidePanel),
            _exemptWindows.Clear);
        if (ObjectManager.mRole is { } role && !isLeaving)
            Run(() => role.PlayBGSound(true), () => SoundControl.SetFightMusic(role.fightState != 0), ResumeAutoCombat);
    }

    private void PauseRole()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        _resumesAutoCombat = HangUpManager.Hangup;
        HangUpManager.CloseHangup();
        role.StopAudio();
        if (GameSceneManager.bInBattleGuideScene())
            role.StopMove();
    }

    private void ResumeAutoCombat()
    {
        if (_resumesAutoCombat)
            HangUpManager.Resume();
        _resumesAutoCombat = false;
    }

    private static void Run(params ReadOnlySpan<Action> steps)
    {
        foreach (var step in steps)
        {
            try
            {
                step();
            }
            catch (Exception error)
            {
                Faults.Report(error, "a cutscene");
            }
        }
    }
}
