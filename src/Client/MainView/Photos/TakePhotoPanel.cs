/*
 * Lets the player frame, take and save pictures in two alternating states. While OperatePart is
 * active, the player can move, make gestures and choose options. TakePhoto switches to PhotoPart,
 * requests a capture and hands the texture to ShowPicture; saving and cancelling both lead back
 * through StartTakePhoto, which releases that texture. OnOpen changes things that belong to the
 * rest of the game, such as the leap button's place, the image quality and the camera's mask, so
 * OnClose has to undo this before it ends photo mode.
 */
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
/// Takes pictures of the world, with a card of the role on them if the player wants, and saves them in the player's picture folder.
/// </summary>
public sealed class TakePhotoPanel : SubPanelLogic
{
    private const double ShrinkSeconds = 0.5;
    private const float PreviewScale = 0.6f;

    /// <summary>
    /// The quality to restore on closing; null when there is nothing to restore.
    /// </summary>
    private GameQuality? _previousQuality;
    private Texture? _picture;
    /// <summary>
    /// Where the leap button came from; null while it isn't borrowed. The index below only has a
    /// meaning together with this parent.
    /// </summary>
    private Node? _leapButtonParent;
    private int _leapButtonIndex;
    /// <summary>
    /// True from the shutter until the picture arrives. It blocks a second capture, and OnClose
    /// clears it so that a picture arriving later is released instead of shown.
    /// </summary>
    private bool _isTaking;

    private static CRoleObject? Role => ObjectManager.mRole;

    private static PlayerMainPanel? MainPanel => UIManager.GetPanelScript<PlayerMainPanel>();

    private static PlayerHeadPanel? HeadPanel => UIManager.GetPanelScript<PlayerHeadPanel>().OrNull();

    /// <summary>Handles the key of photo mode: takes a picture, or saves the one that was taken.</summary>
    public void PressShutter()
    {
        // During a capture, OperatePart is inactive and there is no picture yet, so the key does
        // nothing.
        if (Need("OperatePart").Active)
            TakePhoto();
        else if (_picture != null)
            Save();
    }

    public void SetMountBtnState(bool riding) => Need<Button>("BtnMount").IsChosen = riding;

    /// <summary>The path for a new picture. Two pictures in the same second get different names.</summary>
    internal static string FindFreePath(string folder, DateTime now)
    {
        // The numbers aren't padded, so different times can give the same name: minute 1, second
        // 23 and minute 12, second 3 both end in 123. The loop below covers this too, trying
        // name-2.png, then name-3.png and so on until no such file exists.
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
            BindToggle(Need<Toggle>(option), _ => ApplyOptions());
        BindToggle(Need<Toggle>("Toggle2"), isOn => Need("BaseInfo").Active = isOn);
    }

    protected override void OnOpen(params object?[] args)
    {
        Role?.HideRoleArrow();
        foreach (string option in (string[])["Toggle1", "Toggle2", "Toggle3", "Toggle4"])
            Need<Toggle>(option).IsOn = true;
        ApplyOptions();
        ShowRoleCard();
        BorrowLeapButton();
        StartTakePhoto();
        // The old quality has to be read before the next line changes what is shown.
        _previousQuality = SystemSetting.ImageQuality;
        SystemSetting.ShowQuality(SystemSetting.GetAllowedQuality());
    }

    protected override void OnClose()
    {
        _isTaking = false;
        ShowGestures(false);
        ReturnLeapButton();
        ReleasePicture();
        GameSceneManager.scene?.mainCamera.OrNull()?.EndOverride(this);
        HeadPanel.OrNull()?.SetAllHIAvtive(true, true, true);
        Role?.Get<QuestLog>().ShowTaskArrow();
        UIManager.SetJoyStickState(true);
        if (_previousQuality is { } quality)
            SystemSetting.ShowQuality(quality);
        _previousQuality = null;
        // Comes last, so the main window only returns after the borrowed button and the settings
        // are back in place.
        PlayerMainPanel.Get<PhotoMode>()?.EndTakePhotoMode();
    }

    private static void ShowGestures(bool isShown) => MainPanel.OrNull()?.ShowInteractivePanel(isShown);

    /// <summary>Gestures aren't possible on a mount.</summary>
    private static void ShowGestures()
    {
        if (Role?.isOnMount == true)
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"), TextManager.GetUIString("TakePhotoMount"));
        else
            ShowGestures(true);
    }

    /// <summary>Moves the main window's button for leaps here, so that the role can leap for a picture.</summary>
    private void BorrowLeapButton()
    {
        var leapButton = MainPanel.OrNull()?.SkillQingGong;
        // A button under an inactive parent isn't available to the player now, so it isn't offered
        // here either.
        if (leapButton == null || !leapButton.Parent!.Active)
            return;
        (_leapButtonParent, _leapButtonIndex) = (leapButton.Parent, leapButton.SiblingIndex);
        leapButton.AttachTo(Need("OperatePart"), clearPRS: false);
    }

    private void ReturnLeapButton()
    {
        if (_leapButtonParent.OrNull() is { } parent && MainPanel.OrNull()?.SkillQingGong.OrNull() is { } leapButton)
        {
            leapButton.AttachTo(parent, clearPRS: false);
            // The index counts within the parent, so it can only be set after the button is
            // attached there again.
            leapButton.SiblingIndex = _leapButtonIndex;
        }
        _leapButtonParent = null;
    }

    /// <summary>Hides the characters and names that the player doesn't want in the picture.</summary>
    private void ApplyOptions()
    {
        bool others = Need<Toggle>("Toggle1").IsOn, monsters = Need<Toggle>("Toggle3").IsOn, names = Need<Toggle>("Toggle4").IsOn;
        // Effects disappear only if both groups are switched off. With others off and monsters on,
        // the mask is Mask_NPC alone; with both off, it is all three masks combined.
        int hidden = (others ? 0 : GameLayer.Mask_NPC) | (monsters ? 0 : GameLayer.Mask_Monster) | (others || monsters ? 0
            : GameLayer.Mask_Effect);
        GameSceneManager.scene?.mainCamera.OrNull()?.Override(this, MaskRule.Without, hidden);
        // The second flag also needs the others to be visible, so that no names float over hidden
        // characters.
        HeadPanel.OrNull()?.SetAllHIAvtive(names, names && others, false);
    }

    private void ShowRoleCard()
    {
        if (Role is not { } role)
            return;
        Need<Text>("Name").Content = Text.Escape(role.Name);
        Need<Text>("Level").Content = $"{role.mLevel}";
        Need<Text>("PowerValue").Content = $"{role.IntOf(ObjPropDefine.PropBattleAbility, 0):N0}";
        Need<Text>("Server").Content = Config.mCurServerInfo?.Name ?? "";
        // Exactly the node that matches the job is shown: job 2 activates Career2 and deactivates
        // Career1 and Career3. A job outside 1 to 3 hides all three.
        for (int career = 1; career <= 3; career++)
            Need($"Career{career}").Active = role.job == career;
    }

    private void StartTakePhoto()
    {
        ReleasePicture();
        Need("OperatePart").Active = true;
        Need("PhotoPart").Active = false;
        // The mount button appears only if the mount list isn't empty and the scene allows riding.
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
        // The controls and the previous preview have to be gone before the capture is requested,
        // or they could end up in the picture. AttachInfo is switched on for the capture, and
        // ShowPicture hides it again.
        Need("OperatePart").Active = Need("SavePart").Active = Need("Preview").Active = false;
        Need("PhotoPart").Active = Need("AttachInfo").Active = true;
        UIManager.SetJoyStickState(false);
        Pictures.CaptureNext(picture =>
        {
            // Photo mode has been closed meanwhile.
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
        // The last preview was left at PreviewScale, so the scale is reset first. Each picture
        // then shrinks from 1 to 0.6 within half a second.
        preview.LocalScale = System.Numerics.Vector3.One;
        preview.TweenScale(PreviewScale, ShrinkSeconds);
    }

    /// <summary>Saves the picture. The player is told when the file has been written.</summary>
    private void Save()
    {
        if (_picture.OrNull() is not { } picture)
            return;
        // Encoding has to come first, because StartTakePhoto releases the texture. From then on
        // only the bytes are needed, and the player can already frame the next picture.
        byte[] file = picture.EncodePng();
        StartTakePhoto();
        StartRoutine(SaveInBackground(file));
    }

    private static IEnumerator<Wait?> SaveInBackground(byte[] file)
    {
        // The file is written on a pool thread so that the disk doesn't hold up the frame. The
        // routine waits for the task and shows the message itself.
        var task = Task.Run(() => WriteFile(file));
        yield return Wait.Until(() => task.IsCompleted);
        // A task wraps its failure in an AggregateException, so the inner exception has the useful
        // message. Reading Result of a failed task would throw, which is why it is only read after
        // success.
        if (task.Exception is { } error)
            LogSystem.LogError("The picture wasn't saved: ", error.InnerException?.Message ?? "");
        SystemText.ShowNoneSystemText(
            task.IsCompletedSuccessfully
                ? UtilTools.FormatWith(TextManager.GetUIString("TakePhotoSuccess"), task.Result)
                : TextManager.GetUIString("TakePhotoFailure"), true);
    }

    /// <summary>Writes the file and returns its name. If writing fails, the incomplete file is deleted.</summary>
    private static string WriteFile(byte[] file)
    {
        string path = FindFreePath(Folders.Pictures, DateTime.Now);
        try
        {
            File.WriteAllBytes(path, file);
            return Path.GetFileName(path);
        }
        catch (IOException)
        {
            // Rethrowing makes the task fail, which leads SaveInBackground to the failure message.
            // Only an IOException leads to the deletion; other exceptions go straight to the task.
            File.Delete(path);
            throw;
        }
    }

    private void ReleasePicture()
    {
        // The image lets go of the texture before it is released, so it can't draw a released one.
        // Without a picture, this only clears the image.
        Need<RawImage>("RawImage").Texture = null;
        _picture.OrNull()?.Release();
        _picture = null;
    }
}
