using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Sound;

namespace Orrin.Client.Role;

/// <summary>The sound of the role's steps, and the music of quests.</summary>
public partial class CRoleObject
{
    public const string FOOT = "foot";
    public const string ROLE = "role";
    public const string WATER = "water";
    public const string NOSOUND = "NoSound";

    /// <summary>The last music that the server has chosen.</summary>
    public string lastTaskSound = "";

    private AudioSource? _audioSource;

    /// <summary>Starts or stops the sound of steps.</summary>
    public void PlayFootSound()
    {
        if (mDynamicUnit is { moving: true } && !IsPlaySkill && !IsInAir)
            SoundControl.PlayObjectFootAudio(_audioSource, GetFootSoundId());
        else
            SoundControl.StopObjectFootAudio(_audioSource);
    }

    public override void StopAudio()
    {
        base.StopAudio();
        SoundControl.StopObjectFootAudio(_audioSource);
    }

    /// <summary>The sound of steps for the role or its mount, in water or on the scene's kind of ground.</summary>
    public string GetFootSoundId()
    {
        if (mstrTaskResource.Length > 0)
            return NOSOUND;
        string ground = mDynamicUnit is { underwater: true } ? WATER : GameSceneManager.strSceneType;
        return $"{FootKind}_{ground}_{FOOT}";
    }

    /// <inheritdoc cref="OnPropMainStepUpdate"/>
    public void PlayBGSound(bool bStopBgSound) => OnPropMainStepUpdate("", bStopBgSound);

    /// <summary>Plays the music for the current step of the main quest or, if it has none, that of the scene.</summary>
    public void OnPropMainStepUpdate(string propName = "", bool bStopBgSound = true)
    {
        if (TemplateManager.GetTemplateData<TaskSoundData>()?.Find(IntOf(ObjPropDefine.MainStepID, 0)) is { } row)
            SoundControl.PlayMusicBg(row.SoundID);
        else
            GameSceneManager.PlayBgSound(bStopBgSound);
    }

    private string FootKind => isOnMount && mMountSkinVo is { } skin
        && TemplateManager.GetTemplateData<MountClientData>()?.GetTemplate(skin.mountID) is { } mount ? mount.strType : ROLE;

    /// <summary>Starts the music unless it is playing. There may have been no camera for it when the role's properties arrived.</summary>
    private void StartMusic() => PlayBGSound(true);

    private void OnPropGroupSoundUpdate()
    {
        string music = TextOf(ObjPropDefine.GroupSound);
        if (music.Length > 0)
        {
            SoundControl.PlayMusicBg(music);
            lastTaskSound = music;
        }
        else if (lastTaskSound.Length > 0 && GameSceneManager.scene?.mainCamera.OrNull() is { } camera
            && SoundControl.Isplaying(camera.Node, lastTaskSound))
        {
            PlayBGSound(true);
        }
    }
}
