using System.IO;
using Orrin.Client.App;
using Orrin.Client.Features;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Tweens;
using Task = System.Threading.Tasks.Task;

namespace Orrin.Client.MainView.Photos;

/// <summary>
/// Frames the world without the windows, takes a picture with the role's card on it, and saves it among the player's pictures.
/// </summary>
public sealed class TakePhotoPanel : SubPanelLogic
{
    private const double ShrinkSeconds = 0.5;
    private const float Shrunk = 0.6f;

    private GameQuality? _orgQuality;
    private Texture? _picture;
    private Node? _placeOfLeaps;
    private int _rankOfLeaps;
    private bool _isTaking;

    private static CRoleObject? Role => ObjectManager.mRole;

    private static PlayerMainPanel? Window => UIManager.GetPanelScript<PlayerMainPanel>();

    private static PlayerHeadPanel? Plates => UIManager.GetPanelScript<PlayerHeadPanel>().OrNull();

    /// <summary>What the shutter's key does: takes the picture, or saves the one that was taken.</summary>
    public void Press()
    {
        if (Need("OperatePart").Active)
            TakePhoto();
        else if (_picture != null)
            Save();
    }

    public void SetMountBtnState(bool riding) => Need<Button>("BtnMount").IsChosen = riding;

    /// <summary>Where a picture of this moment is saved. Two of one second get different names.</summary>
    internal static string NameFor(string folder, DateTime now)
    {
        string name = $"{now.Year}{now.Month}{now.Day}{now.Hour}{now.Minute}{now.Second}";
        string path = Path.Combine(folder, name + ".png");
        for (int copy = 2; File.Exists(path); copy++)
            path = Path.Combine(folder, $"{name}-{copy}.png");
        return path;
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("BtnTakePhoto"), TakePhoto, ButtonAniType.none);
        BindButton(Need<Button>("BtnClose"), Close);
        BindButton(Need<Button>("BtnActions"), ShowGestures);
        BindButton(Need<Button>("BtnOption"), () => Need("Options").Active = !Need("Options").Active);
        BindButton(Need<Button>("BtnMount"), static () => PlayerMainPanel.Get<RideButtons>()?.OnRideBtnClick(true));
        BindButton(Need<Button>("BtnSave"), Save);
        BindButton(Need<Button>("BtnCancel"), StartTakePhoto);
        foreach (string option in (string[])["Toggle1", "Toggle3", "Toggle4"])
            BindToggle(Need<Toggle>(option), _ => ShowChosen());
        BindToggle(Need<Toggle>("Toggle2"), isOn => Need("BaseInfo").Active = isOn);
    }

    protected override void OnOpen(params object?[] args)
    {
        Role?.HideRoleArrow();
        foreach (string option in (string[])["Toggle1", "Toggle2", "Toggle3", "Toggle4"])
            Need<Toggle>(option).IsOn = true;
        ShowChosen();
        ShowCard();
        TakeLeaps();
        StartTakePhoto();
        _orgQuality = SystemSetting.ImageQuality;
        SystemSetting.ShowQuality(SystemSetting.GetAllowedQuality());
    }

    /// <summary>Whatever ended it, all is as it was before.</summary>
    protected override void OnClose()
    {
        _isTaking = false;
        ShowGestures(false);
        GiveLeapsBack();
        Forget();
        GameSceneManager.scene?.mainCamera.OrNull()?.EndOverride(this);
        Plates.OrNull()?.SetAllHIAvtive(true, true, true);
        Role?.Get<QuestLog>().ShowTaskArrow();
        UIManager.SetJoyStickState(true);
        if (_orgQuality is { } quality)
            SystemSetting.ShowQuality(quality);
        _orgQuality = null;
        PlayerMainPanel.Get<PhotoMode>()?.EndTakePhotoMode();
    }

    private static void ShowGestures(bool isShown) => Window.OrNull()?.ShowInteractivePanel(isShown);

    /// <summary>Nobody bows on horseback.</summary>
    private static void ShowGestures()
    {
        if (Role?.isOnMount == true)
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"), TextManager.GetUIString("TakePhotoMount"));
        else
            ShowGestures(true);
    }

    /// <summary>The role can leap for a picture: the main window lends its button.</summary>
    private void TakeLeaps()
    {
        var leaps = Window.OrNull()?.SkillQingGong;
        if (leaps == null || !leaps.Parent!.Active)
            return;
        (_placeOfLeaps, _rankOfLeaps) = (leaps.Parent, leaps.SiblingIndex);
        leaps.AttachTo(Need("OperatePart"), clearPRS: false);
    }

    private void GiveLeapsBack()
    {
        if (_placeOfLeaps.OrNull() is { } place && Window.OrNull()?.SkillQingGong.OrNull() is { } leaps)
        {
            // Others know it by its rank.
            leaps.AttachTo(place, clearPRS: false);
            leaps.SiblingIndex = _rankOfLeaps;
        }
        _placeOfLeaps = null;
    }

    /// <summary>Hides whom the player doesn't want in the picture.</summary>
    private void ShowChosen()
    {
        bool others = Need<Toggle>("Toggle1").IsOn, beasts = Need<Toggle>("Toggle3").IsOn, names = Need<Toggle>("Toggle4").IsOn;
        int hidden = (others ? 0 : GameLayer.Mask_NPC) | (beasts ? 0 : GameLayer.Mask_Monster) | (others || beasts ? 0
            : GameLayer.Mask_Effect);
        GameSceneManager.scene?.mainCamera.OrNull()?.Override(this, MaskRule.Without, hidden);
        Plates.OrNull()?.SetAllHIAvtive(names, names && others, false);
    }

    private void ShowCard()
    {
        if (Role is not { } role)
            return;
        Need<Text>("Name").Content = Text.Escape(role.Name);
        Need<Text>("Level").Content = $"{role.mLevel}";
        Need<Text>("PowerValue").Content = $"{role.IntOf(ObjPropDefine.PropBattleAbility, 0):N0}";
        Need<Text>("Server").Content = Config.mCurServerInfo?.Name ?? "";
        for (int job = 1; job <= 3; job++)
            Need($"Career{job}").Active = role.job == job;
    }

    private void StartTakePhoto()
    {
        Forget();
        Need("OperatePart").Active = true;
        Need("PhotoPart").Active = false;
        Need("BtnMount").Active = Instance.Get<MountDataView>()!.mountDataViewObjectItems.Count > 0 && Mounts.CanRideInScene;
        SetMountBtnState(Role?.isOnMount == true);
        UIManager.SetJoyStickState(true);
    }

    private void TakePhoto()
    {
        if (_isTaking)
            return;
        _isTaking = true;
        ShowGestures(false);
        Need("OperatePart").Active = Need("SavePart").Active = Need("Preview").Active = false;
        Need("PhotoPart").Active = Need("AttachInfo").Active = true;
        UIManager.SetJoyStickState(false);
        Pictures.CaptureNext(picture =>
        {
            // It was closed meanwhile.
            if (!_isTaking || Node == null)
                picture.Release();
            else
                ShowPicture(picture);
        });
    }

    private void ShowPicture(Texture picture)
    {
        (_isTaking, _picture) = (false, picture);
        Need<RawImage>("RawImage").Texture = picture;
        var preview = Need("Preview");
        Need("AttachInfo").Active = false;
        Need("SavePart").Active = preview.Active = true;
        preview.LocalScale = System.Numerics.Vector3.One;
        preview.TweenScale(Shrunk, ShrinkSeconds);
    }

    /// <summary>The player hears of it once the file is there.</summary>
    private void Save()
    {
        if (_picture.OrNull() is not { } picture)
            return;
        byte[] file = picture.EncodePng();
        StartTakePhoto();
        StartRoutine(Write(file));
    }

    private static IEnumerator<Wait?> Write(byte[] file)
    {
        var writing = Task.Run(() => Keep(file));
        yield return Wait.Until(() => writing.IsCompleted);
        if (writing.Exception is { } fault)
            LogSystem.LogError("The picture wasn't saved: ", fault.InnerException?.Message ?? "");
        SystemText.ShowNoneSystemText(
            writing.IsCompletedSuccessfully
                ? UtilTools.FormatWith(TextManager.GetUIString("TakePhotoSuccess"), writing.Result)
                : TextManager.GetUIString("TakePhotoFailure"), true);
    }

    /// <summary>The name that the picture gets. Half a picture, where the disk is full, doesn't stay.</summary>
    private static string Keep(byte[] file)
    {
        string path = NameFor(Folders.Pictures, DateTime.Now);
        try
        {
            File.WriteAllBytes(path, file);
            return Path.GetFileName(path);
        }
        catch (IOException)
        {
            File.Delete(path);
            throw;
        }
    }

    private void Forget()
    {
        Need<RawImage>("RawImage").Texture = null;
        _picture.OrNull()?.Release();
        _picture = null;
    }
}
