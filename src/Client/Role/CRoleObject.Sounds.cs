using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Sound;

namespace Orrin.Client.Role;

/// <summary>The role's steps, and the music of its quests.</summary>
public partial class CRoleObject
{
    public const string FOOT = "foot";
    public const string ROLE = "role";
    public const string WATER = "water";
    public const string NOSOUND = "NoSound";

    /// <summary>The last music that the server chose.</summary>
    public string lastTaskSound = "";

    private AudioSource? _audioSource;

    /// <summary>Plays or stops the steps, as the role moves or not.</summary>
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

    /// <summary>The sound of steps by who makes them and on which ground.</summary>
    public string GetFootSoundId()
    {
        if (mstrTaskResource.Length > 0)
            return NOSOUND;
        string ground = mDynamicUnit is { underwater: true } ? WATER : GameSceneManager.strSceneType;
        return $"{FootKind}_{ground}_{FOOT}";
    }

    /// <inheritdoc cref="OnPropMainStepUpdate"/>
    public void PlayBGSound(bool bStopBgSound) => OnPropMainStepUpdate("", bStopBgSound);

    /// <summary>Plays the music of the main quest's step, or else the scene's.</summary>
    public void OnPropMainStepUpdate(string propName = "", bool bStopBgSound = true)
    {
        if (TemplateManager.GetTemplateData<TaskSoundData>()?.Find(IntOf(ObjPropDefine.MainStepID, 0)) is { } row)
            SoundControl.PlayMusicBg(row.SoundID);
        else
            GameSceneManager.PlayBgSound(bStopBgSound);
    }

    private string FootKind => isOnMount && mMountSkinVo is { } skin
        && TemplateManager.GetTemplateData<MountClientData>()?.GetTemplate(skin.mountID) is { } mount ? mount.strType : ROLE;

    /// <summary>The role's properties come before its scene has a camera to hear with.</summary>
    private void BeginMusic() => PlayBGSound(true);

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
