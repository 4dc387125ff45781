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
/// What films take from the game: windows, ears, music and the player's hand. All of it comes back with one call, as often as that is made
/// and whatever has become of the role. The camera comes back by itself, with the end of <see cref="FilmCamera"/>.
/// </summary>
internal sealed class FilmHold
{
    private static readonly string[] s_windowsOfFilms = [nameof(TaskDialoguePanel), nameof(CGShowPanel), nameof(CGPanel)];

    private readonly List<string> _guided = [];
    private bool _isTaken;
    private bool _goesOnAlone;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <summary>
    /// A film has been asked for, and the role ends what it can't do meanwhile. A talk would keep even the dark before it waiting.
    /// </summary>
    public void Announce()
    {
        if (!_isTaken)
            ObjectManager.mRole?.BreakOff(Interruption.Film);
    }

    /// <summary>Once for all films that follow each other.</summary>
    public void Take()
    {
        if (_isTaken)
            return;
        _isTaken = true;
        Run(
            UIManager.HidePanel<TaskDialoguePanel>,
            UIManager.HidePanel<FuncActivityPanel>,
            () => UIManager.VisibleCG(true),
            () => _guided.AddRange(s_windowsOfFilms.Select(UIManager.AddGuideNotHidePanel)),
            RestRole,
            () => SoundControl.FollowFight(false));
    }

    /// <summary>Hears from the film's camera, and shows what is around it.</summary>
    public static void Listen(Node sequence)
    {
        if (sequence.GetComponentBelow<FilmCamera>(includeInactive: true) is not { } camera)
            return;
        Follower?.ChangeAL(camera.Node.GetOrAddComponent<AudioListener>());
        GameOrrin.EntryCG(World.Current.FindByTag("MainCamera"));
    }

    /// <param name="isLeaving">The role leaves the scene: what would only begin anew for it stays silent.</param>
    public void GiveBack(bool isLeaving)
    {
        if (!_isTaken)
            return;
        _isTaken = false;
        Run(
            GameOrrin.ExitCG,
            () => Follower?.ResetAL(),
            SoundControl.RecoverBGVolume,
            UIManager.HidePanel<SkillBlackEffect>,
            () => UIManager.VisibleCG(false),
            () => _guided.ForEach(UIManager.DelGuideNotHidePanel),
            _guided.Clear);
        if (ObjectManager.mRole is { } role && !isLeaving)
            Run(() => role.PlayBGSound(true), () => SoundControl.FollowFight(role.fightState != 0), GoOnAlone);
    }

    private void RestRole()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        _goesOnAlone = HangUpManager.Hangup;
        HangUpManager.CloseHangup();
        role.StopAudio();
        if (GameSceneManager.bInBattleGuideScene())
            role.StopMove();
    }

    private void GoOnAlone()
    {
        if (_goesOnAlone)
            HangUpManager.Resume();
        _goesOnAlone = false;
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
                Faults.Report(error, "a film");
            }
        }
    }
}
